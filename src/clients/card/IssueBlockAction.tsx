/*
 * Draws a quick-action button in the client card and the sheet it opens. The sheet's code comes
 * through a dynamic import, apart from the card's own, and one open flag joins the two: the button
 * sets it, onClose clears it.
 */
import { useState } from 'react';
import { lazySheet } from '@/ui/dialogs/lazySheet';
import { ClientQuickAction } from './ClientQuickAction';

export const IssueBlockSheet = lazySheet(async () => (await import('@/money/issue/IssueBlockSheet')).IssueBlockSheet);

/** The card's quick action «Новый блок», with its sheet. */
export function IssueBlockAction({ clientId }: { readonly clientId: string }) {
  const [open, setOpen] = useState(false);
  return (
    <>
      <ClientQuickAction
        icon="package"
        tone="success"
        label="Новый блок"
        testId="view-issue-contract-btn"
        onClick={() => setOpen(true)}
      />
      <IssueBlockSheet open={open} clientId={clientId} onClose={() => setOpen(false)} />
    </>
  );
}
