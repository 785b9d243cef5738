import { STREET_PIECE_COUNT, type StreetState } from '@/model/street/streetState';
import { streetHouse, streetPlotOfPiece, streetPlotStart } from './streetPlots';

interface StreetCardModel {
  /** From 1. */
  readonly houseNo: number;
  readonly title: string;
  /** How many of the house's pieces stand. */
  readonly piece: number;
  readonly of: number;
  readonly line: string;
  /** A finished street has no reward to wait for. */
  readonly weekHint: string | null;
}

/** The hint and the dots count towards so many sessions; the reward itself asks only for a week without a miss. */
export const SESSIONS_IN_FULL_WEEK = 3;

/** A finished house stays on the card until the first piece of the next one stands. */
export function streetCardModel({ placed, week }: StreetState): StreetCardModel {
  const plot = streetPlotOfPiece(placed - 1);
  const { title, plan } = streetHouse(plot);
  const house = { houseNo: plot + 1, title, piece: placed - streetPlotStart(plot), of: plan.length };
  return { ...house, line: progressLine(placed, house), weekHint: placed < STREET_PIECE_COUNT ? weekHint(week) : null };
}

function progressLine(
  placed: number,
  { houseNo, piece, of }: Pick<StreetCardModel, 'houseNo' | 'piece' | 'of'>,
): string {
  if (placed === 0) return 'Первая тренировка заложит фундамент дома №1';
  if (placed >= STREET_PIECE_COUNT) return 'Вся улица построена';
  if (piece === of) return `Дом №${houseNo} построен · дальше участок №${houseNo + 1}`;
  return `Дом №${houseNo} · деталь ${piece} из ${of}`;
}

function weekHint({ held, missed }: StreetState['week']): string {
  if (missed) return 'на этой неделе был пропуск — награда сгорела';
  const left = SESSIONS_IN_FULL_WEEK - held;
  if (left <= 0) return 'неделя без пропусков — награда ×3 придёт после неё';
  return `ещё ${left === 1 ? '1 тренировка' : left} без пропусков — награда ×3`;
}
