/** The package of a spreadsheet file: its parts, the relationships between them, and the zip around them. */
import { chartXml } from './chartXml';
import { drawingXml } from './drawingXml';
import { sheetRangeRef, sheetRowRef } from './references';
import type { SheetModel } from './sheetModel';
import { StyleTable } from './styleTable';
import { worksheetXml } from './worksheetXml';
import { element, group, NAMESPACES, OFFICE, textElement, xmlEscape, xmlPart } from './xml';
import { canDeflate, writeZip } from './zip';

export interface WorkbookModel {
  readonly title: string;
  readonly sheets: readonly SheetModel[];
}

/**
 * With a null `logoPng` the sheets' pictures are left out altogether. `createdAt` goes into the
 * document's properties as it is given, and they declare it to be a W3CDTF date.
 */
interface WorkbookOptions {
  readonly logoPng: Uint8Array<ArrayBuffer> | null;
  readonly createdAt: string;
  readonly compress?: boolean;
}

interface Part {
  readonly name: string;
  readonly xml: string;
  /** Absent where the file's ending tells it. */
  readonly type?: string;
}

/**
 * The type is a full URI. The target is relative to the folder of the part that the relationships
 * belong to.
 */
type Relationship = readonly [type: string, target: string];

const OFFICE_TYPE = 'application/vnd.openxmlformats-officedocument';
const PACKAGE_TYPE = 'application/vnd.openxmlformats-package';
export const WORKBOOK_MIME = `${OFFICE_TYPE}.spreadsheetml.sheet`;

export const workbookFileName = (date: string) => `kestrova-moi-dannye-${date}.xlsx`;

/**
 * Checks the names, writes the sheets, then the parts about the whole book, then the list of
 * content types, and zips them all. It rejects if two sheets' names clash or one is not allowed.
 */
export async function writeWorkbook(
  model: WorkbookModel,
  { logoPng, createdAt, compress = true }: WorkbookOptions,
): Promise<Uint8Array<ArrayBuffer>> {
  validateSheetNames(model);
  // One table for all sheets, because the workbook has a single style part and the cells of every
  // sheet point into it.
  const styles = new StyleTable();
  const ofSheets: Part[] = [];
  // Chart files are numbered through the whole workbook. If the first sheet has two charts, the
  // second sheet's first is chart3.xml; starting anew on each sheet would give two parts one name.
  let chartsBefore = 0;
  for (const [at, sheet] of model.sheets.entries()) {
    ofSheets.push(...sheetParts(sheet, at + 1, chartsBefore, logoPng !== null, styles));
    chartsBefore += sheet.charts.length;
  }
  // Must follow the loop: it writes out the style table, which is complete only when the last
  // sheet has been written.
  const ofBook = bookParts(model, styles, createdAt);

  // The content types are built from all the other parts but placed first, where a package
  // customarily has them.
  const parts = [contentTypes([...ofBook, ...ofSheets]), ...ofSheets, ...ofBook];
  const entries = parts.map(({ name, xml }) => ({ name, bytes: utf8Of(xml) }));
  // The image is stored once, however many sheets show it, and not at all if none does.
  if (logoPng && model.sheets.some(({ pictures }) => pictures.length > 0))
    entries.push({ name: 'xl/media/logo.png', bytes: logoPng });
  // Where the browser can't deflate, the file is stored uncompressed: larger, but just as valid.
  return writeZip(entries, compress && canDeflate());
}

/**
 * A name has 1 to 31 characters, none of them [ ] : * ? / or \, and is unique regardless of case:
 * after "Data", a sheet called "data" throws. It runs before anything is written, as spreadsheet
 * programs don't accept such names.
 */
function validateSheetNames({ sheets }: WorkbookModel): void {
  const taken = new Set<string>();
  for (const { name } of sheets) {
    if (!/^[^[\]:*?/\\]{1,31}$/.test(name) || taken.has(name.toLowerCase()))
      throw new Error(`Недопустимое имя листа: «${name}»`);
    taken.add(name.toLowerCase());
  }
}

