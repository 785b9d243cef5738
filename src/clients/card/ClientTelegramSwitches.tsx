/*
 * Lets the coach switch the Telegram messages a client receives: the reminder and, only while that
 * is on, the notice about balance and payment. Each switch sends its change through one helper,
 * which marks the section as busy and reports a failure in a toast.
 */
import type { Client } from '@/model/records/client';
import { useAppActions } from '@/state/store/storeHooks';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { useSaving } from '@/ui/forms/useSaving';
import { useToast } from '@/ui/notices/ToastProvider';
import { CardSection } from './CardSection';

/** The switches show the record, which changes only once the server has agreed; until then they are dimmed. */
export function ClientTelegramSwitches({ client }: { readonly client: Client }) {
  const { loadClientWorkouts, setClientSwitches } = useAppActions();
  const { showToast } = useToast();
  const { saving, save: run } = useSaving();
  // The workouts action is not called here; its presence in the store's actions is a condition for
  // showing the section at all.
  if (!loadClientWorkouts || client.status === 'archived') return null;

  // The failure is caught inside the run, so the saving hook sees a settled promise and the switch
  // simply keeps showing the record. The flags are stored as true or undefined, never false, and
  // the second is inverted: switching the notice on clears telegramBlockNoticeOff, switching it
  // off sets it to true.
  const save = (send: () => Promise<void>, failure: string) =>
    run(() => send().catch(() => showToast(`${failure} — проверьте интернет и попробуйте ещё раз`, 'error')));

  return (
    <CardSection icon="bell" title="Сообщения клиенту в Telegram" testId="client-telegram-reminder">
      <div aria-busy={saving}>
        <SwitchRow
          title="Напоминание"
          note="За сутки, срок отмены"
          on={client.telegramReminder === true}
          onChange={(on) =>
            save(
              () => setClientSwitches(client.id, { telegramReminder: on || undefined }),
              'Не удалось сохранить напоминание',
            )
          }
        />
        {client.telegramReminder && (
          <SwitchRow
            title="Остаток и оплата"
            note="Конец блока и долг"
            on={!client.telegramBlockNoticeOff}
            onChange={(on) =>
              save(
                () => setClientSwitches(client.id, { telegramBlockNoticeOff: on ? undefined : true }),
                'Не удалось сохранить',
              )
            }
          />
        )}
      </div>
    </CardSection>
  );
}
