/*
 * Lets the coach switch the pair bonus on and off, choose its terms and see what it amounts to so
 * far. The regulation in the store is the only state: `getPairBonusSettings` reads the terms from
 * it, and every control writes its own field back through `updateRegulation`. While the settings
 * are `null`, only the switch and its explanation are shown. `Terms`, `PairBonusExclusions` and
 * `Totals` are mounted once there are settings, so the totals are not computed for a bonus that is
 * off.
 */
import { useMemo } from 'react';
import { useToday } from '@/core/dates/useClock';
import { formatDecimalComma } from '@/core/text/numbers';
import { formatRubles } from '@/model/money/amounts';
import {
  getPairBonusSettings,
  PAIR_BONUS_CAP_OPTIONS,
  PAIR_BONUS_DAYS_OPTIONS,
  PAIR_BONUS_DEFAULTS,
  PAIR_BONUS_PERCENT_OPTIONS,
  type PairBonusSettings,
  pairBonusCapText,
} from '@/model/money/bonus/pairBonusTerms';
import { PAIR_BONUS_WARNING_DAYS, pairBonusTotals } from '@/model/money/bonus/pairBonusTotals';
import { AmountLine, Well } from '@/money/figures/Figures';
import { useAppActions, useAppSelector, useAppSlices } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { PairTag } from '@/ui/controls/PairTag';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { Callout } from '@/ui/notices/Callout';
import { PairBonusExclusions } from './PairBonusExclusions';
import './PairBonusSettingsCard.css';

/**
 * The parts of the store handed to `pairBonusTotals`. A slice it comes to need must be added here.
 * `as const` keeps the names as literals, so the books are typed by slice.
 */
const LEDGER_SLICES = [
  'regulation',
  'bookingRequests',
  'sessions',
  'clients',
  'activeContracts',
  'rewardGrants',
] as const;

/**
 * The price of a workout in the worked example under the percentages. It is never stored and takes
 * no part in a real bonus.
 */
const EXAMPLE_PRICE = 1000;

/** The coach's terms of the bonus for training together. */
export function PairBonusSettingsCard() {
  const regulation = useAppSelector((state) => state.regulation);
  const { updateRegulation } = useAppActions();
  // `null` stands for a bonus that is off, and the position of the switch follows from it.
  const settings = getPairBonusSettings(regulation);

  // Switching off clears the percentage alone, so the cap, the term and the exclusions outlast it.
  // Switching on again starts from the default percentage, not the former one, but keeps the other
  // two terms. They are filled with `??` and not `||`, because a term of 0 days is a real choice,
  // the one without expiry.
  function switchBonus(on: boolean) {
    if (!on) return updateRegulation({ pairBonusPercent: undefined });
    updateRegulation({
      pairBonusPercent: PAIR_BONUS_DEFAULTS.percent,
      pairBonusCapPercent: regulation.pairBonusCapPercent ?? PAIR_BONUS_DEFAULTS.capPercent,
      pairBonusDays: regulation.pairBonusDays ?? PAIR_BONUS_DEFAULTS.days,
    });
  }

  // Shared slots count as on only when they are exactly `true`. A regulation where the field was
  // never set therefore shows the warning too.
  return (
    <Card variant="flat-list" data-testid="pair-bonus-settings">
      <SwitchRow
        leading={<ProfileRowIcon name="heart" tone="danger" />}
        title="Бонус за тренировку вдвоём"
        on={settings !== null}
        data-testid="pair-bonus-row"
        switchTestId="pair-bonus-toggle"
        onChange={switchBonus}
      />
      <div className="pair-bonus-settings__body stack stack--loose">
        <p className="small muted">Прошла у обоих — каждому процент от цены его занятия, в скидку на следующий блок</p>
        {settings && (
          <>
            {regulation.sharedSlots !== true && (
              <Callout tone="warning" testId="pair-bonus-shared-off">
                Включите «Тренировки вдвоём по согласию» в «Профиль → Рабочие часы» — без них бонус не начисляется.
              </Callout>
            )}
            <Terms settings={settings} />
            <PairBonusExclusions excludedIds={settings.excludedVariantIds} />
            <Totals />
            <p className="small muted">
              Бонус не деньги: наличными не выдаётся, только скидка на следующий блок. Пара по общему пакету и клиенты,
              за которых платит другой, бонус не получают. Если вы сами запишете двоих на одно время, его тоже не будет:
              клиент должен попроситься ко второму в приложении.
            </p>
          </>
        )}
      </div>
    </Card>
  );
}