/** Twice as fast as `encode` on a long Russian text. No unit of a string takes more than three bytes. */
function utf8Of(text: string): Uint8Array<ArrayBuffer> {
  const room = new Uint8Array(text.length * 3);
  // A view of the bytes written, not a copy. The buffer behind it is as large as `room`, so go by
  // the view's own length.
  return room.subarray(0, new TextEncoder().encodeInto(text, room).written);
}

function sheetParts(sheet: SheetModel, n: number, chartsBefore: number, hasLogo: boolean, styles: StyleTable): Part[] {
  // The drawing, its relationships and the worksheet's link to it all follow from this one list,
  // so they agree when there is no logo.
  const pictures = hasLogo ? sheet.pictures : [];
  const hasDrawing = pictures.length + sheet.charts.length > 0;
  const worksheet = {
    name: `xl/worksheets/sheet${n}.xml`,
    xml: worksheetXml(sheet, styles, hasDrawing),
    type: `${OFFICE_TYPE}.spreadsheetml.worksheet+xml`,
  };
  // A sheet with nothing drawn on it needs no relationships part either.
  if (!hasDrawing) return [worksheet];

  // Relative to the xl folder, so that it serves both for the part's name and, after `../`, for
  // the link from the drawing. With two charts before this sheet, `at` 0 gives charts/chart3.xml.
  const chartPath = (at: number) => `charts/chart${chartsBefore + at + 1}.xml`;
  // One link even for several pictures. It has to come before the charts, as `drawingXml` expects
  // the image at rId1.
  const logo = pictures.length > 0 ? [link('image', '../media/logo.png')] : [];
  // The drawing is the worksheet's only relationship, hence the rId1 that `worksheetXml` writes
  // for it.
  return [
    worksheet,
    relationships(`xl/worksheets/_rels/sheet${n}.xml.rels`, [link('drawing', `../drawings/drawing${n}.xml`)]),
    ...sheet.charts.map((chart, at) => ({
      name: `xl/${chartPath(at)}`,
      xml: chartXml(sheet.name, chart),
      type: `${OFFICE_TYPE}.drawingml.chart+xml`,
    })),
    {
      name: `xl/drawings/drawing${n}.xml`,
      xml: drawingXml(pictures, sheet.charts),
      type: `${OFFICE_TYPE}.drawing+xml`,
    },
    relationships(`xl/drawings/_rels/drawing${n}.xml.rels`, [
      ...logo,
      ...sheet.charts.map((_, at) => link('chart', `../${chartPath(at)}`)),
    ]),
  ];
}

function bookParts({ title, sheets }: WorkbookModel, styles: StyleTable, createdAt: string): Part[] {
  const application = element(
    'Properties',
    { xmlns: `${OFFICE}/officeDocument/2006/extended-properties` },
    textElement('Application', 'Kestrova'),
  );
  // The sheets' links come first so that sheet n is rId n, which `workbookXml` counts on. The
  // styles link comes after them and shifts nothing.
  return [
    { name: 'xl/workbook.xml', xml: workbookXml(sheets), type: `${WORKBOOK_MIME}.main+xml` },
    relationships('xl/_rels/workbook.xml.rels', [
      ...sheets.map((_, at) => link('worksheet', `worksheets/sheet${at + 1}.xml`)),
      link('styles', 'styles.xml'),
    ]),
    { name: 'xl/styles.xml', xml: styles.xml(), type: `${OFFICE_TYPE}.spreadsheetml.styles+xml` },
    {
      name: 'docProps/core.xml',
      xml: corePropertiesXml(title, createdAt),
      type: `${PACKAGE_TYPE}.core-properties+xml`,
    },
    { name: 'docProps/app.xml', xml: xmlPart(application), type: `${OFFICE_TYPE}.extended-properties+xml` },
    relationships('_rels/.rels', [
      link('officeDocument', 'xl/workbook.xml'),
      [`${OFFICE}/package/2006/relationships/metadata/core-properties`, 'docProps/core.xml'],
      link('extended-properties', 'docProps/app.xml'),
    ]),
  ];
}

