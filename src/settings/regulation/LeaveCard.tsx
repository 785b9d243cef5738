/*
 * Lists the periods when the coach is away and offers a form to add another. Saved periods live in
 * the store and are added or removed through its actions; the draft lives in local state until it
 * is submitted. On each render the draft is checked first, and just a valid one is compared with
 * the booked sessions and with today. The results appear as notices inside the form, before the
 * coach adds the period.
 */
import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { isValidLocalDate } from '@/core/dates/localDate';
import { useToday } from '@/core/dates/useClock';
import { bookedDuring } from '@/model/schedule/overlaps/overlapWarning';
import { NONE } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { ListRow } from '@/ui/controls/ListRow';
import { ClauseDot } from '@/ui/controls/Phrase';
import { Form } from '@/ui/forms/Form';
import { FormField, FormProblem } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { Callout } from '@/ui/notices/Callout';
import { PolicyCard } from './PolicyCard';

/**
 * Names the store slices that bookedDuring needs. As a constant outside the component it is the
 * same array on every render.
 */
const BOOKED_SLICES = ['clients', 'sessions'] as const;
/**
 * Both the starting draft and the value the form returns to after adding. Its type also describes
 * what leaveProblem accepts.
 */
const NO_LEAVE = { start: '', end: '', reason: '' };

/**
 * The field names double as keys of the draft and as endings of the test ids. With "as const" they
 * stay the literals 'start' and 'end', so leave[field] is checked by the compiler.
 */
const DATE_FIELDS = [
  { field: 'start', label: 'С какого дня' },
  { field: 'end', label: 'По какой день' },
] as const;

/** While it is not shown it still holds what was typed into it. */
export function LeaveCard({ shown }: { readonly shown: boolean }) {
  const periods = useAppSelector((state) => state.coachLeavePeriods);
  const { addCoachLeavePeriod, removeCoachLeavePeriod } = useAppActions();
  const [leave, setLeave] = useState(NO_LEAVE);
  const books = useAppSlices(BOOKED_SLICES);
  const today = useToday();
  // Has to come after the hooks: React needs them in the same order on every render, and the draft
  // survives because the component stays mounted while it returns null.
  if (!shown) return null;
  const problem = leaveProblem(leave);
  // With a problem in the dates the search is skipped and the list is empty, so bookedDuring gets
  // just valid dates in the right order. The list informs the coach and does not itself block
  // adding.
  const booked = problem ? NONE : bookedDuring(leave.start, leave.end, books);

  function add() {
    // The reason is trimmed here and not while typing, so spaces between words can be typed
    // freely. A reason made of spaces is passed on as an empty string.
    addCoachLeavePeriod(leave.start, leave.end, leave.reason.trim());
    // Clears the draft at once, so the same period is not left in the fields, ready to be added
    // again.
    setLeave(NO_LEAVE);
  }

  // A period whose first and last day are equal is shown as a single date, and the separator
  // before the reason appears just when there is one. The notice about past days compares start
  // with today: a leave that began yesterday shows it, one that begins today does not.
  return (
    <PolicyCard
      icon="plane"
      tone="danger"
      title="Когда вы не работаете"
      summary={periods.length === 0 ? 'Пока ни одного периода' : `Периодов: ${periods.length}`}
      note="Отпуск или болезнь. Пакеты, которыми в первый из этих дней ещё можно пользоваться, продлятся на весь период, а если он уже начался — на оставшиеся дни. Клиент этих записей не видит."
      testId="coach-leave-card"
    >
      {periods.length > 0 && (
        <div>
          {periods.map(({ id, startDate, endDate, reason }) => (
            <ListRow
              key={id}
              data-testid="coach-leave-row"
              trailing={
                <Button variant="link" data-testid="coach-leave-remove" onClick={() => removeCoachLeavePeriod(id)}>
                  Убрать
                </Button>
              }
            >
              <p>
                <b>
                  {formatDayMonth(startDate)}
                  {endDate !== startDate && ` — ${formatDayMonth(endDate)}`}
                </b>
                {reason && (
                  <span className="muted">
                    <ClauseDot />
                    {reason}
                  </span>
                )}
              </p>
            </ListRow>
          ))}
        </div>
      )}
      <Form inline submitLabel="Добавить период" submitTestId="coach-leave-add" onSubmit={add}>
        <div className="form-row">
          {DATE_FIELDS.map(({ field, label }) => (
            <FormField key={field} label={label}>
              <TextInput
                type="date"
                value={leave[field]}
                data-testid={`coach-leave-${field}`}
                onChange={({ target }) => setLeave({ ...leave, [field]: target.value })}
              />
            </FormField>
          ))}
        </div>
        <FormField label="Причина" helperText="Необязательно. Клиенту не показывается.">
          <TextInput
            placeholder="Отпуск"
            value={leave.reason}
            data-testid="coach-leave-reason"
            onChange={({ target }) => setLeave({ ...leave, reason: target.value })}
          />
        </FormField>
        {booked.length > 0 && (
          <div className="stack" data-testid="coach-leave-overlap">
            <Callout tone="warning">На эти дни уже записаны клиенты</Callout>
            <div className="small muted">
              {booked.map((line) => (
                <p key={line}>{line}</p>
              ))}
            </div>
          </div>
        )}
        {!problem && leave.start < today && (
          <Callout testId="coach-leave-past">
            Дни, которые уже прошли, срок пакетов не продлят. Если нужно, продлите пакеты в карточках клиентов.
          </Callout>
        )}
        <FormProblem problem={problem} />
      </Form>
    </PolicyCard>
  );
}

function leaveProblem({ start, end }: typeof NO_LEAVE): string | null {
  // Validity comes first, so the comparison below sees two real dates. Until both are given, this
  // message also keeps the other notices away.
  if (!isValidLocalDate(start) || !isValidLocalDate(end)) return 'Укажите обе даты';
  // The dates are compared as strings. Year, month and day are zero-padded and in that order, so
  // text order is calendar order: day 09 sorts before day 10. Equal dates pass, which makes a
  // one-day leave possible.
  return end < start ? 'Последний день не может быть раньше первого' : null;
}
