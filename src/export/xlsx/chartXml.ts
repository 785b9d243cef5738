/*
 * Writes the XML part of one chart, as a line or as columns. Small helpers return pieces of markup
 * as strings, and the larger functions nest them into the title, the plot with its series, the two
 * axes and the legend. The format prescribes the order of sibling elements, so the order of
 * arguments and of keys matters throughout. Nothing is kept between calls: all that varies comes
 * from the chart's description and the name of its sheet.
 */
import { sumOf } from '@/core/arithmetic';
import { sheetCellRef, sheetRangeRef } from './references';
import type { ChartSeries, ChartSpec } from './sheetModel';
import { element, group, NAMESPACES, textElement, valueElement, xmlPart } from './xml';

/**
 * The plot names both axes by these ids, and each axis names the other as the one it crosses, so
 * all these places have to agree.
 */
const [CATEGORY_AXIS, VALUE_AXIS] = [5001, 5002];
/** With more of them they would lie on each other. */
const MOST_LABELS = { line: 18, col: 36 };
/**
 * Twelve columns have flat labels, 13 to 36 have upright ones, and from 37 on there are none.
 */
const MOST_FLAT_LABELS = 12;
/** So many letters of the categories have room side by side, each name with a blank after it. */
const MOST_FLAT_LETTERS = 60;
/** In parts of the chart. Leaves room for the upright labels between the title and the highest column. */
const LOW_PLOT = { x: 0.11, y: 0.25, w: 0.86, h: 0.58 };
/**
 * An absent line would leave the choice to the viewer's own style, so having none is said
 * outright.
 */
const NO_LINE = group('a:ln', element('a:noFill'));
const UNPAINTED = group('c:spPr', element('a:noFill'), NO_LINE);
const CALIBRI = element('a:latin', { typeface: 'Calibri' });

/** Points at the sheet's own cells, so the chart follows an edit there; their values are cached for plain viewers. */
export function chartXml(sheet: string, chart: ChartSpec): string {
  const legend = group('c:legend', settings({ legendPos: 'b', overlay: 0 }), textStyle(900, '44516A'));
  return xmlPart(
    element(
      'c:chartSpace',
      { 'xmlns:c': NAMESPACES.chart, 'xmlns:a': NAMESPACES.drawing, 'xmlns:r': NAMESPACES.relationships },
      settings({ roundedCorners: 0 }),
      group(
        'c:chart',
        titleXml(chart.title),
        settings({ autoTitleDeleted: 0 }),
        group(
          'c:plotArea',
          hasUprightLabels(chart) ? plotPlace(LOW_PLOT) : element('c:layout'),
          plotXml(sheet, chart),
          categoryAxis(chart),
          valueAxis(chart.numFmt),
          UNPAINTED,
        ),
        chart.series.length > 1 && legend,
        // A filter on the list beside the figures hides rows of both.
        settings({ plotVisOnly: 0, dispBlanksAs: 'gap' }),
      ),
      group('c:spPr', fill('FFFFFF'), line(9525, 'E3E8F2')),
      textStyle(900, '44516A'),
    ),
  );
}

function titleXml(title: string): string {
  // Given both as the paragraph's default and on the run itself; the size is 12 points.
  const font = { sz: 1200, b: 1 };
  const paragraph = group(
    'a:p',
    group('a:pPr', element('a:defRPr', font, fill('18202E'))),
    group('a:r', element('a:rPr', { lang: 'ru-RU', ...font }, fill('18202E'), CALIBRI), textElement('a:t', title)),
  );
  return group(
    'c:title',
    group('c:tx', group('c:rich', element('a:bodyPr'), element('a:lstStyle'), paragraph)),
    settings({ overlay: 0 }),
  );
}

/**
 * Settings that apply to the whole plot come before the series, while the marker, the gap and the
 * overlap come after them and before the ids of the axes.
 */
