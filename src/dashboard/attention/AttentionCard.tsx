/*
 * Draws one client's entry in the attention queue: the leading signal in words, supporting signals
 * as short lines, and the answer blocks and buttons that the present signals call for.
 * KINDS_ON_CARD decides which kinds get a line and which bring the button to the client, so those
 * two choices need no branching in the component. Whether the snooze picker is open is held by the
 * parent: the card reports presses through onTogglePicker, and usePressOutside calls the same
 * callback for a click elsewhere. Choosing a term in SnoozePicker goes straight to the store
 * action, not through the parent.
 */
import { useEffect, useEffectEvent, useRef } from 'react';
import { HealthNotesAck } from '@/clients/signals/HealthNotesAck';
import { PriorityMark } from '@/clients/signals/PriorityMark';
import { type AttentionKind, isAttentionKind } from '@/model/attention/attentionKinds';
import { attentionSnoozeUntil, type SnoozePreset } from '@/model/attention/attentionPrefs';
import { type AttentionItem, momentOfPuttingOff, signalsOfItem } from '@/model/attention/attentionQueue';
import { byId } from '@/model/slices/sliceIndex';
import { PackagePurchasesBlock } from '@/money/decisions/PackagePurchasesBlock';
import { PaymentClaimsBlock } from '@/money/decisions/PaymentClaimsBlock';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { BookingRequestActions, BookingRequestKindText } from './BookingRequestActions';
import './AttentionQueue.css';

/**
 * Both fields are optional. An empty entry adds neither a line nor the client button; a block or
 * button special to that kind is chosen in the JSX of the card.
 */
interface KindOnCard {
  /** The button to the client's card stands there when this signal leads, or whenever the client has it. */
  readonly opensClient?: 'leading' | 'always';
  /** The test id of the line that it gets of its own when another signal leads. */
  readonly line?: string;
}

/** What a signal adds to the card besides its words. The lines stand in this order. */
const KINDS_ON_CARD: Readonly<Record<AttentionKind, KindOnCard>> = {
  session_today: {},
  client_no_show: { opensClient: 'leading', line: 'card-unclosed' },
  client_inactive: { opensClient: 'leading' },
  package_expired: { opensClient: 'leading' },
  package_expiring: { opensClient: 'leading' },
  package_expiry_date: { opensClient: 'leading' },
  session_without_package: { opensClient: 'leading' },
  client_debt: { opensClient: 'leading' },
  low_attendance: { opensClient: 'leading' },
  booking_request: {},
  payment_claim: {},
  package_purchase: {},
  program_purchase: { line: 'card-program-purchase' },
  client_health_updated: { opensClient: 'leading' },
  client_workout_question: { line: 'card-question' },
  client_body_composition_uploaded: { opensClient: 'always', line: 'card-bodycomp' },
  client_body_measurement_added: { opensClient: 'always', line: 'card-measure' },
  body_composition_due: { opensClient: 'always', line: 'card-bodycomp-due' },
  client_joined: { opensClient: 'always', line: 'card-client-joined' },
  client_left: { opensClient: 'always', line: 'card-client-left' },
};

/**
 * String keys come back in the order in which the table was written, and that fixes the order of
 * the lines. Object.keys is typed as plain strings, so the filter also narrows them back to
 * AttentionKind.
 */
const KINDS_IN_ORDER = Object.keys(KINDS_ON_CARD).filter(isAttentionKind);

/**
 * Pairs of preset and label. The const assertion keeps the presets as literal types, so they fit
 * SnoozePreset without a cast.
 */
const SNOOZE_CHOICES = [
  ['2h', 'Через 2 часа'],
  ['tomorrow', 'Завтра'],
  ['3d', 'Через 3 дня'],
] as const;

interface AttentionCardProps {
  readonly item: AttentionItem;
  readonly isPickerOpen: boolean;
  /**
   * A switch, not a close: it opens a closed picker as well. To close one, call it only while
   * isPickerOpen is true.
   */
  readonly onTogglePicker: () => void;
  readonly onOpenChat: (sessionId: string) => void;
  readonly onOpenWorkout: (sessionId: string) => void;
}

