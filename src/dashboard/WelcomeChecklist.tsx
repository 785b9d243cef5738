/*
 * Shows a new coach the steps left to set up the app, each leading to the place where it is done.
 * `WelcomeChecklist` checks whether the card was hidden; `PendingSteps` gathers the facts from the
 * store, the server and the Telegram link, and turns them into rows. The card goes away when the
 * coach hides it or when the steps are done.
 */
import { useCallback } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useLoaded } from '@/core/loading/useLoaded';
import { type FirstStepRow, FirstStepsCard } from '@/help/firstSteps/FirstStepsCard';
import { useFirstSteps } from '@/help/firstSteps/useFirstSteps';
import { useInstallStep } from '@/help/firstSteps/useInstallStep';
import { isCurrentClient } from '@/model/clients/clientChoice';
import { allFirstStepsDone, type CoachStepId, coachFirstSteps } from '@/model/onboarding/firstSteps';
import { loadClientUserIds } from '@/persistence/coach/cardCalls';
import { useTelegramLinked } from '@/persistence/services/useTelegramLink';
import { useAppSelector } from '@/state/store/storeHooks';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';

/**
 * Split in two so that a hidden card mounts none of the reads in `PendingSteps`, including the
 * request to the server.
 */
export function WelcomeChecklist() {
  const { hidden, hide } = useFirstSteps('coach');
  return hidden ? null : <PendingSteps onHide={hide} />;
}

function PendingSteps({ onHide }: { readonly onHide: () => void }) {
  const { onAddClient, onNavigateToClient, onNavigateToCalendar, onOpenSettings } = useCoachNavigation();
  const availabilityRules = useAppSelector((state) => state.availabilityRules);
  const clients = useAppSelector((state) => state.clients);
  const activeContracts = useAppSelector((state) => state.activeContracts);
  const sessions = useAppSelector((state) => state.sessions);
  const regulation = useAppSelector((state) => state.regulation);
  const hasService = useAppSelector((state) => state.services.some(({ status }) => status === 'active'));
  const hasClientWithApp = useHasClientWithApp(clients.length > 0);
  const telegramOn = useTelegramLinked(true);
  const installStep = useInstallStep();

  const firstClient = clients.find(isCurrentClient);
  // Without a current client, the steps that need one lead to adding a client instead.
  const openFirstClient = () => (firstClient ? onNavigateToClient(firstClient.id) : onAddClient());
  // Typed by step id, so a new step without a destination fails to compile. The package step
  // depends on the services: with no active one it opens their settings, since a package needs a
  // service first.
  const ways: Readonly<Record<CoachStepId, () => void>> = {
    hours: () => onOpenSettings('availability'),
    client: () => onAddClient(),
    package: hasService ? openFirstClient : () => onOpenSettings('services'),
    workout: () => onNavigateToCalendar(),
    // The general link would give him a second card.
    invite: openFirstClient,
    telegram: () => onOpenSettings('notifications'),
    rules: () => onOpenSettings('regulation'),
    notebook: openFirstClient,
  };
  const steps = coachFirstSteps(
    { availabilityRules, clients, activeContracts, sessions, regulation },
    { hasClientWithApp, telegramOn },
  ).map(
    (step): FirstStepRow => ({
      ...step,
      onClick: ways[step.id],
      testId: step.id === 'client' ? 'dashboard-add-client-btn' : undefined,
    }),
  );
  // Checked before the install step is added, so that step alone doesn't keep the card on screen.
  if (allFirstStepsDone(steps)) return null;
  // The install step goes between the required and the optional ones: required A, optional B,
  // required C become A, C, install, B.
  return (
    <FirstStepsCard
      title="Приложение готово к работе за несколько шагов"
      steps={[...steps.filter((step) => !step.optional), ...installStep, ...steps.filter((step) => step.optional)]}
      prominent={clients.length === 0}
      testId="dashboard-welcome"
      onHide={onHide}
    />
  );
}

/** Null until the server has answered, and when it can't. Without a client there is nothing to ask. */
function useHasClientWithApp(hasClients: boolean): boolean | null {
  const auth = useAuthSessionRef();
  // Memoised so that `useLoaded` gets the same function on each render. The user id is read when
  // the request runs.
  const read = useCallback(async () => (await loadClientUserIds(auth, auth.current.userId)).size > 0, [auth]);
  const { value = null } = useLoaded(hasClients ? read : null);
  // False without clients, whatever was loaded earlier. With clients, an empty set of user ids
  // gives false and one id gives true.
  return hasClients && value;
}
