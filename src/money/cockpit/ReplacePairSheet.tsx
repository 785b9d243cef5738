/*
 * Lets the coach name the second member of a pair's package or swap the present one for another
 * client. The contract passed in decides between the two wordings, while the local choice drives
 * the clash message and the submit button. From the contract and the app state it works out which
 * future sessions change hands and tries them against the chosen client's own sessions. The change
 * itself is left to the replacePairMember action.
 */
import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { sortedByName } from '@/core/text/sortedByName';
import { plannedOnPackagesOfKind } from '@/model/money/charges/plannedCharges';
import { pairMemberCandidates, partnerFutureSessionsOnContract } from '@/model/money/sharing/pairSessions';
import type { Session } from '@/model/records/session';
import { ownSessionThen } from '@/model/schedule/overlaps/takenTime';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppState } from '@/state/store/storeHooks';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';
import type { ContractSheetProps } from './contractParts';

export function ReplacePairSheet({ open, contract, onClose }: ContractSheetProps) {
  const state = useAppState();
  const { clients } = state;
  const { replacePairMember } = useAppActions();
  const [chosenId, setChosenId] = useState('');
  // An absent id becomes an empty string so that the lookup has a key. The partner may also be
  // undefined for an id that isn't among the clients; the label then falls back to «второй
  // участник», and isFirst stays false because it looks at the contract alone.
  const partner = byId(clients).get(contract.pairClientId ?? '');
  const isFirst = contract.pairClientId === undefined;
  const moving = partnerFutureSessionsOnContract(contract, plannedOnPackagesOfKind(contract, state), useToday());
  // Each moving session is tried with the chosen client in place of the present member. The spread
  // makes a copy, so the sessions in the state stay as they are.
  const taken = moving.filter((session) => ownSessionThen({ ...session, clientId: chosenId }, state));
  const takenText = taken.length > 0 ? `У клиента уже есть тренировка в это время: ${timesOf(taken)}` : null;

  function replace() {
    // Closing first doesn't lose the choice: contract.id and chosenId are the values that this
    // render captured.
    onClose();
    replacePairMember(contract.id, chosenId);
  }

  return (
    <Modal open={open} title={isFirst ? 'Указать участника' : 'Заменить участника'} onClose={onClose}>
      <Form
        testId="contract-replace-sheet"
        submitLabel={isFirst ? 'Сохранить' : 'Заменить'}
        submitTestId="pair-replace-confirm"
        submitDisabled={!chosenId}
        onSubmit={replace}
        onCancel={onClose}
      >
        <FormField
          problem={takenText}
          error={takenText}
          label={
            isFirst
              ? 'Кто занимается в паре с клиентом?'
              : `Сейчас в паре ${partner?.name ?? 'второй участник'}. Кто занимается вместо ${partner?.gender === 'female' ? 'неё' : 'него'}?`
          }
        >
          <Select
            fullWidth
            data-testid="pair-replace-select"
            value={chosenId}
            onChange={({ target }) => setChosenId(target.value)}
          >
            <option value="">Выберите клиента</option>
            {sortedByName(pairMemberCandidates(contract, clients)).map(({ id, name }) => (
              <option key={id} value={id}>
                {name}
              </option>
            ))}
          </Select>
        </FormField>
        {!isFirst && (
          <p className="small muted" data-testid="pair-replace-transfer">
            {moving.length > 0
              ? `Перейдут к новому участнику: ${timesOf(moving)}`
              : 'Запланированных тренировок у прежнего участника нет — переносить нечего.'}
          </p>
        )}
      </Form>
    </Modal>
  );
}

function timesOf(sessions: readonly Session[]): string {
  return sessions.map(({ date, time }) => `${formatDayMonth(date)} · ${time}`).join(', ');
}
