/*
 * Sets the frame of the sign-in screens: the showcase on one side, the current step in the main
 * panel. AuthHeading is the common top of the steps put into that panel.
 */
import type { ReactNode } from 'react';
import { Logo } from '@/ui/brand/Logo';
import { classNames } from '@/ui/classNames';
import { AuthShowcase } from './AuthShowcase';
import './AuthLayout.css';

interface AuthLayoutProps {
  /** On a phone the picture gives its room to a long form. */
  readonly compact: boolean;
  readonly children: ReactNode;
}

export function AuthLayout({ compact, children }: AuthLayoutProps) {
  // When compact is false, classNames gets false in place of the modifier class.
  return (
    <div className={classNames('auth', compact && 'auth--compact')}>
      <AuthShowcase />
      <main className="auth__panel">{children}</main>
    </div>
  );
}

/**
 * Without a subtitle no paragraph is rendered.
 */
export function AuthHeading({ title, subtitle }: { readonly title: string; readonly subtitle?: string }) {
  return (
    <header className="auth-heading">
      <Logo size={52} />
      <div>
        <h1>{title}</h1>
        {subtitle && <p className="muted">{subtitle}</p>}
      </div>
    </header>
  );
}
