/*
 * Lays out the payments, then packages and programs merged into one list of purchases, then a
 * chart by month, with three summary tiles over them. The cell where the payments end decides
 * where the purchases begin, and a part without rows is left out. The chart follows the tables
 * because it looks for free columns to the right of what is already drawn. Framing closes the
 * work, as it measures the finished sheet.
 */
import type { CellPlace } from '@/export/xlsx/references';
import { SheetModel } from '@/export/xlsx/sheetModel';
import type { ExportPack, ExportPayment, ExportProgram, ExportSessionsLeft } from '@/model/export/exportBooks';
import type { ExportData } from '@/model/export/exportData';
import { EXPORT_SECTIONS } from '@/model/export/exportSections';
import { formatDateDots, formatRu, plainCount } from '@/model/export/exportTexts';
import type { ExportMonth, ExportTotals } from '@/model/export/exportTotals';
import { MONTH_COLUMN } from './sharedFigures';
import { drawChartWithFigures } from './sheetChart';
import { drawKpiTiles, FORMATS, frameSectionSheet, HINT, type KpiTile, SHEET_PALETTE } from './sheetFrame';
import { below, column, drawTable, FIRST_TABLE, type TableColumn } from './sheetTable';

const SECTION = EXPORT_SECTIONS.finance;
const STRONG = { b: true, sz: 10, color: SECTION.dark };
const PAYMENT_KIND_LABELS = { payment: 'Оплата', refund: 'Возврат', forgiven: 'Долг прощён' };

/**
 * Held in a constant of its own because `drawPayments` looks this very object up in
 * `PAYMENT_COLUMNS` to place the total. With a copy in the list, `indexOf` would give -1 and the
 * total would land one column left of the table.
 */
const AMOUNT: TableColumn<ExportPayment> = {
  ...column('Сумма', ({ amount }) => amount, FORMATS.money),
  style: ({ kind }) => kind !== 'payment' && { font: { sz: 10, color: SHEET_PALETTE.muted } },
};

const PAYMENT_COLUMNS: readonly TableColumn<ExportPayment>[] = [
  column('Дата', ({ date }) => date, FORMATS.date),
  AMOUNT,
  column('Способ', ({ method }) => method),
  column('Пакет №', ({ packageNo }) => packageNo, FORMATS.count, 'center'),
  column('Что', ({ kind }) => PAYMENT_KIND_LABELS[kind]),
];

/** A package, or a program. */
interface Purchase
  extends Pick<ExportPack, 'price' | 'boughtOn'>,
    Partial<Pick<ExportPack, 'total' | 'left' | 'active'>> {
  readonly text: string;
}

const PURCHASE_COLUMNS: readonly TableColumn<Purchase>[] = [
  column('Куплен', ({ boughtOn }) => boughtOn, FORMATS.date),
  column('Стоимость', ({ price }) => price, FORMATS.money),
  column('Занятий', ({ total = null }) => total, FORMATS.count, 'center'),
  // A session of an hour and a half leaves half a unit, which the format of counts would round away.
  {
    ...column('Осталось', ({ left = null }) => left, FORMATS.count, 'center'),
    // For 7.5 the remainder is 0.5, so the cell takes one decimal; 7 keeps the format of counts.
    style: ({ left = 0 }) => left % 1 !== 0 && { numFmt: FORMATS.oneDecimal },
  },
  { ...column('Пакет и статус', ({ text }) => text), style: ({ active = false }) => active && { font: STRONG } },
];

/**
 * The chart finds its colour by the title «Оплачено», so the two must match. The month has no
 * colour there and serves as the category.
 */
const MONTH_COLUMNS = [MONTH_COLUMN, column<ExportMonth>('Оплачено', ({ paid }) => paid, FORMATS.moneyOrDash)];

