/*
 * Assembles a whole home screen from the kit's parts with fixed sample data, so that their spacing
 * and nesting can be judged together. The only state is the chosen period, which changes the
 * figures in two of the three tiles; the debts tile, the highlighted session and the list stay as
 * they are. Every wired action other than the period chips goes through one handler, which shows a
 * toast instead of navigating.
 */
import { useState } from 'react';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { IconButton } from '@/ui/controls/IconButton';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { Icon } from '@/ui/icons/Icon';
import { AvatarRing, ClientAvatar } from '@/ui/layout/ClientAvatar';
import { PageHeader } from '@/ui/layout/Page';
import { SectionCard } from '@/ui/layout/SectionCard';
import { StatTile } from '@/ui/layout/StatTile';
import { useToast } from '@/ui/notices/ToastProvider';
import './KitPage.css';

/**
 * The time is also the React key of its row, so two sessions must not share one. The const
 * assertion keeps each variant a literal name, which lets it be passed to Badge. The count in the
 * section's header is written separately as 3 and has to change along with the rows. The last row
 * is the same session as the one in the highlighted card, 11:00 and 25 minutes away, so the two
 * should be edited together.
 */
const SESSIONS = [
  { time: '09:00', initials: 'ИС', name: 'Игорь Савин', note: 'День A', badge: 'Проведена', variant: 'success' },
  { time: '10:00', initials: 'ОЖ', name: 'Ольга Жукова', note: 'Онлайн', badge: 'Не пришла', variant: 'danger' },
  { time: '11:00', initials: 'МЛ', name: 'Мария Лебедева', note: 'Ноги и спина', badge: '25 мин', variant: 'accent' },
] as const;

/** How the parts add up to a screen. */
export function HomeSample() {
  const { showToast } = useToast();
  // False is today and true is March. Today gives 2 sessions and 5 600 earned, March gives 118 and
  // 1 250 000. Each chip sets its value outright instead of toggling, so pressing the active one
  // changes nothing.
  const [month, setMonth] = useState(false);
  // Shared by the first tile, the large button, the calendar link and each session row, so that a
  // press has a visible effect although there is no screen behind it.
  const tell = () => showToast('Это только образец', 'info');
  return (
    <>
      <PageHeader
        title="Kestrova"
        actions={
          <>
            <IconButton aria-label="Уведомления: 3">
              <Icon name="bell" />
              <Badge>3</Badge>
            </IconButton>
            <IconButton aria-label="Настройки">
              <Icon name="settings" />
            </IconButton>
          </>
        }
      />
      <div className="page-columns">
        <div className="stack">
          <ListRow
            leading={
              <AvatarRing gender="male" own>
                <ClientAvatar client={{ initials: 'АК', color: '#3563f0' }} size="lg" />
              </AvatarRing>
            }
            trailing={<Icon name="chevron" size={20} />}
          >
            <h2>Алексей Корнев</h2>
            <span className="small muted">Вторник, 5 марта · 5 тренировок</span>
          </ListRow>
          <div className="chip-row">
            <Chip active={!month} onClick={() => setMonth(false)}>
              Сегодня
            </Chip>
            <Chip active={month} onClick={() => setMonth(true)}>
              Март
            </Chip>
          </div>
          <div className="stat-tiles">
            <StatTile icon="calendar" label="Тренировки" value={month ? 118 : 2} hint="+3 в плане" onClick={tell} />
            <StatTile
              icon="wallet"
              tone="success"
              label="Заработано"
              value={month ? '1 250 000' : '5 600'}
              hint="за день"
            />
            <StatTile icon="warning" tone="danger" label="Долги" value="2 800" hint="₽ · 1 трен." />
          </div>
          <Card variant="section" className="next-session--hero">
            <div className="row">
              <span className="grow">
                <Badge variant="accent">Через 25 мин</Badge>
              </span>
              <Badge variant="success">Предоплата 8400 ₽</Badge>
            </div>
            <div>
              <h2 className="kit-hero__name">Мария Лебедева</h2>
              <p className="small muted">11:00–12:00 · Ноги и спина</p>
            </div>
            <p className="row small">
              <Icon name="trend" size={20} />
              Рекомендации в тренировке: 2
            </p>
            <Button size="lg" onClick={tell}>
              Открыть тренировку
            </Button>
          </Card>
        </div>
        <SectionCard icon="calendar" title="Сегодня" count={3} action={{ label: 'Календарь', onClick: tell }}>
          {SESSIONS.map(({ time, initials, name, note, badge, variant }) => (
            <ListRow
              key={time}
              onClick={tell}
              leading={
                <>
                  <span className="kit-time">{time}</span>
                  <ClientAvatar client={{ initials }} size="sm" />
                </>
              }
              trailing={<Badge variant={variant}>{badge}</Badge>}
            >
              <RowText title={name} note={note} />
            </ListRow>
          ))}
        </SectionCard>
      </div>
    </>
  );
}