function plotXml(sheet: string, chart: ChartSpec): string {
  const series = chart.series.map((one, at) => seriesXml(sheet, chart, one, at));
  const axes = [CATEGORY_AXIS, VALUE_AXIS].map((axId) => settings({ axId }));
  if (chart.kind === 'line') {
    return group(
      'c:lineChart',
      settings({ grouping: 'standard', varyColors: 0 }),
      series,
      settings({ marker: 1 }),
      axes,
    );
  }
  // Stacked parts need a full overlap, or they would stand beside each other as they rise.
  const isStacked = chart.kind === 'colStacked';
  return group(
    'c:barChart',
    settings({ barDir: 'col', grouping: isStacked ? 'stacked' : 'clustered', varyColors: 0 }),
    series,
    settings({ gapWidth: 55, ...(isStacked && { overlap: 100 }) }),
    axes,
  );
}

function seriesXml(
  sheet: string,
  chart: ChartSpec,
  { name, color, nameCell, col, values }: ChartSeries,
  at: number,
): string {
  const isLine = chart.kind === 'line';
  // The categories and the values share their rows: with a first row of 5 and three categories the
  // range runs from row 5 to row 7. It takes at least one category for the range to make sense.
  const column = (of: number) => sheetRangeRef(sheet, [chart.row1, of, chart.row1 + chart.cats.length - 1, of]);
  const texts = (cells: string, list: readonly string[]) =>
    group('c:strRef', textElement('c:f', cells), group('c:strCache', points(list)));
  const numbers = group('c:numCache', textElement('c:formatCode', 'General'), points(values));
  // The line is 2.5 points thick, and its markers are white with a rim of 1.5 points. A negative
  // column keeps its colour instead of being inverted.
  const look = isLine
    ? [
        group('c:spPr', element('a:ln', { w: 31750, cap: 'rnd' }, fill(color), element('a:round'))),
        group('c:marker', settings({ symbol: 'circle', size: 6 }), group('c:spPr', fill('FFFFFF'), line(19050, color))),
      ]
    : [group('c:spPr', fill(color), NO_LINE), settings({ invertIfNegative: 0 })];
  return group(
    'c:ser',
    settings({ idx: at, order: at }),
    group('c:tx', texts(sheetCellRef(sheet, nameCell), [name])),
    look,
    hasLabels(chart) && labelsXml(chart),
    group('c:cat', texts(column(chart.catCol), chart.cats)),
    group('c:val', group('c:numRef', textElement('c:f', column(col)), numbers)),
    isLine && settings({ smooth: 1 }),
  );
}

/**
 * The limit itself still has labels: a line with 18 points shows them, one with 19 does not.
 */
const hasLabels = ({ kind, labels, cats }: ChartSpec) =>
  labels && cats.length <= MOST_LABELS[kind === 'line' ? 'line' : 'col'];

const hasUprightLabels = (chart: ChartSpec) =>
  hasLabels(chart) && chart.kind !== 'line' && chart.cats.length > MOST_FLAT_LABELS;

/** Of the plot alone, without what is written on its axes. */
function plotPlace(place: Readonly<Record<string, number>>): string {
  // With these modes the position is measured from the edge of the chart, so a `y` of 0.25 starts
  // a quarter of the way down. The modes have to come before the numbers.
  const modes = { layoutTarget: 'inner', xMode: 'edge', yMode: 'edge' };
  return group('c:layout', group('c:manualLayout', settings({ ...modes, ...place })));
}

/**
 * A format can have parts for positive, negative and zero values. For columns `0.0` becomes
 * `0.0;-0.0;`, whose empty third part hides a zero; a line keeps the plain format and shows it.
 */
function labelsXml(chart: ChartSpec): string {
  const { kind, numFmt } = chart;
  // The axis is in whole numbers; a label shows its value as it is.
  const format = numFmt === '0' ? 'General' : numFmt;
  return group(
    'c:dLbls',
    // A column that isn't there needs no nought.
    numberFormat(kind === 'line' ? format : `${format};-${format};`),
    UNPAINTED,
    textStyle(800, '44516A', { bold: true, upright: hasUprightLabels(chart) }),
    settings({
      dLblPos: kind === 'line' ? 't' : 'outEnd',
      showLegendKey: 0,
      showVal: 1,
      showCatName: 0,
      showSerName: 0,
      showPercent: 0,
      showBubbleSize: 0,
    }),
  );
}

