import type { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportPack, ExportPayment } from '@/model/export/exportBooks';
import type { ExportData } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { formatDateDots, formatRu, plainCount } from '@/model/export/exportTexts';
import type { ExportMonth, ExportTotals } from '@/model/export/exportTotals';
import { MONTH_COLUMN } from './sharedFigures';
import {
  chartColumns,
  drawExportFooter,
  drawKpiTiles,
  drawSectionTitle,
  FORMATS,
  HINT,
  SHEET_PALETTE,
  startSectionSheet,
} from './sheetFrame';
import { column, drawChart, drawTable, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.finance;
const STRONG = { b: true, sz: 10, color: SECTION.dark };
const PAYMENT_KIND_LABELS = { payment: 'Оплата', refund: 'Возврат', forgiven: 'Долг прощён' };

const PAYMENT_COLUMNS: readonly TableColumn<ExportPayment>[] = [
  column('Дата', ({ date }) => date, FORMATS.date),
  {
    ...column('Сумма', ({ amount }) => amount, FORMATS.money),
    style: ({ kind }) => kind !== 'payment' && { font: { sz: 10, color: SHEET_PALETTE.muted } },
  },
  column('Способ', ({ method }) => method),
  column('Пакет №', ({ packageNo }) => packageNo, FORMATS.count, 'center'),
  column('Что', ({ kind }) => PAYMENT_KIND_LABELS[kind]),
];

const PACK_COLUMNS: readonly TableColumn<ExportPack>[] = [
  column('Куплен', ({ boughtOn }) => boughtOn, FORMATS.date),
  column('Стоимость', ({ price }) => price, FORMATS.money),
  column('Занятий', ({ total }) => total, FORMATS.count, 'center'),
  // A session of an hour and a half leaves half a unit, which the format of counts would round away.
  {
    ...column('Осталось', ({ left }) => left, FORMATS.count, 'center'),
    style: ({ left }) => left % 1 !== 0 && { numFmt: FORMATS.oneDecimal },
  },
  { ...column('Пакет и статус', packText), style: ({ active }) => active && { font: STRONG } },
];

export function buildFinanceSheet(data: ExportData, totals: ExportTotals): SheetModel {
  const { payments, packs } = data;
  const { paid, active, perSession } = totals;
  const sheet = startSectionSheet(SECTION, data, [2, 13, 14, 13, 11, 46, 3, 10, 14, 3, ...chartColumns(8)], 9);
  const until = active?.validTo ? `, до ${formatDateDots(active.validTo)}` : '';
  drawKpiTiles(
    sheet,
    7,
    [
      [2, 3, { label: 'Оплачено', value: paid, fmt: FORMATS.money, note: plainCount(payments.length, 'payment') }],
      [
        4,
        5,
        {
          label: 'Пакетов',
          value: packs.length,
          note: perSession ? `средняя цена занятия ${formatRu(perSession)} ₽` : 'за период',
        },
      ],
      [
        6,
        6,
        {
          label: 'Осталось занятий',
          value: active?.left ?? 0,
          note: active ? `в пакете № ${active.no}${until}` : 'действующего пакета нет',
        },
      ],
    ],
    SECTION,
  );

  let last = payments.length > 0 ? drawPayments(sheet, payments, paid) : 11;
  if (packs.length > 0) {
    const start = payments.length > 0 ? last + 3 : 11;
    drawSectionTitle(sheet, start, 2, 'Пакеты', 'сколько куплено и осталось');
    last = drawTable(sheet, { at: { row: start + 1, col: 2 }, columns: PACK_COLUMNS, rows: packs }) + 2;
    sheet.set(last, 2, 'Отмена вовремя не списывается, поздняя отмена и пропуск — по регламенту тренера.', HINT);
  }
  if (payments.length > 0) last = Math.max(last, drawMonths(sheet, totals.byMonth));
  return drawExportFooter(sheet, data, last);
}

function drawPayments(sheet: SheetModel, rows: readonly ExportPayment[], paid: number): number {
  drawSectionTitle(sheet, 11, 2, 'Платежи', 'все оплаты тренеру — по дате');
  const total = drawTable(sheet, { at: { row: 12, col: 2 }, columns: PAYMENT_COLUMNS, rows, filter: true }) + 1;
  sheet
    .height(total, 22)
    .set(total, 2, 'Итого', { font: { b: true, sz: 10 }, indent: 1 })
    .set(total, 3, paid, { font: STRONG, numFmt: FORMATS.money, h: 'right' })
    .paint([total, 2, total, 6], { top: ['medium', SHEET_PALETTE.headerFill] });
  return total;
}

function drawMonths(sheet: SheetModel, rows: readonly ExportMonth[]): number {
  const table = {
    at: { row: 12, col: 8 },
    columns: [MONTH_COLUMN, column<ExportMonth>('Оплачено', ({ paid }) => paid, FORMATS.money)],
    rows,
  };
  const to = { row: 28, col: 19 };
  drawSectionTitle(sheet, 11, 8, 'По месяцам');
  drawChart(sheet, table, {
    kind: 'col',
    title: 'Оплаты по месяцам, ₽',
    from: { row: 11, col: 11 },
    to,
    numFmt: FORMATS.count,
    labels: true,
    colors: { 1: SECTION.color },
  });
  return Math.max(drawTable(sheet, table), to.row);
}

function packText({ no, name, status, active, validTo }: ExportPack): string {
  return `№ ${no} ${name} — ${status.toLowerCase()}${active && validTo ? ` до ${formatDateDots(validTo)}` : ''}`;
}