function workbookXml(sheets: readonly SheetModel[]): string {
  // `flatMap` passes each sheet's index, which counts from 0 as `localSheetId` must, while
  // `sheetId` below counts from 1.
  const names = sheets.flatMap(definedNames);
  return xmlPart(
    element(
      'workbook',
      { xmlns: NAMESPACES.sheet, 'xmlns:r': NAMESPACES.relationships },
      group('bookViews', element('workbookView', { activeTab: 0 })),
      group(
        'sheets',
        sheets.map(({ name }, at) => element('sheet', { name, sheetId: at + 1, 'r:id': `rId${at + 1}` })),
      ),
      names.length > 0 && group('definedNames', names),
    ),
  );
}

/** A spreadsheet program finds a sheet's filter, its print area and the row that every page repeats by these names. */
function definedNames({ name: sheet, filter, print, repeatedRow }: SheetModel, localSheetId: number): string[] {
  // An undefined `hidden` leaves the attribute out. The filter's name is hidden, so that it
  // doesn't show among the names a user can see.
  const named = (name: string, ref: string, hidden?: 1) =>
    element('definedName', { name: `_xlnm.${name}`, localSheetId, hidden }, xmlEscape(ref));
  // A sheet that has none of the three adds no names, and if no sheet has any, the whole
  // `definedNames` element is dropped.
  return [
    ...(filter ? [named('_FilterDatabase', sheetRangeRef(sheet, filter), 1)] : []),
    ...(print ? [named('Print_Area', sheetRangeRef(sheet, print.area))] : []),
    ...(repeatedRow ? [named('Print_Titles', sheetRowRef(sheet, repeatedRow))] : []),
  ];
}

function corePropertiesXml(title: string, createdAt: string): string {
  return xmlPart(
    element(
      'cp:coreProperties',
      {
        'xmlns:cp': `${OFFICE}/package/2006/metadata/core-properties`,
        'xmlns:dc': 'http://purl.org/dc/elements/1.1/',
        'xmlns:dcterms': 'http://purl.org/dc/terms/',
        'xmlns:xsi': 'http://www.w3.org/2001/XMLSchema-instance',
      },
      textElement('dc:title', title),
      textElement('dc:creator', 'Kestrova'),
      element('dcterms:created', { 'xsi:type': 'dcterms:W3CDTF' }, xmlEscape(createdAt)),
    ),
  );
}

function contentTypes(parts: readonly Part[]): Part {
  // The types that follow from a file's ending. Parts with a `type` override theirs below, by a
  // full path from the package's root; relationship parts rely on the ending, and so does the
  // logo.
  const byEnding = Object.entries({
    rels: `${PACKAGE_TYPE}.relationships+xml`,
    xml: 'application/xml',
    png: 'image/png',
  });
  const types = element(
    'Types',
    { xmlns: `${OFFICE}/package/2006/content-types` },
    byEnding.map(([Extension, ContentType]) => element('Default', { Extension, ContentType })),
    parts.flatMap(({ name, type }) => (type ? element('Override', { PartName: `/${name}`, ContentType: type }) : [])),
  );
  return { name: '[Content_Types].xml', xml: xmlPart(types) };
}

/**
 * The ids come from the order of the list: the third entry is rId3. Other parts write these ids
 * out themselves, so reordering a list breaks their links.
 */
function relationships(name: string, list: readonly Relationship[]): Part {
  const entries = list.map(([Type, Target], at) => element('Relationship', { Id: `rId${at + 1}`, Type, Target }));
  return { name, xml: xmlPart(element('Relationships', { xmlns: `${OFFICE}/package/2006/relationships` }, entries)) };
}

/**
 * Serves the types under the common relationships namespace. The core properties have a different
 * one, so their entry is spelled out.
 */
const link = (type: string, target: string): Relationship => [`${NAMESPACES.relationships}/${type}`, target];
