import { AppProvider } from '@/state/store/AppProvider';
import { AppBootScreen } from './AppBootScreen';
import { CrashReportBoundary } from './crash/CrashReportBoundary';
import { CoachProfileGate } from './gates/CoachProfileGate';
import { MigrationGate } from './gates/MigrationGate';
import { StrayInviteNotice } from './gates/StrayInviteNotice';
import { CoachShell } from './shell/CoachShell';

/** The coach's branch. The crash boundary stands below the store, so that saving goes on when a screen fails. */
export function CoachApp() {
  return (
    <CoachProfileGate>
      <MigrationGate>
        {(dataStore) => (
          <AppProvider dataStore={dataStore} bootScreen={AppBootScreen}>
            <CrashReportBoundary>
              <CoachShell />
              <StrayInviteNotice />
            </CrashReportBoundary>
          </AppProvider>
        )}
      </MigrationGate>
    </CoachProfileGate>
  );
}
