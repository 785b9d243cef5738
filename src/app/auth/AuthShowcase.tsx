/*
 * Draws the promotional side of the sign-in layout from fixed sample data: a workout card with its
 * sets and two short facts. Nothing here is loaded or clickable. The cards are hidden from
 * assistive technology, which gets the two lines of text above them.
 */
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import './AuthShowcase.css';

/**
 * Weights are ready-made display text with a decimal comma and also serve as React keys, so they
 * must stay distinct. The set not yet done is drawn as the current one. The gain on the card is
 * written by hand: 67,5 less 65 gives its 2,5.
 */
const SETS = [
  { weight: '60', reps: 10, done: true },
  { weight: '65', reps: 8, done: true },
  { weight: '67,5', reps: 8, done: false },
] as const;

/**
 * The icon name doubles as the React key, so two facts cannot share one.
 */
const FACTS = [
  { icon: 'calendar', title: 'Завтра в 11:00', note: 'Ноги и спина' },
  { icon: 'wallet', title: 'Блок оплачен', note: 'Осталось 7 из 10' },
] as const;

/** What the product is for, told by a picture of it. It shows as much as its height allows. */
export function AuthShowcase() {
  return (
    <aside className="showcase">
      <div className="showcase__content">
        <p className="showcase__promise">
          Каждый подход <span>на своём месте</span>
        </p>
        <p className="showcase__lead">Тренировки, расписание и оплаты — одно приложение для тренера и его клиентов.</p>
        <div className="showcase__cards" aria-hidden="true">
          <div className="showcase__card showcase__exercise">
            <b>Приседания со штангой</b>
            <span className="showcase__gain">
              <Icon name="trend" size={16} />
              +2,5 кг
            </span>
            <div className="showcase__sets">
              {SETS.map(({ weight, reps, done }) => (
                <div key={weight} className={classNames('showcase__set', !done && 'showcase__set--current')}>
                  <b>{weight} кг</b>
                  <small>× {reps}</small>
                  {done && <Icon name="check" size={16} />}
                </div>
              ))}
            </div>
          </div>
          {FACTS.map(({ icon, title, note }) => (
            <div key={icon} className="showcase__card showcase__fact">
              <Icon name={icon} size={24} />
              <div>
                <b>{title}</b>
                <small>{note}</small>
              </div>
            </div>
          ))}
        </div>
      </div>
    </aside>
  );
}
