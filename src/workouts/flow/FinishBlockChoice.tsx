/*
 * Lets the coach pick the package a finished workout is charged to, or decide on no charge. The
 * options come from the contracts open for choice on the session's day: those usable by the
 * client, with the family payer taken into account, and those found through pair partners. The
 * choice lives only in this dialog; submitting hands back a copy of the session with the contract
 * set, and saving it is left to the caller.
 */
import { useState } from 'react';
import { sessionOverPackageWarning } from '@/model/money/charges/overPackageWarning';
import { contractsToChooseOnDay } from '@/model/money/packages/burntPackages';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import {
  activeContractsForClient,
  contractsWithSessionsLeft,
  pairPartnersOtherContracts,
} from '@/model/money/sharing/usableContracts';
import type { Session } from '@/model/records/session';
import { PackageSelect } from '@/money/decisions/PackageSelect';
import { useAppSlices } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import './FinishBlockChoice.css';

/**
 * Shared with WorkoutRun, so that `sessionOverPackageWarning` works on the same slices in both. A
 * calculation that needs another slice needs it added here.
 */
export const PACKAGE_SLICES = [
  'clients',
  'sessions',
  'activeContracts',
  'services',
  'serviceVariants',
  'contractEvents',
  'payments',
  'regulation',
  'clientPolicyOverrides',
] as const;
/**
 * Tells a decision against charging from the empty initial choice, which can't be submitted.
 */
const NO_CHARGE = 'none';

interface FinishBlockChoiceProps {
  readonly session: Session;
  /** With the session bound to the chosen package. */
  readonly onComplete: (session: Session) => void;
  readonly onBack: () => void;
}

/** Asks which package a workout is charged to, when the rules can't tell. */
export function FinishBlockChoice({ session, onComplete, onBack }: FinishBlockChoiceProps) {
  const books = useAppSlices(PACKAGE_SLICES);
  const { clients } = books;
  const { clientId, date } = session;
  const activeContracts = contractsToChooseOnDay(date, books);
  const [choice, setChoice] = useState('');
  const payerId = familyPayerIdOf(clients, clientId);
  const hasPaused = contractsWithSessionsLeft(clientId, activeContracts, payerId).some(
    ({ status }) => status === 'paused',
  );
  // The Set drops a contract object that both lists contain, so it isn't offered twice.
  const contracts = [
    ...new Set([
      ...activeContractsForClient(clientId, activeContracts, payerId),
      ...pairPartnersOtherContracts(clientId, activeContracts),
    ]),
  ];
  // Checked again on each render: if the chosen contract drops out of the list, the select falls
  // back to empty and submitting is disabled.
  const isValid = choice === NO_CHARGE || contracts.some(({ id }) => id === choice);
  const chosen = { ...session, contractId: choice === NO_CHARGE ? null : choice };
  // Worked out for the session as it would be handed back. It informs the coach, but doesn't block
  // submitting.
  const warning = isValid && sessionOverPackageWarning(chosen, books);

  return (
    <Modal open title="Выберите блок для списания" onClose={onBack}>
      <Form
        inline
        className="block-choice"
        submitLabel="Завершить тренировку"
        submitDisabled={!isValid}
        cancelLabel="К тренировке"
        onSubmit={() => onComplete(chosen)}
        onCancel={onBack}
      >
        <p className="muted">
          У клиента несколько направлений или прежний блок закрыт. Выберите услугу, чтобы завершить тренировку.
        </p>
        <PackageSelect
          value={isValid ? choice : ''}
          contracts={contracts}
          clients={clients}
          testId="finish-contract-select"
          onChange={setChoice}
        >
          <option value={NO_CHARGE}>Не списывать</option>
        </PackageSelect>
        {hasPaused && (
          <p className="small muted">
            Один пакет на паузе. Чтобы списать занятие с него, вернитесь к тренировке и возобновите его в карточке
            клиента.
          </p>
        )}
        {warning && (
          <p className="small muted" data-testid="contract-debt-hint">
            {warning}
          </p>
        )}
      </Form>
    </Modal>
  );
}
