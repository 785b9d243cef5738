/*
 * Draws the explanation of services and packages that the services tab puts above its cards. A
 * card holds a heading, an ordered list of three steps and one button at the foot. `Step` gives
 * each list item the same frame and takes its picture as children, and `PackageDots` draws the
 * sample package in the second and third of them. Nothing here keeps state: the parent decides
 * through the two callbacks which button appears and what it does.
 */
import type { ReactNode } from 'react';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { Icon } from '@/ui/icons/Icon';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './ServicesGuide.css';

interface ServicesGuideProps {
  /**
   * Picks the button at the foot. When it is given, the guide offers to create the example and has
   * no button to close it; when it is undefined, the button that calls `onClose` takes that place.
   */
  readonly onCreateExample?: (() => void) | undefined;
  readonly onClose: () => void;
}

export function ServicesGuide({ onCreateExample, onClose }: ServicesGuideProps) {
  return (
    <Card variant="flat-list" data-testid="services-guide">
      <div className="next-session--hero services-guide__hero">
        <ProfileRowIcon name="package" tone="primary" size={24} />
        <div className="grow">
          <h3>Услуги и пакеты — за три шага</h3>
          <p className="small muted">Настроить один раз — дальше занятия считаются сами.</p>
        </div>
      </div>

      <ol className="services-guide__steps">
        <Step number={1} icon="flame" tone="primary" term="Услуга" meaning="что вы продаёте.">
          <Chip active icon={<Icon name="flame" size={16} />}>
            Персональная тренировка
          </Chip>
        </Step>
        <Step number={2} icon="package" tone="info" term="Пакет" meaning="сколько занятий, срок и цена.">
          <div className="guide-ticket">
            <div className="row">
              <b className="grow">10 тренировок</b>
              <b>30 000 ₽</b>
            </div>
            <PackageDots used={0} />
            <span className="muted">действует 60 дней</span>
          </div>
        </Step>
        <Step
          number={3}
          icon="cardCheck"
          tone="success"
          term="Оформление"
          meaning="в карточке клиента, кнопка «Новый блок». Цену и число занятий можно поменять для клиента. Проведённая тренировка списывается с блока сама."
        >
          <div className="guide-ticket">
            <PackageDots used={3} />
            <span className="muted">прошло 3 · осталось 7 из 10</span>
          </div>
        </Step>
      </ol>

      <div className="services-guide__foot">
        {onCreateExample ? (
          <Button size="lg" data-testid="services-guide-example" onClick={() => onCreateExample()}>
            Создать как в примере
          </Button>
        ) : (
          <Button variant="ghost" size="sm" data-testid="services-guide-close" onClick={() => onClose()}>
            Свернуть
          </Button>
        )}
      </div>
    </Card>
  );
}

interface StepProps {
  readonly number: number;
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly term: string;
  /**
   * Printed after the bold term and a dash, so it continues that sentence: lower case at the
   * start, its own full stop at the end.
   */
  readonly meaning: string;
  readonly children: ReactNode;
}

function Step({ number, icon, tone, term, meaning, children }: StepProps) {
  return (
    <li className="guide-step">
      <ProfileRowIcon name={icon} tone={tone} size={18} />
      <div className="grow">
        <span className="guide-step__number">Шаг {number}</span>
        <p>
          <b>{term}</b> — {meaning}
        </p>
        <div className="guide-step__picture">{children}</div>
      </div>
    </li>
  );
}

/**
 * Ten indexes, 0 to 9, built once for the module. The captions of steps 2 and 3 state the ten in
 * words of their own, so another length needs new texts there.
 */
const EXAMPLE_SESSIONS = Array.from({ length: 10 }, (_, index) => index);

/**
 * A dot is marked while its index is below `used`: 3 marks the indexes 0, 1 and 2 and leaves seven
 * plain, as the caption «осталось 7 из 10» says. The row is hidden from screen readers, which get
 * the text beside it.
 */
function PackageDots({ used }: { readonly used: number }) {
  return (
    <div className="package-dots" aria-hidden="true">
      {EXAMPLE_SESSIONS.map((session) => (
        <span key={session} className={session < used ? 'package-dot package-dot--used' : 'package-dot'} />
      ))}
    </div>
  );
}
