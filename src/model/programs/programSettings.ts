/*
 * Carries a program's settings into a form of texts and back. programSettingsFields turns missing
 * values into empty texts, and programWithSettings turns those back into missing ones, so an
 * unchanged form gives an equal program. The id and the days pass by the form untouched.
 */
import { defined } from '@/core/fields';
import { daysWord } from '@/core/text/plural';
import type { Program, ProgramGoalType } from '@/model/records/program';

export const PROGRAM_GOAL_TYPE_OPTIONS: readonly { readonly value: ProgramGoalType | ''; readonly label: string }[] = [
  { value: '', label: 'Не указано' },
  { value: 'hypertrophy', label: 'Гипертрофия (набор мышц)' },
  { value: 'strength', label: 'Сила' },
  { value: 'maintenance', label: 'Поддержание формы' },
  { value: 'fat_loss', label: 'Снижение веса' },
  { value: 'rehab', label: 'Восстановление' },
];

export const SALE_TEXT_MAX_LENGTH = 500;

export function programGoalTypeLabel(goalType: string | undefined): string {
  // The empty choice is skipped, so a program without a goal type gets no label at all instead of
  // «Не указано».
  return PROGRAM_GOAL_TYPE_OPTIONS.find(({ value }) => value !== '' && value === goalType)?.label ?? '';
}

export function formatDayCount(count: number): string {
  return count === 0 ? 'Без дней' : `${count} ${daysWord(count)}`;
}

/** The settings as they stand in the form; an empty text is none. */
export interface ProgramSettingsFields {
  readonly name: string;
  readonly goal: string;
  readonly goalType: ProgramGoalType | '';
  readonly weeks: string;
  readonly clientId: string;
  readonly onSale: boolean;
  readonly price: string;
  readonly saleText: string;
}

export function programSettingsFields(program: Program): ProgramSettingsFields {
  const { name, goal, goalType = '', durationWeeks, clientId, sale } = program;
  return {
    name,
    goal,
    goalType,
    weeks: String(durationWeeks),
    clientId: clientId ?? '',
    onSale: sale?.onSale ?? false,
    price: sale ? String(sale.price) : '',
    saleText: sale?.text ?? '',
  };
}

/** A program that is off sale keeps its price and text for the next time, unless the price was cleared. */
export function programWithSettings({ id, days }: Program, fields: ProgramSettingsFields): Program {
  // Only the id and the days are taken from the old program. A field added to Program has to be
  // carried through the form as well, or saving the settings would drop it.
  const { name, goal, goalType, weeks, clientId, onSale, price, saleText } = fields;
  // The client becomes null and not undefined, since a program without one holds null, as
  // newBlankProgram makes it.
  return defined({
    id,
    name: name.trim(),
    goal: goal.trim(),
    goalType: goalType || undefined,
    durationWeeks: Number(weeks),
    clientId: clientId || null,
    days,
    sale: isPositiveIntegerText(price) ? { onSale, price: Number(price), text: saleText.trim() } : undefined,
  });
}

/**
 * Judges the number and not its spelling: «2900» and «1e3» pass, while «2.5» and an empty text,
 * which reads as 0, don't.
 */
export function isPositiveIntegerText(text: string): boolean {
  return Number.isInteger(Number(text)) && Number(text) > 0;
}
