import { type ReactNode, useState } from 'react';
import { useAuthActions, useAuthSessionRef } from '@/core/auth/authContext';
import { readBootAnswers } from '@/core/auth/bootAnswers';
import { lazyPart } from '@/core/loading/lazyPart';
import { httpStatusOf, isNetworkFailure } from '@/core/rest/failureKinds';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { createCloudDataStore } from '@/persistence/cloudDataStore';
import { createLocalDataStore } from '@/persistence/local/localDataStore';
import { backupPart } from '@/settings/data/backupPart';
import type { DataStore } from '@/state/dataStore';
import { FailurePage } from '@/ui/layout/FailurePage';
import { LoadingPage } from '@/ui/layout/LoadingPage';
import { OnDemand } from '@/ui/layout/OnDemand';
import { moveToCloud, needsMigrationChoice, startFresh } from './migration';
import { useGateCheck } from './useGateCheck';

const choicePart = lazyPart(() => import('./MigrationChoiceScreen'));

type Phase =
  | { readonly name: 'checking' | 'choice' | 'working' }
  | { readonly name: 'error'; readonly message: string }
  | { readonly name: 'ready'; readonly dataStore: DataStore };

/** Decides whether the coach works on the cloud or on this device, and hands that data store on. */
export function MigrationGate({ children }: { readonly children: (dataStore: DataStore) => ReactNode }) {
  const sessionRef = useAuthSessionRef();
  const { signOut } = useAuthActions();
  const { userId } = sessionRef.current;
  const [cloud] = useState(() => createCloudDataStore(sessionRef, userId));
  // It reads the old document until he has worked locally, and from then on the document with that work in it.
  const [local] = useState(() => createLocalDataStore(createBrowserStorage(), userId));
  const inCloud: Phase = { name: 'ready', dataStore: cloud };
  const isRemembered = () => readBootAnswers(userId).migrationDone === true;
  const [phase, setPhase] = useState<Phase>(() => (isRemembered() ? inCloud : { name: 'checking' }));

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
    setPhase({ name: 'working' });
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
              onMigrate={() =>
                carryOut(moveToCloud(sessionRef, userId, local, cloud), 'Не удалось перенести данные в облако')
              }
              onStartFresh={() => carryOut(startFresh(sessionRef, userId, cloud), 'Не удалось сохранить выбор')}
              onContinueLocally={() => setPhase({ name: 'ready', dataStore: local })}
              saveBackup={async () => (await backupPart.load()).exportBackup(await local.load(), userId)}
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
  return { name: 'error', message: (error instanceof Error && error.message) || failureText };
}