/**
 * The three terms, each a row of chips that saves on press, without a submit button. A press
 * changes one field of the regulation, and the new value returns through `settings`.
 */
function Terms({ settings: { percent, capPercent, days } }: { readonly settings: PairBonusSettings }) {
  const { updateRegulation } = useAppActions();
  // What each of the two clients earns in the example. At 10 percent it is 1000 * 10 / 100 = 100,
  // and the coach keeps 2 * (1000 - 100) = 1800 for the hour, since both of them pay.
  const each = (EXAMPLE_PRICE * percent) / 100;
  return (
    <>
      <p className="small muted">Новый процент и новый срок пересчитают и бонусы, которые уже начислены.</p>
      <div className="stack stack--tight">
        <Choice
          name="percent"
          label="Сколько начислять"
          options={PAIR_BONUS_PERCENT_OPTIONS}
          value={percent}
          textOf={(n) => `${n}%`}
          onChange={(pairBonusPercent) => updateRegulation({ pairBonusPercent })}
        />
        <p className="row row--wrap" data-testid="pair-bonus-example">
          <PairTag tone="grey">занятие {formatRubles(EXAMPLE_PRICE)}</PairTag>
          <PairTag tone="pink" icon="heart">{`${formatRubles(each)} каждому`}</PairTag>
          <PairTag tone="green" icon="wallet">{`вам ${formatRubles(2 * (EXAMPLE_PRICE - each))} за час`}</PairTag>
        </p>
      </div>
      <Choice
        name="cap"
        label="Бонусом можно оплатить"
        options={PAIR_BONUS_CAP_OPTIONS}
        value={capPercent}
        textOf={pairBonusCapText}
        onChange={(pairBonusCapPercent) => updateRegulation({ pairBonusCapPercent })}
      />
      <Choice
        name="days"
        label="Бонус действует"
        options={PAIR_BONUS_DAYS_OPTIONS}
        value={days}
        textOf={(n) => (n === 0 ? 'без срока' : `${n} дней`)}
        onChange={(pairBonusDays) => updateRegulation({ pairBonusDays })}
      />
    </>
  );
}

/**
 * `name` serves the test ids only, and `textOf` turns an option into the text of its chip. The
 * options are numbers, so one component does for percentages and days alike.
 */
interface ChoiceProps {
  readonly name: string;
  readonly label: string;
  readonly options: readonly number[];
  readonly value: number;
  readonly textOf: (option: number) => string;
  readonly onChange: (option: number) => void;
}

/**
 * One option out of a row. It keeps no choice of its own: the chip equal to `value` is active, and
 * a stored value that is not among the options leaves all chips inactive. Pressing the active chip
 * reports the same value again, it does not clear it.
 */
function Choice({ name, label, options, value, textOf, onChange }: ChoiceProps) {
  return (
    <fieldset>
      <legend className="form-field__label">{label}</legend>
      <div className="row row--wrap">
        {options.map((option) => (
          <Chip
            key={option}
            active={option === value}
            data-testid={`pair-bonus-${name}-${option}`}
            onClick={() => onChange(option)}
          >
            {textOf(option)}
          </Chip>
        ))}
      </div>
    </fieldset>
  );
}

/**
 * Reads the store by itself, so the parent need not subscribe to sessions and contracts for the
 * sake of three figures.
 */
function Totals() {
  const books = useAppSlices(LEDGER_SLICES);
  const today = useToday();
  // The totals are computed again only when the books or the day change. `today` belongs to the
  // dependencies because expiry and the monthly count move on with the date, even when no record
  // has changed.
  const totals = useMemo(() => pairBonusTotals(books, today), [books, today]);
  return (
    <Well testId="pair-bonus-stats">
      <AmountLine label={`ждут блоков · ${totals.clients} кл.`}>{formatRubles(totals.available)}</AmountLine>
      <AmountLine label="тренировок вдвоём за месяц">{formatDecimalComma(totals.workoutsThisMonth)}</AmountLine>
      <AmountLine label={`сгорит за ${PAIR_BONUS_WARNING_DAYS} дней`}>{formatRubles(totals.expiringSoon)}</AmountLine>
    </Well>
  );
}
