import { type ReactNode, useState } from 'react';
import { sumOf } from '@/core/arithmetic';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatSessionCount, formatTrainingCount, pickPluralRu } from '@/core/text/plural';
import { clientUncoveredSessions, uncoveredSessionsForCurrentContract } from '@/model/money/charges/uncoveredSessions';
import { contractStartDate } from '@/model/money/contracts/contractIndex';
import { sessionUnits } from '@/model/money/sessionUnits';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { phrase } from '@/ui/controls/Phrase';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Callout } from '@/ui/notices/Callout';
import { DebitChoice } from './DebitChoice';

const SLICES = ['clients', 'sessions', 'activeContracts', 'contractEvents', 'serviceVariants'] as const;

interface UncoveredSessionsBlockProps {
  readonly clientId: string;
  readonly onIssue?: (() => void) | undefined;
}

/** Held sessions that no package has paid for, and what the coach can do about them. Absent without any. */
export function UncoveredSessionsBlock({ clientId, onIssue }: UncoveredSessionsBlockProps) {
  const books = useAppSlices(SLICES);
  const today = useToday();
  const { debitUncoveredSessions } = useAppActions();
  const [confirming, setConfirming] = useState(false);
  const payerId = familyPayerIdOf(books.clients, clientId);
  const found = uncoveredSessionsForCurrentContract(clientId, books, payerId);

  if (!found) {
    const unpaid = clientUncoveredSessions(clientId, today, books, payerId);
    if (unpaid.length === 0) return null;
    return (
      <Notice
        name="unpaid-without-package"
        sessions={unpaid}
        text={`без оплаты: ${daysOf(unpaid)}. Пакета нет — оформите его и спишите тренировки с него.`}
      >
        {onIssue && (
          <Button size="sm" data-testid="unpaid-without-package-issue" onClick={() => onIssue()}>
            Новый блок
          </Button>
        )}
      </Notice>
    );
  }

  const { contracts, sessions } = found;
  const [contract, another] = contracts;
  const close = () => setConfirming(false);
  const agreeing = (one: string, several: string) => pickPluralRu(sessions.length, one, several, several);
  const notEarned = `в «Заработано» не ${agreeing('попала', 'попали')}.`;
  const wasBefore = (it: Contract) => sessions.every(({ date }) => date < contractStartDate(it));
  const notCharged = contracts.every(wasBefore)
    ? `${agreeing('Проведена', 'Проведены')}, когда пакета не было.`
    : `Ни с какого пакета не ${agreeing('списана', 'списаны')} — ${notEarned}`;
  const why = sessions.some(({ contractId }) => contractId)
    ? `${agreeing('Записана', 'Записаны')} на закрытый пакет — ${notEarned}`
    : notCharged;
  return (
    <Notice name="uncovered-sessions" sessions={sessions} text={`без списания: ${daysOf(sessions)}. ${why}`}>
      <Button size="sm" data-testid="uncovered-sessions-debit" onClick={() => setConfirming(true)}>
        Списать с пакета
      </Button>
      {contract && !another ? (
        <ConfirmModal
          open={confirming}
          title="Списать с пакета?"
          message={`С пакета «${contract.variantName}» спишется ${formatSessionCount(sumOf(sessions, sessionUnits))} за тренировки: ${daysOf(sessions)}.`}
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
        <DebitChoice open={confirming} {...found} clients={books.clients} onClose={close} />
      )}
    </Notice>
  );
}

interface NoticeProps {
  readonly name: string;
  readonly sessions: readonly Session[];
  readonly text: string;
  readonly children: ReactNode;
}

function Notice({ name, sessions, text, children }: NoticeProps) {
  const { updateSession } = useAppActions();
  function leaveUncharged() {
    for (const session of sessions) updateSession({ ...session, contractId: null });
  }
  return (
    <Callout tone="warning" testId={name}>
      <div className="stack stack--tight">
        <p>
          <b>{formatTrainingCount(sessions.length)}</b> {phrase(text)}
        </p>
        <div className="row row--wrap">
          <Button variant="secondary" size="sm" data-testid={`${name}-skip`} onClick={leaveUncharged}>
            Не списывать
          </Button>
          {children}
        </div>
      </div>
    </Callout>
  );
}

function daysOf(sessions: readonly Session[]): string {
  return sessions.map(({ date }) => formatDayMonth(date)).join(', ');
}
