/*
 * Turns a client's unsettled sessions into notices, one for each group that unsettledGroups
 * returns. A group with fitting packages offers to charge them: one package needs a plain
 * confirmation, several open DebitChoice. A group without any explains why and may offer to issue
 * a new package. Both kinds share Notice, which also lets the coach leave the sessions uncharged.
 * Old groups are treated apart throughout: dates are set by month, and skipping them asks for
 * confirmation.
 */
import { Fragment, type ReactNode, useState } from 'react';
import { sumOf } from '@/core/arithmetic';
import { formatDateRange, formatDateRu, formatDayMonth } from '@/core/dates/dateTexts';
import { splitLocalDate } from '@/core/dates/localDate';
import { useToday } from '@/core/dates/useClock';
import { formatSessionCount, formatTrainingCount, pickPluralRu } from '@/core/text/plural';
import { type UnsettledGroup, unsettledGroups } from '@/model/money/charges/uncoveredSessions';
import { contractStartDate } from '@/model/money/contracts/contractIndex';
import { sessionUnits } from '@/model/money/sessionUnits';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { activeContractsForClient, contractsWithSessionsLeft } from '@/model/money/sharing/usableContracts';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import type { LocalDate } from '@/model/records/values';
import { groupBy } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Callout } from '@/ui/notices/Callout';
import { DebitChoice } from './DebitChoice';
import './UncoveredSessionsBlock.css';

const SLICES = [
  'clients',
  'sessions',
  'activeContracts',
  'contractEvents',
  'payments',
  'services',
  'serviceVariants',
  'regulation',
  'clientPolicyOverrides',
] as const;

interface UncoveredSessionsBlockProps {
  readonly clientId: string;
  /**
   * Without it the notice still explains the lack of a package but has no button for a new one.
   */
  readonly onIssue?: (() => void) | undefined;
}

/** Held sessions that no package has paid for, and what the coach can do about them. Absent without any. */
export function UncoveredSessionsBlock({ clientId, onIssue }: UncoveredSessionsBlockProps) {
  const books = useAppSlices(SLICES);
  const { clients, activeContracts } = books;
  const today = useToday();
  // The same payer goes into the grouping and into whyNoPackage, so the explanation looks at the
  // same family's packages as the search did.
  const payerId = familyPayerIdOf(clients, clientId);

  // Called for groups that no package fits, and the order of the tests matters. An active package
  // with sessions left can then only have missed the dates; failing that, any with sessions left
  // is described as paused. Packages without sessions left come next, and no package at all comes
  // last.
  function whyNoPackage(): string {
    const withSessions = contractsWithSessionsLeft(clientId, activeContracts, payerId);
    if (withSessions.some(({ status }) => status === 'active')) {
      return 'Срок пакета к тому времени вышел — оформите новый и спишите тренировки с него.';
    }
    if (withSessions.length > 0) return 'Пакет на паузе — возобновите его и спишите тренировки с него.';
    return activeContractsForClient(clientId, activeContracts, payerId).length > 0
      ? 'Занятия в пакетах закончились — оформите новый пакет и спишите тренировки с него.'
      : 'Пакета нет — оформите его и спишите тренировки с него.';
  }

  return unsettledGroups(clientId, today, books, payerId).map((group) => {
    const { contracts, isOld } = group;
    // Built from age and package ids, such as «false,a,b», or just «true» for an old group without
    // packages. When the fitting packages change, React mounts the notice anew and an open
    // confirmation is dropped.
    const key = [isOld, ...contracts.map(({ id }) => id)].join();
    if (contracts.length > 0) return <ChargeableSessions key={key} group={group} clients={clients} today={today} />;
    return (
      <Notice
        key={key}
        name="unpaid-without-package"
        group={group}
        today={today}
        lack="без оплаты"
        why={whyNoPackage()}
      >
        {onIssue && (
          <Button size="sm" data-testid={testIdOf('unpaid-without-package', isOld, 'issue')} onClick={() => onIssue()}>
            Новый блок
          </Button>
        )}
      </Notice>
    );
  });
}

interface ChargeableSessionsProps {
  readonly group: UnsettledGroup;
  readonly clients: readonly Client[];
  readonly today: LocalDate;
}

function ChargeableSessions({ group, clients, today }: ChargeableSessionsProps) {
  const { contracts, sessions, isOld } = group;
  const { debitUncoveredSessions } = useAppActions();
  const [confirming, setConfirming] = useState(false);
  // The second element only tells one package from several. The parent renders this component for
  // groups with at least one package, so the other branch below means a real choice.
  const [contract, another] = contracts;
  const close = () => setConfirming(false);
  // The confirmation and its warning speak of units, which sessionUnits works out per session,
  // rather than of the number of sessions.
  const units = sumOf(sessions, sessionUnits);
  return (
    <Notice name="uncovered-sessions" group={group} today={today} lack="без списания" why={whyNotCharged(group)}>
      <Button
        size="sm"
        data-testid={testIdOf('uncovered-sessions', isOld, 'debit')}
        onClick={() => setConfirming(true)}
      >
        Списать с пакета
      </Button>
      {contract && !another ? (
        <ConfirmModal
          open={confirming}
          title="Списать с пакета?"
          message={`С пакета «${contract.variantName}» спишется ${formatSessionCount(units)} за тренировки: ${isOld ? rangeOf(sessions, today) : daysOf(sessions)}.`}
          warning={beyondText(contract, units)}
          confirmLabel="Списать"
          onCancel={close}
          onConfirm={() => {
            close();
            debitUncoveredSessions(
              sessions.map(({ id }) => id),
              contract.id,
            );
          }}
        />
      ) : (
        <DebitChoice open={confirming} {...group} clients={clients} onClose={close} />
      )}
    </Notice>
  );
}

