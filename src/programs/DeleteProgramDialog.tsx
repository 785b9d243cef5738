/*
 * Asks before a program is deleted, or explains why it cannot be. The purchases decide which of
 * two dialogs is shown: with a buyer, the confirm button at most takes the program off sale;
 * without one, it deletes, after a warning about what clients and planned sessions lose.
 */
import { formatClientCount } from '@/core/text/plural';
import { clientsDativeWord } from '@/model/announcements/audience';
import { programBuyerIds } from '@/model/money/shop/programOffers';
import { lostSessionPlansText } from '@/model/programs/lostSessionPlans';
import type { Program } from '@/model/records/program';
import { useAppActions, useAppSlices } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';

interface DeleteProgramDialogProps {
  readonly open: boolean;
  readonly program: Program;
  readonly onClose: () => void;
}

/**
 * Kept outside the component, so each render passes the same array. `sessions` and
 * `exerciseExecutions` are not read here but go along in `books` to `lostSessionPlansText`.
 */
const SLICES = ['clients', 'programAssignments', 'programPurchases', 'sessions', 'exerciseExecutions'] as const;

/** A program that a client has bought stays his: it can only be taken off sale. */
export function DeleteProgramDialog({ open, program, onClose }: DeleteProgramDialogProps) {
  const books = useAppSlices(SLICES);
  const { clients, programAssignments, programPurchases } = books;
  const { updateProgram, deleteProgram } = useAppActions();
  const { id, name, sale } = program;
  const buyers = programBuyerIds(programPurchases, id).size;

  if (buyers > 0) {
    return (
      <ConfirmModal
        open={open}
        title="Удалить нельзя — программу купили"
        message={`«${name}» уже куплена — ${formatClientCount(buyers)}. У купивших она остаётся, поэтому удалить её нельзя.`}
        warning={
          sale?.onSale
            ? 'Чтобы новые клиенты её не покупали, снимите её с продажи.'
            : 'С продажи она уже снята: новые клиенты её не видят.'
        }
        confirmLabel={sale?.onSale ? 'Снять с продажи' : 'Понятно'}
        onCancel={onClose}
        onConfirm={() => {
          // The spreads keep the price and the other terms of sale; only the flag changes. When
          // the program is already off sale, the button just closes.
          if (sale?.onSale) updateProgram({ ...program, sale: { ...sale, onSale: false } });
          onClose();
        }}
      />
    );
  }

  // Client ids in a set, so a client given the program twice is there once.
  const given = new Set(programAssignments.filter(({ programId }) => programId === id).map(({ clientId }) => clientId));
  // A client may be linked by his own `programId`, by an assignment or by both, and counts once
  // either way. Deleted clients are left out of the number.
  const linked = clients.filter(
    (client) => client.status !== 'deleted' && (client.programId === id || given.has(client.id)),
  ).length;
  // Either part may be absent. The empty ones are filtered out before joining, so no stray space
  // or 'false' reaches the text.
  const warnings = [
    linked > 0 &&
      `Программа назначена ${linked} ${clientsDativeWord(linked)}. После удаления она исчезнет из их профиля.`,
    lostSessionPlansText(program.days, books),
  ];
  return (
    <ConfirmModal
      open={open}
      variant="danger"
      title="Удалить программу?"
      message={`Программа «${name}» будет удалена. Это действие нельзя отменить.`}
      warning={warnings.filter(Boolean).join(' ')}
      confirmLabel="Удалить программу"
      onCancel={onClose}
      onConfirm={() => {
        deleteProgram(id);
        onClose();
      }}
    />
  );
}
