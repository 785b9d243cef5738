/*
 * Asks which of several packages pays for a group of held sessions and, for recent ones, which of
 * those sessions to charge. The dialog keeps only the open flag for itself and hands the rest to
 * the form, which holds the chosen package and the ticked ids until they go to
 * debitUncoveredSessions together.
 */
import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { useAppActions } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { Checkbox } from '@/ui/forms/Checkbox';
import { Form } from '@/ui/forms/Form';
import { PackageSelect } from './PackageSelect';

interface DebitFormProps {
  readonly sessions: readonly Session[];
  /** Settled all at once. */
  readonly isOld: boolean;
  readonly contracts: readonly Contract[];
  readonly clients: readonly Client[];
  readonly onClose: () => void;
}

/** Several packages fit, and the coach says which of them pays. */
export function DebitChoice({ open, ...form }: DebitFormProps & { readonly open: boolean }) {
  return (
    <Modal open={open} title="Списать с пакета" onClose={form.onClose}>
      <DebitForm {...form} />
    </Modal>
  );
}

/** Sessions of different kinds are charged one kind after the other. */
function DebitForm({ sessions, isOld, contracts, clients, onClose }: DebitFormProps) {
  const { debitUncoveredSessions } = useAppActions();
  const [contractId, setContractId] = useState('');
  // Starts with every session ticked, and the initialiser runs on mount only. An old group or a
  // single session shows no checkboxes, so there the whole set is charged.
  const [chosen, setChosen] = useState(() => sessions.map(({ id }) => id));

  function debit() {
    onClose();
    // Ids go in the order of ticking, not of dates: from a, b, c, clearing a and ticking it again
    // gives b, c, a.
    debitUncoveredSessions(chosen, contractId);
  }

  // Submitting needs both a package and at least one ticked session, since clearing all the
  // checkboxes is possible.
  return (
    <Form
      inline
      submitLabel="Списать"
      submitDisabled={!contractId || chosen.length === 0}
      submitTestId="debit-choice-submit"
      onSubmit={debit}
      onCancel={onClose}
    >
      <p className="muted">У клиента несколько пакетов. Выберите, с какого списать.</p>
      {!isOld &&
        sessions.length > 1 &&
        sessions.map(({ id, date, time }) => (
          <Checkbox
            key={id}
            checked={chosen.includes(id)}
            onChange={(checked) => setChosen(checked ? [...chosen, id] : chosen.filter((it) => it !== id))}
          >
            {`${formatDayMonth(date)}, ${time}`}
          </Checkbox>
        ))}
      <PackageSelect
        value={contractId}
        contracts={contracts}
        clients={clients}
        testId="debit-choice-package"
        onChange={setContractId}
      />
    </Form>
  );
}