/**
 * Picks the reason by the first test that holds: a session already bears a package id, then all
 * sessions precede all the packages, then the general wording. The verbs agree with the number of
 * sessions, «попала» for 1 and «попали» for 5.
 */
function whyNotCharged({ contracts, sessions }: UnsettledGroup): string {
  const agreeing = (one: string, several: string) => pickPluralRu(sessions.length, one, several, several);
  const notEarned = `в «Заработано» не ${agreeing('попала', 'попали')}.`;
  if (sessions.some(({ contractId }) => contractId)) {
    return `${agreeing('Записана', 'Записаны')} на закрытый пакет — ${notEarned}`;
  }
  // The comparison is strict, so a session on the package's first day doesn't count as before it.
  // One session on or after the start of one package is enough to give the general wording.
  const wasBefore = (it: Contract) => sessions.every(({ date }) => date < contractStartDate(it));
  return contracts.every(wasBefore)
    ? `${agreeing('Прошла', 'Прошли')}, когда пакета не было.`
    : `Ни с какого пакета не ${agreeing('списана', 'списаны')} — ${notEarned}`;
}

/** Years without a package would make a debt that nobody has in mind. */
function beyondText({ sessionsLeft }: Contract, units: number): string | null {
  // With 5 units and 2 sessions left, 3 go beyond the package. A balance already below zero counts
  // as zero: at -1 the answer is 5, not 6, because the earlier overrun isn't part of this charge.
  const beyond = units - Math.max(0, sessionsLeft);
  return beyond > 0 ? `Сверх пакета пройдёт ${formatSessionCount(beyond)}.` : null;
}

interface NoticeProps {
  readonly name: string;
  readonly group: UnsettledGroup;
  readonly today: LocalDate;
  readonly lack: string;
  readonly why: string;
  readonly children: ReactNode;
}

function Notice({ name, group: { sessions, isOld }, today, lack, why, children }: NoticeProps) {
  const { leaveUncharged } = useAppActions();
  const [confirming, setConfirming] = useState(false);
  const count = formatTrainingCount(sessions.length);
  const skip = () => leaveUncharged(sessions.map(({ id }) => id));

  // Recent sessions are named in the sentence and skipped at one press. Old ones get the list by
  // month instead, and the press only opens the confirmation.
  return (
    <Callout tone={isOld ? 'info' : 'warning'} testId={testIdOf(name, isOld)}>
      <div className="stack stack--tight">
        <p>
          <b>{count}</b> {phrase(isOld ? `${lack}. ${why}` : `${lack}: ${daysOf(sessions)}. ${why}`)}
        </p>
        {isOld && <DaysByMonth sessions={sessions} today={today} />}
        <div className="row row--wrap">
          <Button
            variant="secondary"
            size="sm"
            data-testid={testIdOf(name, isOld, 'skip')}
            onClick={() => (isOld ? setConfirming(true) : skip())}
          >
            Не списывать
          </Button>
          {children}
        </div>
      </div>
      <ConfirmModal
        open={confirming}
        title="Не списывать старые тренировки?"
        message={`${count} ${lack}: ${rangeOf(sessions, today)}. Карточка о них больше не напомнит.`}
        confirmLabel="Не списывать"
        variant="danger"
        onCancel={() => setConfirming(false)}
        onConfirm={skip}
      />
    </Callout>
  );
}

/** «дек 2025  3, 7, 11»: a year of sessions takes a dozen lines. */
function DaysByMonth({ sessions, today }: { readonly sessions: readonly Session[]; readonly today: LocalDate }) {
  // The set drops repeated dates, so a day with two sessions appears once. The first seven
  // characters are the year and month: 2025-12-03 and 2025-12-07 both fall under 2025-12 and give
  // «3, 7».
  const months = groupBy([...new Set(sessions.map(({ date }) => date))], (date) => date.slice(0, 7));
  // The year is added only where it differs from today's: in January 2026, December gets « 2025»
  // and January gets nothing.
  const year = (month: string) => (month.slice(0, 4) === today.slice(0, 4) ? '' : ` ${month.slice(0, 4)}`);
  return (
    <dl className="days-by-month small muted">
      {Array.from(months, ([month, dates]) => (
        <Fragment key={month}>
          <dt>{formatDateRu(`${month}-01`, 'month') + year(month)}</dt>
          <dd>{dates.map((date) => splitLocalDate(date).day).join(', ')}</dd>
        </Fragment>
      ))}
    </dl>
  );
}

function testIdOf(name: string, isOld: boolean, part?: string): string {
  // Filtering removes an absent part, so no hyphen is left at the end: an old group gives
  // «old-uncovered-sessions», and with a part «old-uncovered-sessions-debit».
  return [isOld ? `old-${name}` : name, part].filter(Boolean).join('-');
}

function daysOf(sessions: readonly Session[]): string {
  // Unlike the list by month, this keeps repeats, so two sessions on one day name it twice.
  return sessions.map(({ date }) => formatDayMonth(date)).join(', ');
}

function rangeOf(sessions: readonly Session[], today: LocalDate): string {
  // Takes the first and last elements as the ends of the range, so the sessions have to come in
  // date order. An empty list would fall back to today for both ends.
  return formatDateRange(sessions[0]?.date ?? today, sessions.at(-1)?.date ?? today, today);
}
