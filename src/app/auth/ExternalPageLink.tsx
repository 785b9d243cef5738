import type { MouseEvent, ReactNode } from 'react';
import { openExternalLink } from '@/core/telegram/telegramLinks';

/** A real link, so that its address can be copied; but a click must not take a half-filled form away. */
export function ExternalPageLink({ page, children }: { readonly page: string; readonly children: ReactNode }) {
  function open(event: MouseEvent) {
    event.preventDefault();
    openExternalLink(page);
  }
  return (
    <a href={page} onClick={open}>
      {children}
    </a>
  );
}
