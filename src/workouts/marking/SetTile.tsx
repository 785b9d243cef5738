/*
 * Draws one set as a tile, with its load, its state and its note, and words the same facts as one
 * label for screen readers. The tile's data is first sorted into skipped, cardio, timed or plain
 * load, and the picture and the label make that choice separately, so a change to one usually
 * needs the same change in the other. The tile keeps no state: a tap just hands its index to the
 * caller.
 */
import { pickPluralRu } from '@/core/text/plural';
import type { CardioMetrics, DropSet, PlannedSet } from '@/model/records/setPlan';
import { CARDIO_METRICS } from '@/model/workouts/sets/cardio';
import {
  cardioOf,
  formatCardioSummary,
  formatCardioValue,
  formatDurationText,
  formatPairWeight,
  formatSetPart,
  formatSetWeight,
} from '@/model/workouts/sets/setTexts';
import { classNames } from '@/ui/classNames';
import { Icon } from '@/ui/icons/Icon';
import './SetTile.css';

const STATUS_WORDS = { done: 'сделан', current: 'сейчас', next: 'дальше' } as const;

export interface SetTileView {
  readonly reps: number;
  readonly weight?: number | undefined;
  readonly drops?: PlannedSet['drops'] | undefined;
  /** On a strength exercise, this makes it a timed set. */
  readonly cardio?: CardioMetrics | undefined;
  /** `next` when not given. */
  readonly status?: keyof typeof STATUS_WORDS | undefined;
  /** Planned heavier than last time. */
  readonly raised?: boolean | undefined;
  readonly selected?: boolean | undefined;
  /**
   * Draws a picture with a label in place of a button, so there is nothing to tap or to focus.
   */
  readonly readOnly?: boolean | undefined;
  /** Done at the limit. */
  readonly limit?: boolean | undefined;
  /**
   * Hides the load, the cardio values and the drops, both on the tile and in its label.
   */
  readonly skipped?: boolean | undefined;
  readonly note?: string | null | undefined;
}

interface SetTileProps {
  readonly tile: SetTileView;
  /**
   * From 0: `onClick` gets it as it is, and the label says it plus one.
   */
  readonly index: number;
  readonly paired: boolean;
  readonly onCardioCard: boolean;
  readonly onClick: ((index: number) => void) | undefined;
}

export function SetTile({ tile, index, paired, onCardioCard, onClick }: SetTileProps) {
  // The label is built from the tile itself and so applies the same default for the status again.
  const { status = 'next', selected = false } = tile;
  const marks = {
    className: classNames(
      'wt-tile',
      tile.raised && 'wt-tile--up',
      `wt-tile--${status}`,
      selected && 'wt-tile--selected',
      tile.readOnly && 'wt-tile--readonly',
      onCardioCard && 'wt-tile--cardio',
    ),
    'aria-label': setTileLabel(tile, index, paired),
    'data-testid': 'wt-tile',
    'data-status': status,
  };
  // The flame of a set done at the limit takes the place of the check mark, and a skipped set gets
  // no check mark even when its status is done. The arrow for a raised load goes away once the set
  // is done.
  const content = (
    <>
      <span className="wt-tile__marks">
        {status === 'done' && !tile.limit && !tile.skipped && <Icon name="check" size={14} />}
        {tile.limit && <Icon name="flame" size={14} className="wt-tile__limit" />}
        {tile.raised && status !== 'done' && <Icon name="arrowUp" size={14} />}
      </span>
      <TileNumbers tile={tile} paired={paired} onCardioCard={onCardioCard} />
      {tile.note && <small className="wt-tile__note">{tile.note}</small>}
    </>
  );
  return tile.readOnly ? (
    <div role="img" {...marks}>
      {content}
    </div>
  ) : (
    <button type="button" {...marks} aria-pressed={selected || status === 'current'} onClick={() => onClick?.(index)}>
      {content}
    </button>
  );
}

function TileNumbers({ tile, paired, onCardioCard }: Pick<SetTileProps, 'tile' | 'paired' | 'onCardioCard'>) {
  const { weight } = tile;
  const cardio = cardioOf(tile);
  // A set without a weight isn't worded as a pair, even on a paired exercise.
  const weightText = formatPairWeight(formatSetWeight(weight), paired && weight !== undefined);
  // Comes before the other cases, because a skipped set may still carry its planned numbers.
  if (tile.skipped) return <b>пропуск</b>;
  if (cardio && onCardioCard) return <CardioNumbers cardio={cardio} />;
  // Cardio values outside a cardio card mean a timed set: the time takes the main place, with the
  // weight below it or «на время» when there is none. A missing duration is shown as zero.
  if (cardio) {
    return (
      <>
        <b data-testid="wt-tile-timed">{formatDurationText(cardio.durationSec ?? 0)}</b>
        <span className="wt-tile__line">{weight === undefined ? 'на время' : weightText}</span>
      </>
    );
  }
  return (
    <>
      <b className={classNames(weight === undefined && 'wt-tile__bare')}>{weightText}</b>
      <span className="wt-tile__line">× {tile.reps}</span>
      {tile.drops?.map((drop, index) => (
        <small key={index} data-testid="wt-tile-drop">
          ↘ {formatSetPart(drop)}
        </small>
      ))}
    </>
  );
}

function CardioNumbers({ cardio }: { readonly cardio: CardioMetrics }) {
  // The order of CARDIO_METRICS decides which value is the large one: the first that is present.
  // An empty array vanishes in flatMap, so absent values leave no gap, while a zero is kept
  // because the test is for undefined.
  const [first, ...others] = CARDIO_METRICS.flatMap(({ key, label, unit }) => {
    const value = cardio[key];
    return value === undefined ? [] : { key, label, unit, text: formatCardioValue(key, value) };
  });
  if (!first) return <b>кардио</b>;
  return (
    <>
      <b data-testid="wt-tile-cardio">
        <small>{first.label}</small>
        {first.text} {first.unit}
      </b>
      {others.map(({ key, label, unit, text }) => (
        <span key={key} className="wt-tile__cell">
          <small>{label}</small>
          {key === 'level' ? text : `${text} ${unit}`}
        </span>
      ))}
    </>
  );
}

/** The tile as a screen reader says it. */
function setTileLabel(tile: SetTileView, index: number, paired: boolean): string {
  // Shared by the main load and the drops, so on a paired exercise each drop that has a weight is
  // also said as two dumbbells.
  const loadText = ({ reps, weight }: DropSet | SetTileView) =>
    `${paired && weight !== undefined ? 'две гантели по ' : ''}${formatSetWeight(weight)}, ${reps} ${pickPluralRu(Number(reps), 'повтор', 'повтора', 'повторов')}`;
  const cardio = cardioOf(tile);
  // An empty summary falls back to the bare word, so the label has something to say for a cardio
  // set without values.
  const main = cardio ? formatCardioSummary(cardio, tile.weight) || 'кардио' : loadText(tile);
  const numbers = tile.skipped ? ['пропущен'] : [main, ...(tile.drops ?? []).map((drop) => `сброс ${loadText(drop)}`)];
  // Pieces that are false, null or empty are filtered out below, so they leave no stray commas. A
  // skipped tile with index 2, no status and no note gives «Подход 3: пропущен, дальше».
  const pieces = [...numbers, STATUS_WORDS[tile.status ?? 'next'], tile.limit && 'на пределе', tile.note];
  return `Подход ${index + 1}: ${pieces.filter(Boolean).join(', ')}`;
}
