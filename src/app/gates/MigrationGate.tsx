/*
 * Picks the data store and passes it to the children as an argument. A remembered answer selects
 * the cloud at once; otherwise a check decides between the cloud and the choice screen. What he
 * chooses there either runs as a promise and ends in the cloud, or makes the local store the ready
 * one. The phase drives it all, and the children are rendered only in the ready phase.
 */
import { type ReactNode, useState } from 'react';
import { useAuthActions, useAuthSessionRef } from '@/core/auth/authContext';
import { readBootAnswers } from '@/core/auth/bootAnswers';
import { lazyPart } from '@/core/loading/lazyPart';
import { httpStatusOf, isNetworkFailure } from '@/core/rest/failureKinds';
import { createCloudDataStore } from '@/persistence/cloudDataStore';
import type { DataStore } from '@/state/dataStore';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { OnDemand } from '@/ui/layout/OnDemand';
import { needsMigrationChoice } from './migration';
import { useGateCheck } from './useGateCheck';

const choicePart = lazyPart(() => import('./MigrationChoiceScreen'));

/**
 * Only the ready phase carries a store, so the children can't be rendered without one.
 */
type Phase =
  | { readonly name: 'checking' | 'choice' | 'working' }
  | { readonly name: 'error'; readonly message: string }
  | { readonly name: 'ready'; readonly dataStore: DataStore };

/** Decides whether the coach works on the cloud or on this device, and hands that data store on. */
export function MigrationGate({ children }: { readonly children: (dataStore: DataStore) => ReactNode }) {
  const sessionRef = useAuthSessionRef();
  const { signOut } = useAuthActions();
  const { userId } = sessionRef.current;
  // Created once, so the choice screen fills the same store object that the children later work
  // on.
  const [cloud] = useState(() => createCloudDataStore(sessionRef, userId));
  const inCloud: Phase = { name: 'ready', dataStore: cloud };
  const isRemembered = () => readBootAnswers(userId).migrationDone === true;
  const [phase, setPhase] = useState<Phase>(() => (isRemembered() ? inCloud : { name: 'checking' }));

  // Looks at the phase at the moment the answer lands. A late answer can't swap the store under a
  // coach who is already working on one.
  const unlessReady = (next: Phase) => setPhase((now) => (now.name === 'ready' ? now : next));
  const checkAgain = useGateCheck({
    isRemembered,
    ask: () => needsMigrationChoice(sessionRef, userId),
    onAnswer: (mustChoose) => unlessReady(mustChoose ? { name: 'choice' } : inCloud),
    onFailure: (error) => unlessReady(failed(error, 'Не удалось проверить статус переноса данных')),
  });

  function retry() {
    setPhase({ name: 'checking' });
    checkAgain();
  }

  function carryOut(choice: Promise<void>, failureText: string) {
    // The working phase shares its branch with the choice below, so the screen stays mounted and
    // merely disables its buttons.
    setPhase({ name: 'working' });
    // A 401 means the session is no longer accepted, so he is signed out; other failures show the
    // error page. Its retry runs the check again, not the choice that failed.
    choice.then(
      () => setPhase(inCloud),
      (error: unknown) => (httpStatusOf(error) === 401 ? signOut() : setPhase(failed(error, failureText))),
    );
  }

  switch (phase.name) {
    case 'checking':
      return <LoadingPage />;
    case 'error':
      return (
        <FailurePage testId="migration-error" onRetry={retry}>
          {phase.message}
        </FailurePage>
      );
    case 'choice':
    case 'working':
      return (
        <OnDemand part={choicePart}>
          {({ MigrationChoiceScreen }) => (
            <MigrationChoiceScreen
              pending={phase.name === 'working'}
              cloud={cloud}
              carryOut={carryOut}
              onContinueLocally={(local) => setPhase({ name: 'ready', dataStore: local })}
            />
          )}
        </OnDemand>
      );
    case 'ready':
      return children(phase.dataStore);
  }
}

/** The browser words a failure of the network in English, and says nothing that would help. */
function failed(error: unknown, failureText: string): Phase {
  if (isNetworkFailure(error)) return { name: 'error', message: `${failureText}. Проверьте связь и попробуйте снова.` };
  // An error's own message goes first. A thrown value that is no Error, or one with an empty
  // message, falls back to the given text.
  return { name: 'error', message: (error instanceof Error && error.message) || failureText };
}
