/*
 * Leads a new client through a list of steps and, once that list is hidden or finished, asks only
 * for his own card while it is not filled in. The steps are worked out on each render from the
 * client's data together with the hidden and seen state of useFirstSteps, and each step gets its
 * click action by its id. The card step and the later prompt open the same sheet, which is
 * rendered outside both branches so that it stays open when one gives way to the other.
 */
import { useState } from 'react';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { FirstStepsCard } from '@/help/firstSteps/FirstStepsCard';
import { useFirstSteps } from '@/help/firstSteps/useFirstSteps';
import { useInstallStep } from '@/help/firstSteps/useInstallStep';
import { allFirstStepsDone, type ClientStepId, clientFirstSteps } from '@/model/onboarding/firstSteps';
import { useTelegramLinked } from '@/persistence/services/useTelegramLink';
import { Button } from '@/ui/controls/Button';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { NoticeCard } from './NoticeCard';

const MyCardSheet = lazySheet(async () => (await import('@/client-app/profile/MyCardSheet')).MyCardSheet);

/** A newcomer's checklist. When it is gone, only the card that he has not filled in is still asked for. */
export function ClientFirstSteps({ data, updateData, navigation }: ClientScreenProps) {
  const { hidden, seen, hide, markSeen } = useFirstSteps('client');
  const telegramOn = useTelegramLinked(!hidden);
  const installStep = useInstallStep();
  const [cardOpen, setCardOpen] = useState(false);
  // Gender alone stands for a filled-in card: a client with a phone but no gender is still asked.
  const hasCard = data.client.gender !== undefined;
  // A request is enough: no sessions and one booking request give true, which also makes the list
  // less prominent.
  const hasBookingOrWorkout = data.sessions.length > 0 || data.bookingRequests.length > 0;
  const steps = clientFirstSteps({ hasCard, telegramOn, hasBookingOrWorkout, seen });
  const showsSteps = !hidden && !allFirstStepsDone(steps);

  // Typed as a Record over the step ids, so a new id without an action fails to compile.
  const actions: Record<ClientStepId, () => void> = {
    card: () => setCardOpen(true),
    telegram: () => navigation.go('settings'),
    schedule: () => navigation.go('schedule'),
    balance() {
      // The visit is noted in the seen state, because none of the three flags passed to
      // clientFirstSteps tells of it.
      markSeen('balance');
      navigation.go('balance');
    },
  };

  return (
    <>
      {showsSteps && (
        <FirstStepsCard
          title="Как пользоваться приложением"
          steps={[...steps.map((step) => ({ ...step, onClick: actions[step.id] })), ...installStep]}
          prominent={!hasBookingOrWorkout}
          testId="client-first-steps"
          onHide={hide}
        />
      )}
      {!showsSteps && !hasCard && (
        <NoticeCard icon="profile" tone="primary" title="Заполните свою карточку" testId="client-my-card-prompt">
          <p className="muted">
            Фото, телефон, пол и дата рождения — тренеру проще, а нормы в «Составе тела» считаются точнее.
          </p>
          <Button variant="secondary" data-testid="client-my-card-open" onClick={actions.card}>
            Заполнить
          </Button>
        </NoticeCard>
      )}
      <MyCardSheet open={cardOpen} withPhoto data={data} updateData={updateData} onClose={() => setCardOpen(false)} />
    </>
  );
}