export function buildFinanceSheet(data: ExportData, totals: ExportTotals): SheetModel {
  const { payments, packs, programs } = data;
  const sheet = new SheetModel(SECTION.title, SECTION.color);
  const next = payments.length > 0 ? below(drawPayments(sheet, payments, totals.paid)) : FIRST_TABLE;
  if (packs.length + programs.length > 0) {
    const { row } = drawTable(sheet, {
      at: next,
      title: programs.length > 0 ? 'Пакеты и программы' : 'Пакеты',
      hint: 'сколько куплено и осталось',
      columns: PURCHASE_COLUMNS,
      rows: [...packs.map((pack) => ({ ...pack, text: packText(pack) })), ...programs.map(programPurchase)],
    });
    sheet.set(
      row + 2,
      FIRST_TABLE.col,
      'Отмена вовремя не списывается, поздняя отмена и пропуск — по регламенту тренера.',
      HINT,
    );
  }
  // `next.row` keeps the month figures from starting beside the payments: the filter there hides
  // whole rows of the sheet, and the figures would vanish with them.
  if (payments.length > 0) {
    drawChartWithFigures(
      sheet,
      { title: 'По месяцам', columns: MONTH_COLUMNS, rows: totals.byMonth },
      {
        kind: 'col',
        title: 'Оплаты по месяцам, ₽',
        numFmt: FORMATS.count,
        labels: true,
        colors: { Оплачено: SECTION.color },
      },
      next.row,
    );
  }
  drawKpiTiles(sheet, tilesOf(data, totals), SECTION);
  return frameSectionSheet(sheet, SECTION, data);
}

function tilesOf({ payments, packs, sessionsLeft }: ExportData, { paid, perSession }: ExportTotals): KpiTile[] {
  return [
    { label: 'Оплачено', value: paid, fmt: FORMATS.money, note: plainCount(payments.length, 'payment') },
    {
      label: 'Пакетов',
      value: packs.length,
      note: perSession ? `средняя цена занятия ${formatRu(perSession)} ₽` : 'за период',
    },
    { label: 'Осталось занятий', value: sessionsLeft.value ?? '—', note: packagesText(sessionsLeft) },
  ];
}

/**
 * The order of the checks matters. A null among the numbers has to be caught before the last two
 * lines, where `join` would leave an empty place for it and the template would print «null».
 * Numbers 3 and 5 give «в пакетах № 3, 5».
 */
function packagesText({ value, packageNos, validTo }: ExportSessionsLeft): string {
  if (packageNos.length === 0) return 'действующего пакета нет';
  if (value === null) return 'в пакетах разного вида';
  if (packageNos.includes(null)) return 'в общем пакете';
  if (packageNos.length > 1) return `в пакетах № ${packageNos.join(', ')}`;
  return `в пакете № ${packageNos[0]}${validTo ? `, до ${formatDateDots(validTo)}` : ''}`;
}

function drawPayments(sheet: SheetModel, rows: readonly ExportPayment[], paid: number): CellPlace {
  const { row, col } = drawTable(sheet, {
    at: FIRST_TABLE,
    title: 'Платежи',
    hint: 'все оплаты тренеру — по дате',
    columns: PAYMENT_COLUMNS,
    rows,
    filter: true,
  });
  // The total takes the row right under the table. Its sum comes from `paid` as a plain value, so
  // filtering the rows does not change it.
  const total = { row: row + 1, col };
  sheet
    .height(total.row, 22)
    .set(total.row, FIRST_TABLE.col, 'Итого', { font: { b: true, sz: 10 }, indent: 1 })
    .set(total.row, FIRST_TABLE.col + PAYMENT_COLUMNS.indexOf(AMOUNT), paid, {
      font: STRONG,
      numFmt: FORMATS.money,
      h: 'right',
    })
    .paint([total.row, FIRST_TABLE.col, total.row, col], { top: ['medium', SHEET_PALETTE.headerFill] });
  return total;
}

function packText({ no, name, status, active, validTo }: ExportPack): string {
  return `№ ${no} ${name} — ${status.toLowerCase()}${active && validTo ? ` до ${formatDateDots(validTo)}` : ''}`;
}

/**
 * Leaves out `total`, `left` and `active`, so a program has empty session cells and plain text. A
 * refund is told in the text alone, and the price stays.
 */
function programPurchase({ name, price, boughtOn, refundedOn }: ExportProgram): Purchase {
  const refunded = refundedOn ? ` — деньги возвращены ${formatDateDots(refundedOn)}` : '';
  return { price, boughtOn, text: `Программа «${name}»${refunded}` };
}
