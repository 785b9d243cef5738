/*
 * Lets the coach edit the rules of one client in the same tile grid that takes any policy. The
 * store holds the template and the client's override; the two are combined into `policy`, which
 * feeds the tiles and the number fields. A toggle or a typed number goes through `change`, which
 * writes an override to the store, and the selectors then bring the new policy back. There is no
 * draft, so the closing button has nothing to save.
 */
import { nowInstant } from '@/core/dates/instant';
import { type Patch, patched } from '@/core/fields';
import type { Client } from '@/model/records/client';
import type { ClientPolicyOverride } from '@/model/records/regulation';
import { toggleClause } from '@/model/regulation/clauseEditing';
import { effectiveClientPolicy, findClientPolicyOverride } from '@/model/regulation/effectivePolicy';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { FormFooter } from '@/ui/forms/FormFooter';
import { useToast } from '@/ui/notices/ToastProvider';
import { clauseNumberFields } from './ClauseNumberFields';
import { ClauseTileGrid } from './ClauseTileGrid';

interface ClientRegulationSheetProps {
  readonly open: boolean;
  readonly client: Pick<Client, 'id' | 'name'>;
  readonly onClose: () => void;
}

/** One client's own rules in place of the coach's template. Every change is stored at once. */
export function ClientRegulationSheet({ open, client, onClose }: ClientRegulationSheetProps) {
  const regulation = useAppSelector((state) => state.regulation);
  // Undefined until the client has rules of his own; the reset button shows only while there is an
  // override.
  const override = useAppSelector((state) => findClientPolicyOverride(state.clientPolicyOverrides, client.id));
  const { setClientPolicyOverride, removeClientPolicyOverride } = useAppActions();
  const { showToast } = useToast();
  const policy = effectiveClientPolicy(regulation, override);

  /** The first change copies the template's present values: from then on they no longer follow it. */
  function change(fields: Patch<ClientPolicyOverride>) {
    // Spreading an undefined override adds nothing, so the same line serves the first change and
    // later ones. The client id and the time come last, so each change renews the time.
    const base: ClientPolicyOverride = { ...override, clientId: client.id, overriddenAt: nowInstant() };
    // `fields` is spread last, so the edit wins over the copied values. With 14 days and 2 times
    // in force, a change of the days to 7 hands over 7 and 2. Null stands for no number in the
    // policy and goes in as undefined.
    setClientPolicyOverride(
      patched(base, {
        enabledClauses: policy.enabledClauses,
        clientPauseMaxDays: policy.clientPauseMaxDays ?? undefined,
        clientPauseMaxTimesPerPackage: policy.clientPauseMaxTimesPerPackage ?? undefined,
        packageExpiryGraceDays: policy.packageExpiryGraceDays ?? undefined,
        ...fields,
      }),
    );
  }

  // Removes the whole override, not single fields, so the toggles and the numbers go back
  // together. The sheet closes at once without asking.
  function reset() {
    removeClientPolicyOverride(client.id);
    showToast('Индивидуальные условия сброшены');
    onClose();
  }

  return (
    <Modal open={open} title={`Регламент клиента — ${client.name}`} onClose={onClose}>
      <div className="stack" data-testid="client-regulation-sheet">
        <p className="small muted">
          По умолчанию у клиента условия тренера. Изменения здесь касаются только этого клиента.
        </p>
        <ClauseTileGrid
          policy={policy}
          onToggle={(code, on) => change(toggleClause(policy, code, on))}
          renderParams={(code) =>
            clauseNumberFields(code, policy, (field, value) => change({ [field]: value ?? undefined }))
          }
        />
        {override && (
          <Button variant="ghost" onClick={reset}>
            Сбросить к шаблону тренера
          </Button>
        )}
        <FormFooter>
          <Button onClick={() => onClose()}>Готово</Button>
        </FormFooter>
      </div>
    </Modal>
  );
}
