import { lazy, StrictMode, Suspense } from 'react';
import { createRoot } from 'react-dom/client';
import { lazyWithReloadGuard } from '@/core/build/staleBuildGuard';
import { AuthProvider } from './auth/AuthProvider';
import { BootScreen } from './BootScreen';
import { preparePage } from './startUp';

// The sign-in screen must not wait for what only a signed-in user needs.
const SignedIn = lazy(lazyWithReloadGuard(async () => ({ default: (await import('./SignedIn')).SignedIn })));

function render(): void {
  const root = document.getElementById('root');
  if (!root) throw new Error('The start page has no element "root"');
  createRoot(root).render(
    <StrictMode>
      <AuthProvider>
        <Suspense fallback={<BootScreen text="Загрузка…" />}>
          <SignedIn />
        </Suspense>
      </AuthProvider>
    </StrictMode>,
  );
}

void preparePage().then(render);
