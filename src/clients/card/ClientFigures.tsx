/*
 * Shows the client's key figures, the sessions still owed for and the next session. Everything is
 * derived on each render from the client's books and today's date. The next session, when there is
 * one, frames the figures: the brief for it stands above them and its own card below.
 */
import type { ReactNode } from 'react';
import { useClientBooks } from '@/clients/useClientBooks';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { type ClientFigure, clientFigures } from '@/model/clients/clientFigures';
import { clientUncoveredSessions } from '@/model/money/charges/uncoveredSessions';
import type { Client } from '@/model/records/client';
import type { Session } from '@/model/records/session';
import { formatSessionWhen } from '@/model/schedule/sessionWhen';
import { nextClientSession } from '@/model/sessions/nextSessions';
import { programDayLabel } from '@/model/workouts/client/clientWorkoutLabels';
import { useAppSelector } from '@/state/store/storeHooks';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { ClientBriefLine } from './ClientBriefLine';
import './ClientFigures.css';

export function ClientFigures({ client }: { readonly client: Client }) {
  const books = useClientBooks();
  const today = useToday();
  // Covers sessions not paid for as of today. The payer's id is passed too, since another client
  // may be paying for this one.
  const owed = clientUncoveredSessions(client.id, today, books, client.payerClientId);
  // Found once and used for both the brief and the card below, so the two can't speak of different
  // sessions.
  const next = nextClientSession(books.sessions, client.id, today);
  return (
    <>
      {next && <ClientBriefLine client={client} sessionId={next.id} />}
      <dl className="client-figures">
        {clientFigures(client, books, today).map(({ id, label, value, tone }) => (
          <ClientStatLine key={id} label={label} tone={tone} testId={`client-${id}`}>
            {value}
          </ClientStatLine>
        ))}
        {owed.length > 0 && (
          <ClientStatLine
            label={`${client.gender === 'female' ? 'Должна' : 'Должен'} за тренировки`}
            tone="danger"
            testId="client-owed"
          >
            <span className="row row--wrap">
              <span data-testid="client-owed-count">{owed.length}</span>
              {owed.map(({ id, date }) => (
                <Badge key={id} size="sm" variant="danger">
                  {formatDayMonth(date)}
                </Badge>
              ))}
            </span>
          </ClientStatLine>
        )}
      </dl>
      {next && <NextSession session={next} isToday={next.date === today} />}
    </>
  );
}

/**
 * Label and tone take their types from `ClientFigure`, so the computed figures and the
 * hand-written line for owed sessions go through the same component.
 */
interface ClientStatLineProps extends Pick<ClientFigure, 'label' | 'tone'> {
  readonly testId: string;
  readonly children: ReactNode;
}

/**
 * `testId` names the value, and the label gets the same id with `-label` added: `client-owed` and
 * `client-owed-label`. Without a tone only the base class is set. The `div` around the pair is
 * valid inside a `dl` and lets each figure be styled as one block.
 */
function ClientStatLine({ label, tone, testId, children }: ClientStatLineProps) {
  return (
    <div className={classNames('client-stat', tone && `client-stat--${tone}`)}>
      <dt data-testid={`${testId}-label`}>{label}</dt>
      <dd data-testid={testId}>{children}</dd>
    </div>
  );
}

/**
 * A session today gets a calendar icon; one on another day gets a button that opens the calendar
 * at its date and time.
 */
function NextSession({ session, isToday }: { readonly session: Session; readonly isToday: boolean }) {
  const { onNavigateToCalendar } = useCoachNavigation();
  // The session holds no ready text for its program day, so the label is worked out from the
  // programs in the store. If there is none, the line is left out.
  const program = useAppSelector(({ programs }) => programDayLabel(session, programs));
  const { date, time } = session;
  return (
    <Card className="client-next-session next-session--hero" data-testid="client-next-session">
      <div className="grow">
        <p className="small muted">Следующая</p>
        <p className="client-next-session__when">{phrase(formatSessionWhen(session))}</p>
        {program && <p className="small muted">{phrase(program)}</p>}
      </div>
      {isToday ? (
        <Icon name="calendarClock" size={28} />
      ) : (
        <Button
          size="sm"
          data-testid="client-next-session-calendar-btn"
          data-usage="tap:client.next-session"
          onClick={() => onNavigateToCalendar(date, time)}
        >
          Открыть в Календаре
        </Button>
      )}
    </Card>
  );
}
