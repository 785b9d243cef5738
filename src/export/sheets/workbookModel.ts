/*
 * Turns the export data into the model of a whole workbook, with the cover first and then one
 * sheet for each chosen section. The totals are computed once and shared by all builders.
 */
import type { WorkbookModel } from '@/export/xlsx/writeWorkbook';
import type { ExportData } from '@/model/export/exportData';
import { EXPORT_SECTION_IDS, type ExportSectionId } from '@/model/export/exportSections';
import { computeExportTotals } from '@/model/export/exportTotals';
import { buildCoverSheet } from './coverSheet';
import { buildFinanceSheet } from './financeSheet';
import { buildHealthSheet } from './healthSheet';
import { buildProgressSheet } from './progressSheet';
import { buildVisitsSheet } from './visitsSheet';
import { buildWorkoutsSheet } from './workoutsSheet';

const BUILDERS = {
  finance: buildFinanceSheet,
  workouts: buildWorkoutsSheet,
  visits: buildVisitsSheet,
  health: buildHealthSheet,
  progress: buildProgressSheet,
};

export function buildWorkbookModel(data: ExportData, chosen: readonly ExportSectionId[]): WorkbookModel {
  const totals = computeExportTotals(data);
  // Filtering the full list keeps its fixed order, whatever the order of the choice, and a section
  // chosen twice still gives one sheet.
  const ids = EXPORT_SECTION_IDS.filter((id) => chosen.includes(id));
  return {
    title: `Kestrova — ${data.clientName}`,
    sheets: [buildCoverSheet(data, totals, ids), ...ids.map((id) => BUILDERS[id](data, totals))],
  };
}
