import type { ReactNode } from 'react';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Page, PageHeader } from '@/ui/layout/Page';

interface SubPageProps {
  readonly title: ReactNode;
  readonly subtitle?: ReactNode;
  /** Where the way back leads, for a screen reader. */
  readonly backTo?: string;
  readonly testId: string;
  /** When it is not `testId` with `-back` after it. */
  readonly backTestId?: string;
  readonly narrow?: boolean;
  readonly onBack: () => void;
  readonly children: ReactNode;
}

/** A page that is opened from a tab and leads back to it. */
export function SubPage({
  title,
  subtitle,
  backTo = 'Профиль',
  testId,
  backTestId,
  narrow,
  onBack,
  children,
}: SubPageProps) {
  return (
    <Page narrow={narrow} data-testid={testId}>
      <BackButton to={backTo} data-testid={backTestId ?? `${testId}-back`} onClick={onBack} />
      <PageHeader title={title} subtitle={subtitle} />
      {children}
    </Page>
  );
}
