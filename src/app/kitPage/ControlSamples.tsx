/*
 * Lays out the buttons, chips, badges, switches, rows and cards side by side, so that their
 * variants can be compared and pressed. Nearly everything that reacts hangs on a single boolean,
 * which one press anywhere reverses for all of them at once; the segmented control alone keeps a
 * value of its own. Buttons, badges and some of the other samples have no handler and are there
 * only for their looks.
 */
import { useState } from 'react';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { IconButton } from '@/ui/controls/IconButton';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { Icon } from '@/ui/icons/Icon';
import { SectionTitle } from '@/ui/layout/Page';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { ActionHint } from '@/ui/notices/ActionHint';

/**
 * Each name serves as the variant, the visible text and the React key, so it must occur only once
 * in its list. The const assertion keeps the names as literals, which lets them be passed on as
 * variants instead of as plain strings.
 */
const BUTTONS = ['primary', 'secondary', 'ghost', 'danger', 'success', 'link'] as const;
const BADGES = ['neutral', 'accent', 'info', 'success', 'warning', 'danger'] as const;
const CHIPS = ['default', 'success', 'warning', 'danger'] as const;
/**
 * The label doubles as the value: 'Легко' becomes { value: 'Легко', label: 'Легко' }. Rewording a
 * label therefore changes the value that is selected by it.
 */
const EFFORTS = ['Легко', 'Рабочее', 'Предел'].map((label) => ({ value: label, label }));

export function ControlSamples() {
  // Starts as true, so the card option, the weekday option, the four variant chips, the
  // notifications switch and the last small card begin selected. The account option and the
  // rewards switch are given the opposite value and begin off, which shows both looks at the same
  // time.
  const [on, setOn] = useState(true);
  // Must be spelled exactly like one of the labels in EFFORTS, or no option matches at the start.
  const [effort, setEffort] = useState('Рабочее');
  // Takes no argument, so the rewards switch can use it although it displays the opposite of the
  // state. Handing that switch setOn would store the displayed value uninverted: with the state
  // true it shows off, and turning it on would set true again and change nothing. Pressing an
  // option that is already selected also reverses the pair, so the two payment options never end
  // up both on or both off.
  const flip = () => setOn(!on);
  return (
    <div className="page-columns">
      <div className="stack">
        <SectionTitle>Кнопки и выбор</SectionTitle>
        <Card variant="section">
          <div className="row row--wrap">
            {BUTTONS.map((variant) => (
              <Button key={variant} variant={variant}>
                {variant}
              </Button>
            ))}
          </div>
          <div className="row row--wrap">
            <Button size="sm">Оплатить</Button>
            <Button size="sm" variant="secondary">
              +15 с
            </Button>
            <Button size="sm" disabled>
              Нельзя
            </Button>
            <IconButton tone="danger" aria-label="Удалить">
              <Icon name="trash" size={20} />
            </IconButton>
          </div>
          <SegmentedControl label="Усилие" options={EFFORTS} value={effort} onChange={setEffort} />
          <div className="row">
            <IconButton size="lg" aria-label="Голос">
              <Icon name="voice" />
            </IconButton>
            <Button size="lg" className="grow">
              <Icon name="check" size={20} />
              Подход выполнен
            </Button>
          </div>
          <div className="form-row">
            <ToggleOption selected={on} onClick={flip}>
              Карта
            </ToggleOption>
            <ToggleOption selected={!on} onClick={flip}>
              Счёт
            </ToggleOption>
            <ToggleOption variant="primary" selected={on} onClick={flip}>
              Пн
            </ToggleOption>
          </div>
          <div className="row row--wrap">
            {CHIPS.map((variant) => (
              <Chip key={variant} variant={variant} active={on} onClick={flip}>
                {variant}
              </Chip>
            ))}
            <Chip icon={<Icon name="filter" size={16} />}>С долгом</Chip>
          </div>
          <div className="row row--wrap">
            {BADGES.map((variant) => (
              <Badge key={variant} variant={variant}>
                {variant}
              </Badge>
            ))}
          </div>
        </Card>
      </div>
      <div className="stack">
        <SectionTitle action={<Button variant="link">Все</Button>}>Строки и карточки</SectionTitle>
        <Card variant="flat-list">
          <ListRow
            onClick={flip}
            leading={<ProfileRowIcon name="appearance" tone="primary" />}
            trailing={
              <>
                Midnight
                <Icon name="chevron" size={16} />
              </>
            }
          >
            <RowText title="Внешний вид" note="Тема, цвета, фон и шрифт" />
          </ListRow>
          <SwitchRow
            leading={<ProfileRowIcon name="bell" tone="info" />}
            title="Уведомления"
            on={on}
            onChange={setOn}
          />
          <SwitchRow
            leading={<ProfileRowIcon name="trophy" tone="warning" />}
            title="Баллы и награды"
            note="Подарочные тренировки и скидки постоянным клиентам"
            on={!on}
            onChange={flip}
          />
          <ListRow
            leading={<ProfileRowIcon name="reset" tone="danger" />}
            trailing={<ActionHint text="Возвращает тему и режимы к исходным. Клиентов и платежей не касается." />}
          >
            <RowText title="Сбросить настройки" />
          </ListRow>
        </Card>
        <div className="form-row">
          <Card variant="elevated" padding="sm">
            elevated
          </Card>
          <Card variant="muted" padding="sm">
            muted
          </Card>
          <Card selected={on} padding="sm" onClick={flip}>
            selected
          </Card>
        </div>
      </div>
    </div>
  );
}