function categoryAxis({ cats, catFormat }: ChartSpec): string {
  // Ten names of five letters make 10 × (5 + 1) = 60 and stay flat; an eleventh makes 66 and turns
  // them all upright.
  const letters = sumOf(cats, (name) => name.length + 1);
  // Switching off `auto` keeps the categories as they are, so a viewer does not turn them into an
  // axis of dates.
  return group(
    'c:catAx',
    axisHead(CATEGORY_AXIS, 'b'),
    axisLabels(catFormat),
    group('c:spPr', line(9525, 'D9DEE8')),
    textStyle(900, '5B667D', { upright: letters > MOST_FLAT_LETTERS }),
    settings({ crossAx: VALUE_AXIS, crosses: 'autoZero', auto: 0, lblAlgn: 'ctr', lblOffset: 100, noMultiLvlLbl: 0 }),
  );
}

/**
 * Crossing between the categories leaves half a step at either side, so the first and the last
 * column are not cut.
 */
function valueAxis(numFmt: string): string {
  return group(
    'c:valAx',
    axisHead(VALUE_AXIS, 'l'),
    group('c:majorGridlines', group('c:spPr', line(6350, 'EEF1F6'))),
    axisLabels(numFmt),
    group('c:spPr', NO_LINE),
    textStyle(900, '8A94A6'),
    settings({ crossAx: CATEGORY_AXIS, crosses: 'autoZero', crossBetween: 'between' }),
  );
}

/**
 * Kept apart from the labels of the axis because the gridlines of the value axis have to stand
 * between the two.
 */
function axisHead(axId: number, axPos: 'b' | 'l'): string {
  return settings({ axId }) + group('c:scaling', settings({ orientation: 'minMax' })) + settings({ delete: 0, axPos });
}

function axisLabels(formatCode: string): string {
  return numberFormat(formatCode) + settings({ majorTickMark: 'none', minorTickMark: 'none', tickLblPos: 'nextTo' });
}

/** A missing value leaves a gap in the indices, and so in the line. */
function points(values: readonly (string | number | null)[]): string {
  // The index is taken before anything is left out: 5, null, 7 gives points 0 and 2.
  const listed = values.map((value, idx) =>
    value === null ? '' : element('c:pt', { idx }, textElement('c:v', value)),
  );
  // The count includes the gaps, so it is 3 for those values.
  return settings({ ptCount: values.length }) + listed.join('');
}

/** The size is in hundredths of a point. */
function textStyle(sz: number, color: string, { bold = false, upright = false } = {}): string {
  const font = element('a:defRPr', { sz, b: Number(bold) }, fill(color), CALIBRI);
  // The angle is in 60,000ths of a degree, so this is a quarter turn to the left and the text
  // reads upwards.
  return group(
    'c:txPr',
    element('a:bodyPr', upright ? { rot: -5_400_000, vert: 'horz' } : {}),
    element('a:lstStyle'),
    group('a:p', group('a:pPr', font), element('a:endParaRPr', { lang: 'ru-RU' })),
  );
}

/** One `<c:name val="…"/>` for each entry, in their order. */
function settings(values: Readonly<Record<string, string | number>>): string {
  // Entries come out in the order in which the caller wrote the keys, which is how each caller
  // meets the order of the format.
  return Object.entries(values)
    .map(([name, value]) => valueElement(`c:${name}`, value))
    .join('');
}

/**
 * Not linked to the source, so this format holds even if the cells have another one.
 */
const numberFormat = (formatCode: string) => element('c:numFmt', { formatCode, sourceLinked: 0 });
/**
 * The colour is six hexadecimal digits without a leading sign.
 */
const fill = (color: string) => group('a:solidFill', valueElement('a:srgbClr', color));
/** 12 700 is one point. */
const line = (w: number, color: string) => element('a:ln', { w }, fill(color));
