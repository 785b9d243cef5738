import type { ComponentProps, ReactNode } from 'react';
import { classNames } from '@/ui/classNames';
import { phrase } from '@/ui/controls/Phrase';
import './Page.css';

interface PageProps extends ComponentProps<'div'> {
  /** A form or a list of settings, which gains nothing from a wide screen. */
  readonly narrow?: boolean | undefined;
}

/** A screen's column: gutters, safe areas, room for the tab bar and even gaps between its blocks. */
export function Page({ narrow, className, ...rest }: PageProps) {
  return <div className={classNames('page', narrow && 'page--narrow', className)} {...rest} />;
}

interface PageHeaderProps {
  readonly title: ReactNode;
  readonly subtitle?: ReactNode;
  /** Icon buttons, or one small button. */
  readonly actions?: ReactNode;
}

export function PageHeader({ title, subtitle, actions }: PageHeaderProps) {
  return (
    <header className="page-header">
      <h1 className="page-header__title">{title}</h1>
      {subtitle && <p className="page-header__subtitle small muted">{phrase(subtitle)}</p>}
      {actions && <div className="page-header__actions">{actions}</div>}
    </header>
  );
}

interface SectionTitleProps {
  readonly children: ReactNode;
  readonly action?: ReactNode;
  /** A line of explanation under the heading. */
  readonly note?: string | undefined;
  /** Names the whole page, under a title that several pages share. */
  readonly lead?: boolean | undefined;
}

/** The quiet heading above a card or a group of rows. */
export function SectionTitle({ children, action, note, lead }: SectionTitleProps) {
  return (
    <>
      <div className={classNames('section-head', lead && 'section-head--lead')}>
        <h2 className="section-title">{children}</h2>
        {action}
      </div>
      {note && <p className="section-note">{phrase(note)}</p>}
    </>
  );
}