export function AttentionCard(props: AttentionCardProps) {
  const { item, isPickerOpen, onTogglePicker, onOpenChat, onOpenWorkout } = props;
  const { id, clientId, priority, primarySignal, supportingSignals } = item;
  const { onNavigateToClient, onNavigateToCalendar } = useCoachNavigation();
  const client = useAppSelector((state) => byId(state.clients).get(clientId));
  // Set only when the missed session leads. As a supporting signal it gets its line from the
  // table, but not the two session buttons.
  const unclosedId = primarySignal.type === 'client_no_show' ? primarySignal.sessionId : undefined;
  // Falsy when there is no id or the store has no such session. Both session buttons then stay
  // away, because they need its id, date and time.
  const unclosed = useAppSelector((state) => unclosedId && byId(state.sessions).get(unclosedId));
  // The box is the whole card, snooze button included. If that button lay outside, one click on it
  // would run the toggle twice: once from the document listener and once from its own handler.
  const card = usePressOutside<HTMLLIElement>(isPickerOpen, onTogglePicker);
  // Looks through leading and supporting signals alike, so an answer block appears wherever its
  // signal stands. Gives the first signal of the kind, or undefined.
  const signalOf = (kind: AttentionKind) => signalsOfItem(item).find(({ type }) => type === kind);
  const chatSessionId = signalOf('client_workout_question')?.sessionId;
  // One matching signal is enough. With session_today leading, a supporting client_debt brings no
  // button, since its entry says 'leading'; a supporting client_joined does, since its entry says
  // 'always'.
  const opensClient = signalsOfItem(item).some((signal) => {
    const when = KINDS_ON_CARD[signal.type].opensClient;
    // Compared by identity, so signalsOfItem has to hand back the very primarySignal object and
    // not a copy.
    return when === 'always' || (when === 'leading' && signal === primarySignal);
  });

  // A client who is missing from the store still gets a card, under a general name, but without
  // HealthNotesAck, which needs the record itself. The snooze button names the picker in
  // aria-controls only while the picker is drawn, so the attribute does not point at an absent
  // element.
  return (
    <li ref={card} className="card attention-card" data-priority={priority} data-testid={`attention-card-${clientId}`}>
      <div className="attention-card__head row">
        <PriorityMark priority={priority} />
        <h3 className="grow truncate">{client?.name ?? 'Клиент'}</h3>
        <Button
          variant="ghost"
          size="sm"
          aria-expanded={isPickerOpen}
          aria-controls={isPickerOpen ? `snooze-picker-${id}` : undefined}
          data-testid={`snooze-btn-${id}`}
          onClick={() => onTogglePicker()}
        >
          <Icon name="clock" size={16} />
          Отложить
        </Button>
      </div>
      {isPickerOpen && <SnoozePicker item={item} />}
      <div>
        <p data-testid="card-why-now">
          {primarySignal.type === 'booking_request' ? (
            <BookingRequestKindText clientId={clientId} />
          ) : (
            phrase(primarySignal.whyNow)
          )}
        </p>
        <p className="small muted" data-testid="card-next-action">
          {primarySignal.nextAction}
        </p>
      </div>
      {signalOf('booking_request') && <BookingRequestActions clientId={clientId} />}
      {signalOf('payment_claim') && <PaymentClaimsBlock clientId={clientId} />}
      {signalOf('package_purchase') && <PackagePurchasesBlock clientId={clientId} />}
      {client && signalOf('client_health_updated') && <HealthNotesAck client={client} />}
      {KINDS_IN_ORDER.map((kind) => {
        const { line } = KINDS_ON_CARD[kind];
        // Only supporting signals are searched: the leading one has already been told above in its
        // own paragraph, and would otherwise appear twice. A kind without a line gives undefined
        // here and is skipped below.
        const signal = line && supportingSignals.find(({ type }) => type === kind);
        if (!signal) return null;
        return (
          <p key={kind} className="attention-card__news" data-testid={line}>
            {kind === 'program_purchase' && '🛒 '}
            {kind === 'client_joined' ? signal.title : phrase(signal.whyNow)}
          </p>
        );
      })}
      <div className="attention-card__buttons">
        {chatSessionId && (
          <Button size="sm" data-testid={`open-chat-btn-${id}`} onClick={() => onOpenChat(chatSessionId)}>
            Ответить в чате
          </Button>
        )}
        {unclosed && (
          <>
            <Button size="sm" data-testid={`open-session-btn-${id}`} onClick={() => onOpenWorkout(unclosed.id)}>
              Открыть тренировку
            </Button>
            {/* Where it can be marked as missed. */}
            <Button
              variant="secondary"
              size="sm"
              data-testid={`open-calendar-btn-${id}`}
              onClick={() => onNavigateToCalendar(unclosed.date, unclosed.time)}
            >
              Открыть в Календаре
            </Button>
          </>
        )}
        {opensClient && (
          <Button
            variant="secondary"
            size="sm"
            data-testid={`open-client-btn-${id}`}
            onClick={() => onNavigateToClient(clientId)}
          >
            Открыть клиента
          </Button>
        )}
      </div>
    </li>
  );
}

function SnoozePicker({ item }: { readonly item: AttentionItem }) {
  const { snoozeAttentionItem } = useAppActions();

  function putOff(preset: SnoozePreset) {
    // One clock reading serves both calls, so the end of the snooze and the moment of putting off
    // are counted from the same instant.
    const now = new Date();
    snoozeAttentionItem(item.id, attentionSnoozeUntil(preset, now), momentOfPuttingOff(item, now));
  }

  return (
    <fieldset
      id={`snooze-picker-${item.id}`}
      className="attention-card__buttons"
      aria-label="Выберите срок откладывания"
      data-testid="snooze-options"
    >
      {SNOOZE_CHOICES.map(([preset, label]) => (
        <Button
          key={preset}
          variant="secondary"
          size="sm"
          data-testid={`snooze-${preset}`}
          onClick={() => putOff(preset)}
        >
          {label}
        </Button>
      ))}
    </fieldset>
  );
}

/** On the click, not on the press: closing moves what lies below, and the tap would miss it. */
function usePressOutside<Box extends HTMLElement>(active: boolean, onPress: () => void) {
  const box = useRef<Box>(null);
  // Gives the effect the latest onPress without listing it as a dependency. The parent passes a
  // new function on each render, and the listener would otherwise be removed and added again each
  // time.
  const press = useEffectEvent(onPress);
  useEffect(() => {
    if (!active) return;
    const listening = new AbortController();
    // Node.contains takes a Node, hence the check of the target first. The press is reported only
    // when the clicked element lies outside the box.
    const onClick = ({ target }: MouseEvent) => target instanceof Node && !box.current?.contains(target) && press();
    // Capture runs before the handlers inside the page, so the target is still in its place when
    // contains is asked, even if its own handler removes it. It also hears clicks whose bubbling
    // is stopped further down.
    document.addEventListener('click', onClick, { capture: true, signal: listening.signal });
    // Aborting the signal removes the listener, both when the picker closes and when the card
    // unmounts.
    return () => listening.abort();
  }, [active]);
  return box;
}
