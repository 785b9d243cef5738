import { useState } from 'react';
import { formatDecimalComma } from '@/core/text/numbers';
import { sessionOverPackageWarning } from '@/model/money/charges/overPackageWarning';
import { familyPayerIdOf } from '@/model/money/sharing/familyLinks';
import { activeContractsForClient, pairPartnersOtherContracts } from '@/model/money/sharing/usableContracts';
import type { Session } from '@/model/records/session';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSlices } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import './FinishBlockChoice.css';

export const PACKAGE_SLICES = ['clients', 'sessions', 'activeContracts', 'serviceVariants', 'contractEvents'] as const;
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
  const { clients, activeContracts } = books;
  const { clientId } = session;
  const [choice, setChoice] = useState('');
  const contracts = [
    ...new Set([
      ...activeContractsForClient(clientId, activeContracts, familyPayerIdOf(clients, clientId)),
      ...pairPartnersOtherContracts(clientId, activeContracts),
    ]),
  ];
  const isValid = choice === NO_CHARGE || contracts.some(({ id }) => id === choice);
  const chosen = { ...session, contractId: choice === NO_CHARGE ? null : choice };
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
        <FormField label="Списать с">
          <Select
            fullWidth
            data-testid="finish-contract-select"
            value={isValid ? choice : ''}
            onChange={(event) => setChoice(event.target.value)}
          >
            {!isValid && (
              <option value="" disabled>
                Выберите услугу
              </option>
            )}
            <option value={NO_CHARGE}>Не списывать</option>
            {contracts.map(({ id, variantName, sessionsLeft, clientId: ownerId }) => (
              <option key={id} value={id}>
                {variantName} · {formatDecimalComma(sessionsLeft)} ост. · {byId(clients).get(ownerId)?.name}
              </option>
            ))}
          </Select>
        </FormField>
        {warning && (
          <p className="small muted" data-testid="contract-debt-hint">
            {warning}
          </p>
        )}
      </Form>
    </Modal>
  );
}
