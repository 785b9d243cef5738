import type { ContractEvent, ContractEventType } from '@/model/records/contract';

/** The server keeps the same rule in `app.charges`. */
const CHARGE_SIGNS: Readonly<Record<ContractEventType, -1 | 0 | 1>> = {
  session_deducted: 1,
  session_deduction_reversed: -1,
  contract_created: 0,
  contract_activated: 0,
  contract_reactivated: 0,
  contract_paused: 0,
  contract_resumed: 0,
  contract_cancelled: 0,
  contract_completed: 0,
  contract_expiry_extended: 0,
  contract_pair_member_changed: 0,
  manual_adjustment: 0,
};

/** 1 for a deduction, −1 for a reversal, 0 for any other event. */
export function chargeSign({ type }: Pick<ContractEvent, 'type'>): number {
  return CHARGE_SIGNS[type];
}
