import { useToday } from '@/core/dates/useClock';
import { dayOwnWorkouts, daySessions } from '@/model/dashboard/dayAgenda';
import { useAppSelector } from '@/state/store/storeHooks';
import { IconButton } from '@/ui/controls/IconButton';
import { HomeBlocks } from '@/ui/homeLayout/HomeBlocks';
import { Icon } from '@/ui/icons/Icon';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { CoachBlock } from './CoachBlock';
import { COACH_HOME_LAYOUT } from './coachHomeLayout';
import { TasksBlock } from './TasksBlock';
import { TilesBlock } from './TilesBlock';
import { TodayBlock } from './TodayBlock';
import { WelcomeChecklist } from './WelcomeChecklist';
import './CoachDashboard.css';

/** The coach's home. Each block reads its own figures, so a change redraws only the blocks that it concerns. */
export function CoachDashboard() {
  const { onNavigate, onNavigateToClient } = useCoachNavigation();
  const today = useToday();
  const hasClients = useAppSelector((state) => state.clients.length > 0);
  const hasNotes = useAppSelector((state) => state.notes.length > 0);
  const hasPlans = useAppSelector(
    (state) => daySessions(state.sessions, today).length + dayOwnWorkouts(today, state.coachWorkouts).length > 0,
  );

  return (
    <Page className="dashboard" data-testid="dashboard-page">
      <PageHeader
        title="Kestrova"
        actions={
          <IconButton
            aria-label="Настройки"
            data-testid="dashboard-settings-btn"
            data-usage="tap:dashboard.settings"
            onClick={() => onNavigate('settings')}
          >
            <Icon name="settings" />
          </IconButton>
        }
      />
      <HomeBlocks
        scheme={COACH_HOME_LAYOUT}
        className="dashboard__blocks"
        blockTestId="dash-block-"
        buttonTestId="dashboard-layout-btn"
        buttonUsage="tap:dashboard.layout"
        blocks={{
          coach: <CoachBlock today={today} />,
          tiles: hasClients && <TilesBlock today={today} />,
          today: (hasClients || hasPlans) && <TodayBlock today={today} onOpenClient={onNavigateToClient} />,
          firstSteps: <WelcomeChecklist />,
          tasks: (hasClients || hasNotes) && <TasksBlock />,
        }}
      />
    </Page>
  );
}
