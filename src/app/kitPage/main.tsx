/** The developers' page: the whole kit in one place. `npm run dev`, then /kit.html. It is no part of the product. */

import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { startBackHistory } from '@/ui/dialogs/backHistory';
import { guardTappedPlace } from '@/ui/dialogs/tapGuard';
import { ToastProvider } from '@/ui/notices/ToastProvider';
import { KitPage } from './KitPage';

startBackHistory();
guardTappedPlace();
const root = document.getElementById('root');
if (root) {
  createRoot(root).render(
    <StrictMode>
      <ToastProvider>
        <KitPage />
      </ToastProvider>
    </StrictMode>,
  );
}
