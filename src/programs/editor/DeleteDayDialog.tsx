/*
 * Asks before a day of a program is deleted, or refuses if the program has buyers and this is its
 * only day. It reads the store to find out who bought the program and which plans would be lost,
 * and leaves the deletion itself to the parent. The refusal passes onClose to both of its buttons,
 * so onConfirm can't be reached from there.
 */
import { listOfNames } from '@/core/text/listOfNames';
import { formatExerciseCount } from '@/core/text/plural';
import { programBuyerIds } from '@/model/money/shop/programOffers';
import { lostSessionPlansText } from '@/model/programs/lostSessionPlans';
import type { Program, ProgramDay } from '@/model/records/program';
import { useAppSlices } from '@/state/store/storeHooks';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';

interface DeleteDayDialogProps {
  readonly open: boolean;
  readonly program: Program;
  /**
   * The day being asked about, which may already be gone from `program.days` while the dialog
   * closes.
   */
  readonly day: ProgramDay;
  readonly onConfirm: () => void;
  readonly onClose: () => void;
}

/**
 * Defined outside the component, so the hook gets the same array on each render.
 */
const SLICES = ['clients', 'programPurchases', 'sessions', 'exerciseExecutions'] as const;

/** Clients who have bought the program lose the day too, so its last one stays. */
export function DeleteDayDialog({ open, program, day, onConfirm, onClose }: DeleteDayDialogProps) {
  const books = useAppSlices(SLICES);
  const { clients, programPurchases } = books;
  // The refusal counts these ids, not names. A buyer who isn't among `clients` is missing from the
  // listed names but still blocks the deletion.
  const buyerIds = programBuyerIds(programPurchases, program.id);
  const buyers = listOfNames(clients.filter(({ id }) => buyerIds.has(id)).map(({ name }) => name));

  // Not the number of days: it falls while the question about another day is still fading away.
  const isLast = program.days.every(({ id }) => id === day.id);
  // Say d1 is deleted from d1 and d2. The list is then just d2, `every` compares it with d1 and
  // gives false, and the fading dialog keeps its question. A test for one remaining day would
  // switch it to the refusal.
  if (buyerIds.size > 0 && isLast) {
    return (
      <ConfirmModal
        open={open}
        title="Удалить нельзя — программу купили"
        message={`Программу купили: ${buyers}. «${day.name}» — её единственный день: без него у купивших ничего не останется.`}
        warning="Чтобы заменить день, сначала добавьте новый."
        confirmLabel="Понятно"
        onCancel={onClose}
        onConfirm={onClose}
      />
    );
  }

  // Parts that don't apply are falsy and are filtered out before joining. For a day with three
  // exercises, no buyers and no lost plans, only the sentence about the exercises is left.
  const warnings = [
    buyerIds.size > 0 && `Программу купили: ${buyers}. День пропадёт и у купивших.`,
    day.exercises.length > 0 && `В дне ${formatExerciseCount(day.exercises.length)}. Все упражнения будут удалены.`,
    lostSessionPlansText([day], books),
  ];
  return (
    <ConfirmModal
      open={open}
      variant="danger"
      title="Удалить день?"
      message={`День «${day.name}» будет удалён. Это действие нельзя отменить.`}
      warning={warnings.filter(Boolean).join(' ')}
      confirmLabel="Удалить день"
      onCancel={onClose}
      onConfirm={onConfirm}
    />
  );
}
