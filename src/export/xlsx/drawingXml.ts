/*
 * Builds the XML of the drawing that lies over a sheet, in which a picture hangs from one cell at
 * a fixed size and a chart stretches between two cells. The entry function gives out the shape ids
 * and the charts' relationship ids, and the anchor functions wrap them in markup, turning places
 * and pixels into the drawing's own units on the way. The links hold only while the drawing's
 * relationships are listed in the same order as here.
 */
import type { CellPlace } from './references';
import type { ChartSpec, SheetPicture } from './sheetModel';
import { element, group, NAMESPACES, OFFICE, textElement, xmlPart } from './xml';

/**
 * There are 914 400 of these units to an inch, and 96 pixels: 914 400 / 96 = 9525.
 */
const EMU_PER_PIXEL = 9525;
const CHART_INSET_PX = 6;
const FIRST_SHAPE_ID = 2;

/** Where a sheet's logo and charts lie. The logo is the drawing's first relationship, and the charts follow it. */
export function drawingXml(pictures: readonly SheetPicture[], charts: readonly ChartSpec[]): string {
  // With a logo, rId1 is the image and the first chart is rId2; without one, the charts start at
  // rId1.
  const firstChartLink = pictures.length > 0 ? 2 : 1;
  // Shape ids must not repeat within a drawing, so the pictures are numbered after the charts: two
  // charts take 2 and 3, and the logo takes 4.
  return xmlPart(
    element(
      'xdr:wsDr',
      {
        'xmlns:xdr': `${OFFICE}/drawingml/2006/spreadsheetDrawing`,
        'xmlns:a': NAMESPACES.drawing,
        'xmlns:r': NAMESPACES.relationships,
        'xmlns:c': NAMESPACES.chart,
      },
      pictures.map((picture, at) => pictureAnchor(picture, FIRST_SHAPE_ID + charts.length + at)),
      charts.map((chart, at) => chartAnchor(chart, FIRST_SHAPE_ID + at, `rId${firstChartLink + at}`)),
    ),
  );
}

/**
 * The image is fixed as rId1, so every picture on a sheet shows the same file.
 */
function pictureAnchor({ at, dx, dy, w, h }: SheetPicture, id: number): string {
  const size = { cx: w * EMU_PER_PIXEL, cy: h * EMU_PER_PIXEL };
  return group(
    'xdr:oneCellAnchor',
    marker('xdr:from', at, dx, dy),
    element('xdr:ext', size),
    group(
      'xdr:pic',
      group(
        'xdr:nvPicPr',
        element('xdr:cNvPr', { id, name: 'Kestrova' }),
        group('xdr:cNvPicPr', element('a:picLocks', { noChangeAspect: 1 })),
      ),
      group('xdr:blipFill', element('a:blip', { 'r:embed': 'rId1' }), group('a:stretch', element('a:fillRect'))),
      group('xdr:spPr', frame('a:xfrm', size), element('a:prstGeom', { prst: 'rect' }, element('a:avLst'))),
    ),
    element('xdr:clientData'),
  );
}

/**
 * The two markers alone set the size, which is why the frame inside is all zeros. The chart ends
 * at the top left corner of `to` and leaves that cell uncovered.
 */
function chartAnchor({ title, from, to }: ChartSpec, id: number, link: string): string {
  return element(
    'xdr:twoCellAnchor',
    { editAs: 'oneCell' },
    marker('xdr:from', from, CHART_INSET_PX, CHART_INSET_PX),
    marker('xdr:to', to, 0, 0),
    element(
      'xdr:graphicFrame',
      { macro: '' },
      group('xdr:nvGraphicFramePr', element('xdr:cNvPr', { id, name: title }), element('xdr:cNvGraphicFramePr')),
      frame('xdr:xfrm', { cx: 0, cy: 0 }),
      group('a:graphic', element('a:graphicData', { uri: NAMESPACES.chart }, element('c:chart', { 'r:id': link }))),
    ),
    element('xdr:clientData'),
  );
}

/**
 * Places in a drawing count from 0, so cell B3 (row 3, col 2) becomes col 1, row 2. The schema
 * fixes the order of the four children.
 */
function marker(name: string, { row, col }: CellPlace, dx: number, dy: number): string {
  return group(
    name,
    textElement('xdr:col', col - 1),
    textElement('xdr:colOff', dx * EMU_PER_PIXEL),
    textElement('xdr:row', row - 1),
    textElement('xdr:rowOff', dy * EMU_PER_PIXEL),
  );
}

function frame(name: string, size: { readonly cx: number; readonly cy: number }): string {
  return group(name, element('a:off', { x: 0, y: 0 }), element('a:ext', size));
}
