import { type ReactNode, useLayoutEffect } from 'react';
import { Logo } from '@/ui/brand/Logo';
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import './StepPage.css';

interface StepPageProps {
  readonly icon: IconName;
  readonly title: string;
  readonly lead?: ReactNode;
  /** The quiet ways out, under everything else. */
  readonly links?: ReactNode;
  readonly testId?: string | undefined;
  readonly children?: ReactNode;
}

/** A screen that asks or tells one thing before the application opens. */
export function StepPage({ icon, title, lead, links, testId, children }: StepPageProps) {
  // The screen before it may have been left by a button at its very end.
  useLayoutEffect(() => void window.scrollTo({ top: 0, behavior: 'instant' }), []);

  return (
    <main className="step-page" data-testid={testId}>
      <header className="step-page__head">
        <div className="step-page__brand">
          <Logo size={32} />
          Kestrova
        </div>
        <span className="step-page__icon">
          <Icon name={icon} size={28} />
        </span>
        <h1>{title}</h1>
        {lead && <p className="muted">{lead}</p>}
      </header>
      <div className="step-page__body">
        {children}
        {links && <div className="step-page__links">{links}</div>}
      </div>
    </main>
  );
}

export function SignOutLink({ disabled, onClick }: { readonly disabled?: boolean; readonly onClick: () => void }) {
  return (
    <Button variant="link" disabled={disabled} data-testid="sign-out" onClick={() => onClick()}>
      Выйти
    </Button>
  );
}
