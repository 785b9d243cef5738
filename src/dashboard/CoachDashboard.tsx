/*
 * Draws the coach's home page and, beside it, the dialogs that open over it. `useDayDialogs`
 * supplies both the dialogs and the `actions` that open them; the page hands those actions down to
 * its blocks, so a tap deep in a row ends up in a dialog rendered at the top. The page itself
 * decides which blocks have something to show, while `HomeBlocks` places them by the layout
 * scheme. The bell in the header and the attention block share one piece of state,
 * `attentionView`, which is why it lives in the page and not in either of them.
 */
import { memo, useState } from 'react';
import { useToday } from '@/core/dates/useClock';
import { lazyPart, useLazyPart } from '@/core/loading/lazyPart';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { WhatsNewButton } from '@/help/whatsNew/WhatsNewButton';
import { dayCoachWorkouts, daySessions, nextSessionOfDay } from '@/model/dashboard/dayAgenda';
import { loadAttentionPrefs } from '@/persistence/local/attentionPrefsStore';
import { PausedScreen } from '@/state/store/PausedScreen';
import { useAppSelector } from '@/state/store/storeHooks';
import { IconButton } from '@/ui/controls/IconButton';
import { HomeBlocks } from '@/ui/homeLayout/HomeBlocks';
import { Icon } from '@/ui/icons/Icon';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import type { AttentionView } from './attention/AttentionBlock';
import { CoachBlock } from './CoachBlock';
import { CoachBrief } from './CoachBrief';
import { COACH_HOME_LAYOUT } from './coachHomeLayout';
import type { DayActions } from './dayActions';
import { NextSessionCard } from './NextSessionCard';
import { ResumeBlock } from './ResumeBlock';
import { TasksBlock } from './TasksBlock';
import { TilesBlock } from './TilesBlock';
import { TodayBlock } from './TodayBlock';
import { useDayDialogs } from './useDayDialogs';
import './CoachDashboard.css';

/**
 * Loaded by its own import, apart from the page. The header renders without the bell until this
 * has arrived.
 */
const bellPart = lazyPart(() => import('./attention/Bell'));
/** Once its steps are done, the coach needs it no more. */
const WelcomeChecklist = lazyBlock(async () => (await import('./WelcomeChecklist')).WelcomeChecklist);
const AttentionBlock = lazyBlock(async () => (await import('./attention/AttentionBlock')).AttentionBlock);

/** The coach's home, and what opens over it. */
export function CoachDashboard({ autoStartSessionId }: { readonly autoStartSessionId?: string | undefined }) {
  // `HomePage` is memoised and takes nothing but `actions`, so it skips the redraw when a dialog
  // opens only as long as this object stays the same between renders.
  const { actions, dialogs, workoutOpen } = useDayDialogs(autoStartSessionId);
  // The dialogs stand outside `PausedScreen`: an open workout pauses the page beneath it, and must
  // not pause itself.
  return (
    <>
      <PausedScreen paused={workoutOpen}>
        <HomePage actions={actions} />
      </PausedScreen>
      {dialogs}
    </>
  );
}

/** Each block reads its own figures, so a change redraws only the blocks that it concerns. */
const HomePage = memo(function HomePage({ actions }: { readonly actions: DayActions }) {
  const { onNavigate } = useCoachNavigation();
  const today = useToday();
  // Read once, when the page mounts. The bell, the next session, the attention block and the brief
  // thus work from the same preferences object, and a later change in storage shows after the next
  // mount.
  const [prefs] = useState(() => loadAttentionPrefs(createBrowserStorage()));
  const [attentionView, setAttentionView] = useState<AttentionView>({ kind: 'collapsed' });
  // Undefined until the part has loaded, hence the check before it is rendered.
  const Bell = useLazyPart(bellPart).value?.Bell;
  // A boolean and not the list: going from one client to two gives the same result.
  const hasClients = useAppSelector((state) => state.clients.length > 0);
  const hasNotes = useAppSelector((state) => state.notes.length > 0);
  const next = useAppSelector((state) => nextSessionOfDay(state.sessions, today));
  // The coach's own workouts count too. With no sessions and one own workout the sum is 1, so the
  // today block appears even for a coach who has no clients yet.
  const hasPlans = useAppSelector(
    (state) => daySessions(state.sessions, today).length + dayCoachWorkouts(today, state.coachWorkouts).length > 0,
  );

  // A block whose condition fails is passed as `false` or an empty value in place of an element.
  // The others, such as `firstSteps` and `resume`, are always passed and return null by themselves
  // when they have nothing to show. `summoned` names the attention block while the bell's view is
  // on, and is cleared as soon as the coach folds or unfolds the queue.
  return (
    <Page className="dashboard" data-testid="dashboard-page">
      <PageHeader
        title="Kestrova"
        actions={
          <>
            <WhatsNewButton />
            {Bell && <Bell prefs={prefs} onRing={() => setAttentionView({ kind: 'bell' })} />}
            <IconButton
              aria-label="Настройки"
              data-testid="dashboard-settings-btn"
              data-usage="tap:dashboard.settings"
              onClick={() => onNavigate('settings')}
            >
              <Icon name="settings" />
            </IconButton>
          </>
        }
      />
      <HomeBlocks
        scheme={COACH_HOME_LAYOUT}
        className="dashboard__blocks"
        blockTestId="dash-block-"
        buttonTestId="dashboard-layout-btn"
        buttonUsage="tap:dashboard.layout"
        summoned={attentionView.kind === 'bell' ? 'attention' : undefined}
        blocks={{
          coach: <CoachBlock today={today} />,
          tiles: hasClients && <TilesBlock today={today} />,
          resume: <ResumeBlock today={today} onOpenWorkout={actions.openWorkout} />,
          next: next && <NextSessionCard session={next} prefs={prefs} actions={actions} />,
          today: (hasClients || hasPlans) && <TodayBlock today={today} actions={actions} />,
          firstSteps: <WelcomeChecklist />,
          attention: (
            <AttentionBlock
              prefs={prefs}
              view={attentionView}
              onViewChange={setAttentionView}
              onOpenChat={actions.openChat}
              onOpenWorkout={actions.openWorkout}
            />
          ),
          brief: <CoachBrief today={today} prefs={prefs} onStartWorkout={actions.openWorkout} />,
          tasks: (hasClients || hasNotes) && <TasksBlock />,
        }}
      />
    </Page>
  );
});
