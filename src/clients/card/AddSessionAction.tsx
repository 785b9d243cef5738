/*
 * Puts a button on the client card that opens the session form with this client already filled in.
 * The form can also hand over to the coach's own workout, whose dialogs are drawn beside it and
 * not inside it.
 */
import { useCoachWorkoutDialogs } from '@/schedule/coachWorkouts/useCoachWorkoutDialogs';
import type { SessionFormRequest } from '@/schedule/session/SessionFormDialog';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { ClientQuickAction } from './ClientQuickAction';

/**
 * The dialog's module is loaded through a dynamic import. The import of its request type above is
 * erased when compiled, so it doesn't pull the module in; an ordinary import would.
 */
const SessionFormDialog = lazySheet(
  async () => (await import('@/schedule/session/SessionFormDialog')).SessionFormDialog,
);

/** The card's quick action «Тренировка», with its sheet. */
export function AddSessionAction({ clientId }: { readonly clientId: string }) {
  const own = useCoachWorkoutDialogs();
  // Supplies the form's open state, its request and its `key`; a changed key makes React mount a
  // new form with fresh state.
  const form = useRecordSheet<SessionFormRequest>();
  return (
    <>
      <ClientQuickAction
        icon="calendarPlus"
        tone="info"
        label="Тренировка"
        testId="view-add-session-btn"
        onClick={() => form.show({ prefill: { clientId } })}
      />
      <SessionFormDialog
        key={form.key}
        open={form.open}
        request={form.record}
        newTitle="Добавить тренировку"
        onClose={form.close}
        onSelectPersonal={() => own.create()}
      />
      {own.dialogs}
    </>
  );
}
