/*
 * Shows the client's achievements as medals in groups, with those nearest to completion listed
 * first. A press on a medal or on a nearest row puts that achievement's id into one shared sheet,
 * which then explains it. The sheet keeps the id and not the object, so the details follow the
 * current `achievements` list.
 */
import { AchievementMedal } from '@/body/progress/AchievementMedal';
import { SubPage } from '@/client-app/shell/SubPage';
import { useToday } from '@/core/dates/useClock';
import { ACHIEVEMENT_GROUPS, type Achievement, type AchievementId } from '@/model/achievements/achievementRules';
import { type AchievementStep, closestAchievements } from '@/model/achievements/achievementSteps';
import { achievementCard } from '@/model/achievements/achievementTexts';
import { earnedCountText } from '@/model/client-app/progressTexts';
import type { ProgressLog } from '@/model/progress/performances';
import type { LocalDate } from '@/model/records/values';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { phrase } from '@/ui/controls/Phrase';
import { ProgressBar } from '@/ui/controls/ProgressBar';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { SectionCard } from '@/ui/layout/SectionCard';
import { Callout } from '@/ui/notices/Callout';
import { AchievementDetails } from './AchievementDetails';
import './AchievementsScreen.css';

interface AchievementsScreenProps {
  readonly achievements: readonly Achievement[];
  readonly log: ProgressLog;
  readonly today: LocalDate;
  readonly onBack: () => void;
}

export function AchievementsScreen({ achievements, log, today, onBack }: AchievementsScreenProps) {
  const sheet = useRecordSheet<AchievementId>();
  // Looked up anew on each render. Undefined while no record is chosen or when the id is not in
  // the list; the sheet then has no content and its title falls back to "Как получить".
  const selected = achievements.find(({ id }) => id === sheet.record);
  // An achievement listed here also keeps its cell in its group below, and both open the same
  // details.
  const closest = closestAchievements(achievements, log, today);
  // Groups come out in the order of ACHIEVEMENT_GROUPS, and a group heading is drawn even if no
  // achievement belongs to it. An achievement whose `group` matches none of these ids would get no
  // cell at all. The levels named in the closing callout are plain text, not derived from the
  // rules, so a change of levels has to be made there too.
  return (
    <SubPage
      title="Достижения"
      subtitle={<span data-testid="progress-achievements-count">{earnedCountText(achievements)}</span>}
      backTo="Прогресс"
      testId="progress-achievements-screen"
      backTestId="progress-achievements-back"
      onBack={onBack}
    >
      {closest.length > 0 && (
        <SectionCard title="Ближе всего" testId="progress-achievements-closest">
          {closest.map((step) => (
            <AchievementNextStep key={step.id} step={step} onOpen={() => sheet.show(step.id)} />
          ))}
        </SectionCard>
      )}
      {ACHIEVEMENT_GROUPS.map(({ id, title }) => (
        <SectionCard key={id} title={title}>
          <div className="achievement-cells">
            {achievements
              .filter(({ group }) => group === id)
              .map((one) => (
                <AchievementCell key={one.id} achievement={one} onOpen={() => sheet.show(one.id)} />
              ))}
          </div>
        </SectionCard>
      ))}
      <Callout>
        Без баллов, рейтингов и сравнения с другими — только ваш путь. Медали с числом растут уровнями: 10 → 25 → 50 →
        100 тренировок. Нажатие на медаль объясняет, как её получить.
      </Callout>
      <BottomSheet open={sheet.open} title={selected?.earnedOn ? 'Получено' : 'Как получить'} onClose={sheet.close}>
        {selected && <AchievementDetails achievement={selected} log={log} today={today} />}
      </BottomSheet>
    </SubPage>
  );
}

/**
 * The state is shown twice, by the medal and by the muted title of an unearned one. The cell is a
 * real button, so it can be reached and pressed from the keyboard.
 */
function AchievementCell({ achievement, onOpen }: { readonly achievement: Achievement; readonly onOpen: () => void }) {
  const today = useToday();
  const { id, title, caption, earned, badge, icon, progress } = achievementCard(achievement, today);
  return (
    <button type="button" className="achievement-cell" data-testid={`achievement-${id}`} onClick={onOpen}>
      <AchievementMedal size={64} earned={earned} badge={badge} icon={icon} progress={progress} />
      <span className={earned ? undefined : 'muted'}>{title}</span>
      <span className="achievement-cell__caption">{phrase(caption)}</span>
    </button>
  );
}

/**
 * Takes its texts and medal from the step rather than from the achievement card, so it describes
 * the level still ahead. That is why the medal is always drawn as unearned, even if a lower level
 * is already held.
 */
function AchievementNextStep({ step, onOpen }: { readonly step: AchievementStep; readonly onOpen: () => void }) {
  // `progress` is a fraction, while the bar takes a percentage: 0.456 becomes 45.6 and is rounded
  // to 46. The medal gets the fraction unchanged.
  const { title, sub, badge, icon, progress } = step;
  return (
    <ListRow
      leading={<AchievementMedal size={52} earned={false} badge={badge} icon={icon} progress={progress} />}
      data-testid="achievement-next"
      onClick={onOpen}
    >
      <RowText title={title} note={sub} />
      <span className="achievement-next__bar">
        <ProgressBar percent={Math.round(progress * 100)} />
      </span>
    </ListRow>
  );
}
