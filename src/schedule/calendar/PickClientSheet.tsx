/*
 * Asks what to do with a free time in the calendar: an event, a session with a client, or the
 * coach's own workout. The sheet saves nothing; it closes and hands the choice to the matching
 * callback. Clients come from the store together with the records needed to show what each has
 * left.
 */
import { useToday } from '@/core/dates/useClock';
import { selectableClients } from '@/model/clients/clientChoice';
import type { BalanceLabel } from '@/model/money/packages/sessionsLeft';
import { usableBalanceLabel } from '@/model/money/sharing/usableSessionsLeft';
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import type { Moment } from '@/model/sessions/sessionOrder';
import { useAppSlices } from '@/state/store/storeHooks';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Modal } from '@/ui/dialogs/Modal';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { GrowingList } from '@/ui/layout/GrowingList';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import './PickClientSheet.css';

/**
 * The slices from which a client's balance is worked out; `usableBalanceLabel` gets them all as
 * `books`. A slice that the calculation newly needs has to be added here.
 */
const BALANCE_SLICES = [
  'clients',
  'activeContracts',
  'sessions',
  'contractEvents',
  'regulation',
  'clientPolicyOverrides',
] as const;

interface PickClientSheetProps {
  readonly open: boolean;
  readonly at: Moment;
  readonly onClose: () => void;
  readonly onEvent: () => void;
  readonly onClient: (clientId: string) => void;
  readonly onPersonal: () => void;
}

/** What a free hour is for. Every choice closes the sheet. */
export function PickClientSheet({ open, at, onClose, onEvent, onClient, onPersonal }: PickClientSheetProps) {
  const books = useAppSlices(BALANCE_SLICES);
  const today = useToday();
  const { onAddClient } = useCoachNavigation();
  // The list holds only the clients who can be chosen. When it is empty, a row for adding a client
  // appears in its place, while the event and the coach's own workout stay available.
  const clients = selectableClients(books.clients);
  // Returns a click handler and runs nothing during render. The close comes before the action, so
  // that a sheet opened by the action is not shut by this one's `onClose`: a tap on a client calls
  // `onClose()` first, then `onClient` with the id.
  const choose = (act: () => void) => () => {
    onClose();
    act();
  };
  return (
    <Modal open={open} title="Кто тренируется?" onClose={onClose}>
      <p className="pick-client__when">{formatSessionWhen(at)}</p>
      <ListRow
        leading={<ProfileRowIcon name="calendarPlus" tone="warning" />}
        data-testid="cal2-add-coach-event"
        onClick={choose(onEvent)}
      >
        <RowText title="Мероприятие — не тренировка" />
      </ListRow>
      {clients.length === 0 && (
        <ListRow
          leading={<ProfileRowIcon name="userPlus" tone="primary" />}
          data-testid="cal2-add-client"
          onClick={choose(onAddClient)}
        >
          <RowText title="Добавить клиента" />
        </ListRow>
      )}
      <GrowingList items={clients} step={12}>
        {(client) => (
          <ListRow
            key={client.id}
            leading={<ClientAvatar client={client} />}
            data-testid="cal2-pick-client-row"
            onClick={choose(() => onClient(client.id))}
          >
            <RowText title={client.name} note={balanceNote(usableBalanceLabel(client, books, today))} />
          </ListRow>
        )}
      </GrowingList>
      <ListRow
        leading={<ProfileRowIcon name="dumbbell" tone="warning" />}
        data-testid="cal2-pick-personal"
        onClick={choose(onPersonal)}
      >
        <RowText title={COACH_WORKOUT_NAME} />
      </ListRow>
    </Modal>
  );
}

/**
 * The value is text, so it is compared with '0' and not with the number. A zero balance gives null
 * and the row shows the name alone; a value of '5' gives the label, a colon and 5.
 */
function balanceNote({ label, value }: BalanceLabel): string | null {
  return value === '0' ? null : `${label}: ${value}`;
}
