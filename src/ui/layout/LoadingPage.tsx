import { Page } from './Page';
import { SkeletonBlock } from './SkeletonBlock';

/**
 * The outline of a home screen, for every wait before it: one wait follows another without a change of the picture.
 * Its marker keeps the splash up and the start page's stuck-load guard counting; a new `progress` starts that count anew.
 */
export function LoadingPage({
  text = 'Загрузка…',
  progress,
}: {
  readonly text?: string;
  readonly progress?: number | undefined;
}) {
  return (
    <Page narrow data-boot="loading" data-progress={progress} role="status">
      <div className="page-header">
        <SkeletonBlock width={132} height={24} />
      </div>
      <div className="row">
        <SkeletonBlock width={56} height={56} radius="50%" />
        <div className="grow stack stack--tight">
          <SkeletonBlock width="55%" height={18} />
          <span className="small muted">{text}</span>
        </div>
      </div>
      <SkeletonBlock height={120} radius="var(--radius-lg)" />
      <SkeletonBlock height={200} radius="var(--radius-lg)" />
    </Page>
  );
}
