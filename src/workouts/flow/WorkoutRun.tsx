/*
 * Moves one session through brief, plan and console and marks it as done at the end. The step is
 * local state, but the first stored set forces the console from whatever step is open. Finishing
 * first tries to save the session; if that is refused, the package dialog opens and calls the same
 * function again with the choice made. A session already held is either closed at once or, for
 * correction, goes straight to the console.
 */
import { useEffect, useEffectEvent, useMemo, useState } from 'react';
import { countUsageEvent } from '@/core/usage/usageRecorder';
import { useUsageEvent } from '@/core/usage/useUsageEvent';
import { sessionOverPackageWarning } from '@/model/money/charges/overPackageWarning';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { setsOfSession } from '@/model/workouts/session/sessionSets';
import { useWorkoutActions } from '@/state/CoachWorkoutScope';
import { useAppActions, useAppSelector, useAppSlices } from '@/state/store/storeHooks';
import { hapticSuccess } from '@/ui/notices/haptics';
import { WorkoutConsole } from '@/workouts/console/WorkoutConsole';
import { WorkoutPlanScreen } from '@/workouts/plan/WorkoutPlanScreen';
import { useOtherDevices } from '@/workouts/screen/useSessionSync';
import { isBriefSeen, markBriefSeen } from './briefSeen';
import { FinishBlockChoice, PACKAGE_SLICES } from './FinishBlockChoice';
import { PreSessionBrief } from './PreSessionBrief';

interface WorkoutRunProps {
  readonly givenId: string;
  readonly editDone: boolean;
  readonly onFinished: (sessionId: string) => void;
  readonly onClose: () => void;
}

/** One session from its brief to its finish. */
export function WorkoutRun({ givenId, editDone, onFinished, onClose }: WorkoutRunProps) {
  const { updateSession, finalizeSessionExercises } = useAppActions();
  const { refreshClientFacts } = useWorkoutActions();
  // The plan screen may switch to another client of the same hour.
  const [sessionId, setSessionId] = useState(givenId);
  const books = useAppSlices(PACKAGE_SLICES);
  const session = byId(books.sessions).get(sessionId);
  const hasSets = useAppSelector((state) => setsOfSession(state.workoutSets, sessionId).length > 0);
  // Decided once, at mount. Switching to another client's session on the plan screen keeps the
  // step, so that client's brief isn't shown.
  const [step, setStep] = useState<'brief' | 'plan' | 'console'>(session && isBriefSeen(session) ? 'plan' : 'brief');
  const [choosingBlock, setChoosingBlock] = useState(false);
  // Also when the client marks the first set on his phone. The console stays even if every set is deleted again.
  if (hasSets && step !== 'console') setStep('console');

  // The console asks for itself.
  const isAhead = step !== 'console';
  useOtherDevices(sessionId, isAhead);
  // What the client has changed at home counts when he plans. Asked once: the console takes over with her first mark,
  // and would take an open list of exercises away.
  useEffect(() => {
    // A failed refresh is ignored: planning goes on with the facts already in the state.
    if (isAhead) refreshClientFacts(sessionId).catch(() => {});
  }, [sessionId, isAhead, refreshClientFacts]);

  const isHeld = session?.status === 'done';
  const notice = useMemo(() => session && sessionOverPackageWarning(session, books), [session, books]);
  // Counts only a planned session; null stands for no event, as for corrections and solo sessions.
  useUsageEvent(session?.status === 'planned' && !editDone ? 'flow:workout.start' : null, sessionId);

  // An effect event calls the latest `onClose` without being a dependency, so a parent that passes
  // a new function doesn't trigger another close.
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (isHeld && !editDone) close();
  }, [isHeld, editDone]);

  if (!session || (isHeld && !editDone)) return null;

  function finish(chosen: Session) {
    // A session that isn't planned, such as a solo one, just closes: no status change, no summary.
    if (session?.status !== 'planned') return onClose();
    const done: Session = { ...chosen, status: 'done' };
    // A refused update leaves the session unfinished and its exercises unfinalized until a package
    // is chosen. The steps below must run only after success.
    if (!updateSession(done)) return setChoosingBlock(true);
    finalizeSessionExercises(sessionId);
    hapticSuccess();
    countUsageEvent('flow:workout.finish');
    onFinished(sessionId);
  }

  if (isHeld) {
    // Closing and finishing a correction do the same, so the exercises are finalized either way
    // and the status stays done.
    const endCorrection = () => {
      finalizeSessionExercises(sessionId);
      onClose();
    };
    return <WorkoutConsole session={session} editing onClose={endCorrection} onFinish={endCorrection} />;
  }

  switch (step) {
    case 'brief': {
      // Starting and skipping both count as seen. Closing doesn't, so the brief comes up again
      // next time.
      const goOn = () => {
        markBriefSeen(session);
        setStep('plan');
      };
      return <PreSessionBrief session={session} onStart={goOn} onSkip={goOn} onClose={onClose} />;
    }
    case 'plan':
      return (
        <WorkoutPlanScreen
          session={session}
          onClose={onClose}
          onStart={() => setStep('console')}
          onSwitchSession={setSessionId}
        />
      );
    case 'console':
      return (
        <>
          <WorkoutConsole
            session={session}
            editing={session.status === 'solo'}
            deductionNotice={notice}
            onClose={onClose}
            onFinish={() => finish(session)}
          />
          {choosingBlock && (
            <FinishBlockChoice session={session} onComplete={finish} onBack={() => setChoosingBlock(false)} />
          )}
        </>
      );
  }
}
