/*
 * Picks the controls that belong to one clause code and binds them to fields of the given
 * regulation. It is a plain function without hooks or state, so it can be called for a varying set
 * of clauses during a render. Values come from `regulation`, and each choice goes out through
 * `update` as a patch of one field.
 */
import type { ReactNode } from 'react';
import type { Patch } from '@/core/fields';
import type { Regulation } from '@/model/records/regulation';
import type { ClauseCode } from '@/model/regulation/clauseCodes';
import { MAX_GAP_HOURS_OPTIONS } from '@/model/schedule/slots/gapRule';
import { DEFAULT_LEAD_HOURS, LEAD_HOURS_OPTIONS } from '@/model/schedule/slots/leadTime';
import { clauseNumberFields } from '@/schedule/rules/ClauseNumberFields';
import { PolicyChoice } from './PolicyCard';

/** The controls of a clause in the coach's template; nothing for a clause without parameters. */
export function renderClauseParams(
  code: ClauseCode,
  regulation: Regulation,
  update: (fields: Patch<Regulation>) => void,
): ReactNode {
  switch (code) {
    // An unset gap rule is displayed as 'warn' but not written until the coach chooses. For large
    // gaps `undefined` is a real option meaning no limit, hence the explicit type argument.
    // Choosing it sends a patch that has the key `bookingMaxGapHours` with the value undefined,
    // which differs from a patch without the key.
    case 'booking_adjacency':
      return (
        <>
          <PolicyChoice
            label="Маленькие окна"
            value={regulation.bookingGapRule ?? 'warn'}
            options={[
              { value: 'warn', label: 'Подсвечивать', testId: 'clause-booking-gap-warn' },
              { value: 'block', label: 'Не давать записаться', testId: 'clause-booking-gap-block' },
            ]}
            onChange={(bookingGapRule) => update({ bookingGapRule })}
          />
          <PolicyChoice<number | undefined>
            label="Большие окна"
            value={regulation.bookingMaxGapHours}
            options={[
              { value: undefined, label: 'Можно', testId: 'clause-booking-max-gap-off' },
              ...MAX_GAP_HOURS_OPTIONS.map((value) => ({
                value,
                label: `до ${value} ч`,
                testId: `clause-booking-max-gap-${value}`,
              })),
            ]}
            onChange={(bookingMaxGapHours) => update({ bookingMaxGapHours })}
          />
        </>
      );
    // Without a stored lead time the default is displayed, so `DEFAULT_LEAD_HOURS` has to be one
    // of `LEAD_HOURS_OPTIONS` for an option to match it. Comparing `bookingLateRequests` with true
    // turns an unset field into false, the value of the "closed" option.
    case 'booking_lead_time':
      return (
        <>
          <PolicyChoice<number>
            label="Не позже чем за, часов"
            value={regulation.bookingLeadHours ?? DEFAULT_LEAD_HOURS}
            options={LEAD_HOURS_OPTIONS.map((value) => ({
              value,
              label: String(value),
              testId: `clause-booking-lead-${value}`,
            }))}
            onChange={(bookingLeadHours) => update({ bookingLeadHours })}
          />
          <PolicyChoice
            label="Позже срока"
            value={regulation.bookingLateRequests === true}
            options={[
              { value: false, label: 'Запись закрыта', testId: 'clause-booking-late-off' },
              { value: true, label: 'Заявка — решаю сам', testId: 'clause-booking-late-on' },
            ]}
            onChange={(bookingLateRequests) => update({ bookingLateRequests })}
          />
        </>
      );
    // The comparison with true makes an unset field match the single-price option.
    case 'refund_on_termination_client':
      return (
        <PolicyChoice
          label="Проведённые занятия считать"
          note="Разовая цена — из варианта «1 занятие» той же услуги. Нет такого варианта — по цене пакета."
          value={regulation.refundAtPackagePrice === true}
          options={[
            { value: false, label: 'По разовой цене', testId: 'clause-refund-single' },
            { value: true, label: 'По цене пакета', testId: 'clause-refund-package' },
          ]}
          onChange={(refundAtPackagePrice) => update({ refundAtPackagePrice })}
        />
      );
    // Other codes are left to the shared number fields. The computed key turns a reported pair of
    // field and value into the same kind of patch of one field that the cases above send.
    default:
      return clauseNumberFields(code, regulation, (field, value) => update({ [field]: value }));
  }
}
