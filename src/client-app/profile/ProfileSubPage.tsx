import type { ReactNode } from 'react';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Page, PageHeader } from '@/ui/layout/Page';

interface ProfileSubPageProps {
  readonly title: string;
  readonly subtitle?: ReactNode;
  /** The way back has this id with `-back` after it. */
  readonly testId: string;
  readonly onBack: () => void;
  readonly children: ReactNode;
}

/** A page that is opened from the profile tab and leads back to it. */
export function ProfileSubPage({ title, subtitle, testId, onBack, children }: ProfileSubPageProps) {
  return (
    <Page data-testid={testId}>
      <BackButton to="Профиль" data-testid={`${testId}-back`} onClick={onBack} />
      <PageHeader title={title} subtitle={subtitle} />
      {children}
    </Page>
  );
}
