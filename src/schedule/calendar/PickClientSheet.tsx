import { formatDecimalComma } from '@/core/text/numbers';
import { selectableClients } from '@/model/clients/clientChoice';
import { COACH_WORKOUT_NAME } from '@/model/schedule/calendar/calendarItems';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import type { Moment } from '@/model/sessions/sessionOrder';
import { useAppSelector } from '@/state/store/storeHooks';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Modal } from '@/ui/dialogs/Modal';
import { ClientAvatar } from '@/ui/layout/ClientAvatar';
import { GrowingList } from '@/ui/layout/GrowingList';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import './PickClientSheet.css';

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
  const clients = useAppSelector((state) => selectableClients(state.clients));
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
      <GrowingList items={clients} step={12}>
        {(client) => (
          <ListRow
            key={client.id}
            leading={<ClientAvatar client={client} />}
            data-testid="cal2-pick-client-row"
            onClick={choose(() => onClient(client.id))}
          >
            <RowText
              title={client.name}
              note={client.sessionsLeft > 0 && `Осталось занятий: ${formatDecimalComma(client.sessionsLeft)}`}
            />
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
