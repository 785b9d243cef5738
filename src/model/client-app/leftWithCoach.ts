import { formatSessionCount } from '@/core/text/plural';
import { formatRubleAmount } from '@/model/money/amounts';
import { paidSessionsLeft } from '@/model/money/sharing/sharedPackages';
import type { LinkedBundle } from './clientBundle';
import { ownFinance } from './homeSummary';

/** What a client who changes coach leaves unused; null without anything. The family's packages stay his payer's. */
export function leftWithCoachText(data: LinkedBundle): string | null {
  const shared = data.pairPackages.filter(({ family }) => !family);
  const sessions = paidSessionsLeft(data.client, data.contracts, shared);
  const money = ownFinance(data)?.prepaidAmount ?? 0;
  const left = [sessions > 0 && formatSessionCount(sessions), money > 0 && `${formatRubleAmount(money)} на счёте`];
  if (!left.some(Boolean)) return null;
  return `У прежнего тренера останется: ${left.filter(Boolean).join(' и ')}. К новому это не переходит.`;
}
