/*
 * Collects the fonts, fills, borders and number formats that cells use and writes them as the
 * workbook's style part. A cell's style is turned into XML piece by piece, each piece is looked up
 * in its list or added to it, and its position there becomes the number that others refer to.
 * Positions are given out while the sheets are being written, so nothing may be removed or
 * reordered, and the part itself has to be written last.
 */
import type { CellFont, CellStyle } from './sheetModel';
import { countedElement, element, group, NAMESPACES, valueElement, xmlPart } from './xml';

/**
 * Lower numbers are kept for the formats built into spreadsheet programs.
 */
const FIRST_CUSTOM_FORMAT = 164;
const EDGES = ['left', 'right', 'top', 'bottom'] as const;
const PLAIN_FORMAT = { numFmtId: 0, fontId: 0, fillId: 0, borderId: 0 };

/**
 * The format wants the opacity before the colour, and FF is fully opaque: 18202e becomes FF18202E.
 */
const argbColor = (color: string) => `FF${color.toUpperCase()}`;

export const colorElement = (color: string, name = 'color') => element(name, { rgb: argbColor(color) });

/** The formats that the cells of one workbook share, each kept as its XML, in the order of first use. */
export class StyleTable {
  /**
   * Position 0 is the default. A style that names no font yields this same XML and so finds 0
   * again.
   */
  private readonly fonts = [fontXml({})];
  /** The format demands these two. */
  private readonly fills = [fillXml(), group('fill', element('patternFill', { patternType: 'gray125' }))];
  private readonly borders = [borderXml({})];
  private readonly numberFormats: string[] = [];
  /**
   * What a cell without a style gets, as format 0.
   */
  private readonly formats = [element('xf', { ...PLAIN_FORMAT, xfId: 0 })];
  /**
   * Keyed by the style object itself, not by its content, to spare building the XML again for a
   * shared object. Two equal objects still end at one id, since their XML is the same. A style
   * must not be changed after its first use, or the old id would be returned.
   */
  private readonly known = new Map<CellStyle, number>();

  id(style: CellStyle | undefined): number {
    if (!style) return 0;
    const id = this.known.get(style) ?? placeIn(this.formats, this.formatXml(style));
    this.known.set(style, id);
    return id;
  }

  /**
   * Call it after the last `id`: a format added later would have a number that the written part
   * lacks.
   */
  xml(): string {
    const numberFormats = this.numberFormats.map((formatCode, at) =>
      element('numFmt', { numFmtId: FIRST_CUSTOM_FORMAT + at, formatCode }),
    );
    return xmlPart(
      element(
        'styleSheet',
        { xmlns: NAMESPACES.sheet },
        numberFormats.length > 0 && countedElement('numFmts', numberFormats),
        countedElement('fonts', this.fonts),
        countedElement('fills', this.fills),
        countedElement('borders', this.borders),
        countedElement('cellStyleXfs', [element('xf', PLAIN_FORMAT)]),
        countedElement('cellXfs', this.formats),
        countedElement('cellStyles', [element('cellStyle', { name: 'Normal', xfId: 0, builtinId: 0 })]),
        countedElement('dxfs', []),
        element('tableStyles', {
          count: 0,
          defaultTableStyle: 'TableStyleMedium2',
          defaultPivotStyle: 'PivotStyleLight16',
        }),
      ),
    );
  }

  /**
   * Not a pure function: it adds to the lists whatever is new in the style. The first number
   * format gets 164, the second 165, and a repeated one keeps its number.
   */
  private formatXml(style: CellStyle): string {
    const { h, v, wrap, indent, numFmt } = style;
    const isAligned = Boolean(h || v || wrap || indent);
    return element(
      'xf',
      {
        numFmtId: numFmt ? FIRST_CUSTOM_FORMAT + placeIn(this.numberFormats, numFmt) : 0,
        fontId: placeIn(this.fonts, fontXml(style.font ?? {})),
        fillId: placeIn(this.fills, fillXml(style.fill)),
        borderId: placeIn(this.borders, borderXml(style)),
        xfId: 0,
        applyNumberFormat: 1,
        applyFont: 1,
        applyFill: 1,
        applyBorder: 1,
        applyAlignment: isAligned && 1,
      },
      // An indent counts only with a side to count it from.
      isAligned &&
        element('alignment', {
          horizontal: h ?? (indent ? 'left' : undefined),
          vertical: v,
          wrapText: wrap && 1,
          indent: indent || undefined,
        }),
    );
  }
}

/**
 * The position of the text, which is appended if it is new. In a list of three, a new text returns
 * 3.
 */
function placeIn(list: string[], text: string): number {
  const at = list.indexOf(text);
  return at >= 0 ? at : list.push(text) - 1;
}

function fontXml({ b, i, u, sz = 11, color = '18202E' }: CellFont): string {
  return group(
    'font',
    b && '<b/>',
    i && '<i/>',
    u && '<u/>',
    valueElement('sz', sz),
    colorElement(color),
    valueElement('name', 'Calibri'),
    valueElement('family', 2),
  );
}

/**
 * Without a colour the result equals the first reserved fill, so such a style gets fillId 0.
 */
function fillXml(color?: string): string {
  if (!color) return group('fill', element('patternFill', { patternType: 'none' }));
  return group(
    'fill',
    element(
      'patternFill',
      { patternType: 'solid' },
      colorElement(color, 'fgColor'),
      element('bgColor', { indexed: 64 }),
    ),
  );
}

function borderXml(style: CellStyle): string {
  // A side without an edge is still written, as an empty element. The order of `EDGES`, with the
  // diagonal last, is the schema's.
  const edges = EDGES.map((side) => {
    const edge = style[side];
    return edge ? element(side, { style: edge[0] }, colorElement(edge[1])) : element(side);
  });
  return group('border', edges, element('diagonal'));
}
