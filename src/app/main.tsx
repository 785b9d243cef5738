import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { SessionKeeper } from '@/core/auth/sessionKeeper';
import { lazyPart } from '@/core/loading/lazyPart';
import { OnDemand } from '@/ui/layout/OnDemand';
import { AuthProvider } from './auth/AuthProvider';
import { ErrorBoundary } from './crash/ErrorBoundary';
import { PdConsentGate } from './gates/PdConsentGate';
import { RoleGate } from './gates/RoleGate';
import { preparePage } from './startUp';

// Neither the sign-in screen nor a client waits for the coach's code. For a returning coach the page preloads it.
const COACH_APP = lazyPart(() => import('./CoachApp'));

function render(): void {
  const root = document.getElementById('root');
  if (!root) throw new Error('The start page has no element "root"');
  createRoot(root).render(
    <StrictMode>
      <ErrorBoundary onSignOut={signOut}>
        <AuthProvider>
          <PdConsentGate>
            <RoleGate>
              <OnDemand part={COACH_APP}>{({ CoachApp }) => <CoachApp />}</OnDemand>
            </RoleGate>
          </PdConsentGate>
        </AuthProvider>
      </ErrorBoundary>
    </StrictMode>,
  );
}

/** Whoever keeps the session has fallen together with the screens. */
function signOut(): void {
  new SessionKeeper().signOut();
}

void preparePage().then(render);
