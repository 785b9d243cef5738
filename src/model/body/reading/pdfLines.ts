import { BODY_SEGMENT_SIDES, segmentKey } from '@/model/body/segments';
import { parseSegmentLines, segmentHeadingTissue } from './segmentLines';

/** A piece of text at its place on the page; y grows downwards. */
export interface PdfTextItem {
  readonly str: string;
  readonly x: number;
  readonly y: number;
  readonly width: number;
}

export type PdfPage = readonly PdfTextItem[];

const SAME_LINE = 3;
const DECIMALS = { gap: 3, raised: 12 };
const TABLE = { margin: 8, usualHeight: 180, sameRowOfHeadings: 15, narrowest: 30, underHeading: 10 };
const NEXT_BLOCK = /анализ|analysis|история|history/i;

export function linesFromPdfPages(pages: readonly PdfPage[]): string[] {
  return pages.flatMap(linesOf);
}

function linesOf(items: PdfPage): string[] {
  const lines: { y: number; items: PdfTextItem[] }[] = [];
  for (const item of withDecimals(items.filter(({ str }) => str.trim())).sort((a, b) => a.y - b.y || a.x - b.x)) {
    const line = lines.at(-1);
    if (line && item.y - line.y <= SAME_LINE) line.items.push(item);
    else lines.push({ y: item.y, items: [item] });
  }
  return lines.map((line) =>
    line.items
      .sort((a, b) => a.x - b.x)
      .map(({ str }) => str.trim())
      .join(' ')
      .replace(/\s+/g, ' '),
  );
}

/** Decimals in smaller print are a text of their own, which may stand higher than the figure before them. */
function withDecimals(items: PdfPage): PdfTextItem[] {
  const decimalsOf = new Map<PdfTextItem, PdfTextItem>();
  for (const decimals of items.filter(({ str }) => /^([.,]\d|\d{1,2}(?![\d.,:]))/.test(str))) {
    const figureEnd = /^\d/.test(decimals.str) ? /(?<![\d.,])\d{1,3}[.,]$/ : /\d$/;
    const [figure] = items
      .filter(({ str, x, width }) => figureEnd.test(str) && Math.abs(x + width - decimals.x) < DECIMALS.gap)
      .sort((a, b) => rise(a, decimals) - rise(b, decimals));
    const rival = figure && decimalsOf.get(figure);
    const reach = rival ? rise(figure, rival) : DECIMALS.raised;
    if (figure && rise(figure, decimals) < reach) decimalsOf.set(figure, decimals);
  }
  const joined = new Set(decimalsOf.values());
  return items
    .filter((item) => !joined.has(item))
    .map((item) => ({ ...item, str: item.str + (decimalsOf.get(item)?.str ?? '') }));
}

function rise(figure: PdfTextItem, decimals: PdfTextItem): number {
  return Math.abs(figure.y - decimals.y);
}

/** The lean and the fat table often stand side by side: each is cut out by its place, and told in lines that name their tissue. */
export function segmentLinesFromPdfPages(pages: readonly PdfPage[]): string[] {
  return pages.flatMap((page) =>
    page.flatMap((heading) => {
      const tissue = segmentHeadingTissue(heading.str);
      if (!tissue) return [];
      const name = tissue === 'lean' ? 'Lean' : 'Fat';
      const masses = parseSegmentLines([`Segmental ${name} Analysis`, ...linesOf(tableUnder(heading, page))]);
      return BODY_SEGMENT_SIDES.flatMap((side) => {
        const mass = masses[segmentKey(tissue, side)];
        return mass === undefined ? [] : `${name} mass ${side.replace(/\B(?=[A-Z])/, ' ')} ${mass} kg`;
      });
    }),
  );
}

/** As far right as the next table, and as far down as the next block. */
function tableUnder(heading: PdfTextItem, page: PdfPage): PdfPage {
  const neighbours = page.filter(
    ({ str, x, y }) =>
      Math.abs(y - heading.y) < TABLE.sameRowOfHeadings && x > heading.x + TABLE.narrowest && segmentHeadingTissue(str),
  );
  const right = Math.min(...neighbours.map(({ x }) => x)) - TABLE.margin;
  const column = page.filter(({ x, y }) => x >= heading.x - TABLE.margin && x < right && y >= heading.y);
  const nextBlocks = column.filter(({ str, y }) => y > heading.y + TABLE.underHeading && NEXT_BLOCK.test(str));
  const bottom = nextBlocks.length > 0 ? Math.min(...nextBlocks.map(({ y }) => y)) : heading.y + TABLE.usualHeight;
  return column.filter(({ y }) => y < bottom);
}
