/*
 * Draws a small picture of the workbook's cover as an SVG: a band with the logo, a stripe and
 * tiles in the colours of the chosen sections, and a bar chart. The bars are decoration and do not
 * depend on the client's figures.
 */
import { SHEET_PALETTE } from '@/export/sheets/sheetFrame';
import { EXPORT_SECTIONS, type ExportSectionId } from '@/model/export/exportSections';
import { EXPORT_LOGO_PATH } from './useWorkbookFile';
import './WorkbookThumbnail.css';

/**
 * Heights in percent, where 100 is 35 units above the base line at 89. They also serve as React
 * keys, so they must differ.
 */
const BARS = [50, 80, 40, 90, 70, 100];
/**
 * The fourth tile ends at 7 + 3 × 21 + 18 = 88 of 96 units; a fifth would run over the edge.
 */
const MOST_TILES = 4;

/** A likeness of the cover, in the file's own colours. */
export function WorkbookThumbnail({
  selection,
  big,
}: {
  readonly selection: readonly ExportSectionId[];
  readonly big?: boolean;
}) {
  const sections = selection.map((id) => EXPORT_SECTIONS[id]);
  // The stripe is shared equally, 32 units each for three sections. `Math.max` avoids a division
  // by zero for an empty selection, in which case the bars fall back to the workouts colour.
  const share = 96 / Math.max(1, sections.length);
  return (
    <svg
      className={big ? 'workbook-thumb workbook-thumb--big' : 'workbook-thumb'}
      viewBox="0 0 96 96"
      aria-hidden="true"
    >
      <rect width="96" height="96" fill={`#${SHEET_PALETTE.white}`} />
      <rect width="96" height="24" fill={`#${SHEET_PALETTE.band}`} />
      <image href={EXPORT_LOGO_PATH} x="6" y="4" width="16" height="16" />
      <text x="90" y="15.5" textAnchor="end" fontSize="10" fontWeight="700" fill={`#${SHEET_PALETTE.brand}`}>
        XLSX
      </text>
      {sections.map(({ color }, at) => (
        <rect key={color} x={at * share} y="24" width={share} height="3" fill={`#${color}`} />
      ))}
      {sections.slice(0, MOST_TILES).map(({ color, tint }, at) => (
        <rect key={color} x={7 + at * 21} y="33" width="18" height="14" rx="2" fill={`#${tint}`} stroke={`#${color}`} />
      ))}
      {BARS.map((percent, at) => (
        <rect
          key={percent}
          x={8 + at * 14}
          y={89 - percent * 0.35}
          width="10"
          height={percent * 0.35}
          rx="1.5"
          fill={`#${(sections[at % sections.length] ?? EXPORT_SECTIONS.workouts).color}`}
        />
      ))}
    </svg>
  );
}
