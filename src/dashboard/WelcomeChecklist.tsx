import { useCallback } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useLoaded } from '@/core/loading/useLoaded';
import { type FirstStepRow, FirstStepsCard } from '@/help/firstSteps/FirstStepsCard';
import { useFirstSteps } from '@/help/firstSteps/useFirstSteps';
import { useInstallStep } from '@/help/firstSteps/useInstallStep';
import { allFirstStepsDone, type CoachStepId, coachFirstSteps, type FirstStep } from '@/model/onboarding/firstSteps';
import { loadClientUserIds } from '@/persistence/coach/cardCalls';
import { useAppSelector } from '@/state/store/storeHooks';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';

export function WelcomeChecklist() {
  const { hidden, hide } = useFirstSteps('coach');
  return hidden ? null : <PendingSteps onHide={hide} />;
}

function PendingSteps({ onHide }: { readonly onHide: () => void }) {
  const { onAddClient, onNavigate, onOpenSettings } = useCoachNavigation();
  const availabilityRules = useAppSelector((state) => state.availabilityRules);
  const clients = useAppSelector((state) => state.clients);
  const activeContracts = useAppSelector((state) => state.activeContracts);
  const sessions = useAppSelector((state) => state.sessions);
  const regulation = useAppSelector((state) => state.regulation);
  const hasService = useAppSelector((state) => state.services.some(({ status }) => status === 'active'));
  const hasClientWithApp = useHasClientWithApp(clients.length > 0);
  const installStep = useInstallStep();

  /** A step that can't be taken anywhere in the application is not listed. */
  function rowOf(step: FirstStep<CoachStepId>): FirstStepRow | [] {
    switch (step.id) {
      case 'client':
        return { ...step, onClick: onAddClient, testId: 'dashboard-add-client-btn' };
      case 'package':
        // Of a package, only the services that it is sold from can be set up.
        return {
          id: 'services',
          title: 'Услуги и цены',
          hint: 'Какие тренировки вы проводите и сколько стоят пакеты занятий',
          done: step.done || hasService,
          onClick: () => onOpenSettings('services'),
        };
      case 'invite':
        return { ...step, onClick: () => onNavigate('clients') };
      case 'hours':
      case 'workout':
      case 'telegram':
      case 'rules':
      case 'notebook':
        return [];
    }
  }

  const steps = coachFirstSteps(
    { availabilityRules, clients, activeContracts, sessions, regulation },
    { hasClientWithApp, telegramOn: null },
  ).flatMap(rowOf);
  if (allFirstStepsDone(steps)) return null;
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
  const read = useCallback(async () => (await loadClientUserIds(auth, auth.current.userId)).size > 0, [auth]);
  const { value = null } = useLoaded(hasClients ? read : null);
  return hasClients && value;
}
