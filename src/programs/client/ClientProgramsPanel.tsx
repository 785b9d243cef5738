/*
 * Shows a coach the programs one client has bought and the programs handed to him, with the
 * buttons that undo either. Records come in as props and are joined to the program list by id, and
 * every change leaves through a callback. The refund and take-back buttons only put a record into
 * a sheet; a dialog at the bottom then asks, and its confirm button makes the call. Refunding and
 * enabling self workouts are promises run through useSaving, which supplies the disabled state and
 * the error text, while replacing and unassigning are plain calls. For an archived client the rows
 * stay but their buttons go.
 */
import { formatDayMonth } from '@/core/dates/dateTexts';
import { toLocalDateFromIso } from '@/core/dates/localDate';
import { formatRubleAmount } from '@/model/money/amounts';
import { formatDayCount } from '@/model/programs/programSettings';
import type { ProgramPurchase } from '@/model/records/payment';
import type { Program, ProgramAssignment } from '@/model/records/program';
import { byId } from '@/model/slices/sliceIndex';
import { Button } from '@/ui/controls/Button';
import { RowText } from '@/ui/controls/ListRow';
import { PairTag } from '@/ui/controls/PairTag';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { useSaving } from '@/ui/forms/useSaving';
import { Callout } from '@/ui/notices/Callout';
import './ClientProgramsPanel.css';

interface ClientProgramsPanelProps {
  /** Of this client. */
  readonly assignments: readonly ProgramAssignment[];
  /** His active purchases. */
  readonly bought: readonly ProgramPurchase[];
  /**
   * The lookup table for both lists. A purchase whose program isn't in it still gets a row, but an
   * assignment in the same position is left out.
   */
  readonly programs: readonly Program[];
  /**
   * While this is false and at least one program is given, the hint with the enabling button
   * shows. Once it turns true, a leftover error of that button is hidden too.
   */
  readonly selfWorkouts: boolean;
  readonly archived: boolean;
  /**
   * Takes the assignment's id, not the program's, and so does onUnassign.
   */
  readonly onReplace: (assignmentId: string) => void;
  readonly onUnassign: (assignmentId: string) => void;
  /**
   * Takes the purchase's id. The promise goes to useSaving, so its progress and failure are shown
   * under the list of purchases.
   */
  readonly onRefund: (purchaseId: string) => Promise<void>;
  readonly onEnableSelfWorkouts: () => Promise<void>;
}

/** The programs that a client has bought and those that the coach gave him. */
export function ClientProgramsPanel(props: ClientProgramsPanelProps) {
  const { assignments, bought, selfWorkouts, archived } = props;
  const programs = byId(props.programs);
  // Joins and filters in one pass: an assignment without a program yields an empty array and
  // disappears. With a1 pointing to p1 and a2 to p9, and only p1 in the map, `given` holds just
  // a1. The conditions below count `given`, not `assignments`, so a client with only a2 and no
  // purchases gets the empty text instead of an empty list.
  const given = assignments.flatMap(({ id, programId }) => {
    const program = programs.get(programId);
    // The id kept here belongs to the assignment, which the callbacks need. Comparisons with
    // purchases use program.id instead.
    return program ? { id, program } : [];
  });
  // A sheet gives out a record and a separate open flag: the dialog below is mounted on the first
  // and shown by the second.
  const refundAsk = useRecordSheet<ProgramPurchase>();
  const takeBackAsk = useRecordSheet<{ id: string; program: Program }>();
  // One saving state serves the whole list, so a running refund disables the button in each row,
  // not only in the one that was clicked.
  const refund = useSaving('Не удалось вернуть — проверьте связь и нажмите «Вернуть» ещё раз.', bought);
  // Kept apart from the refund's state, so each failure appears in its own callout next to what
  // caused it.
  const enabling = useSaving('Не удалось включить — проверьте связь и нажмите «Включить» ещё раз.');
  // A program can be both bought and given, and each question has to tell what the other record
  // means for the client. If p1 is in both lists, the refund question says that he keeps it as
  // given, and the take-back question says that he keeps it as bought. Only when the other record
  // is absent does the text say that the program disappears.
  const refunded = refundAsk.record;
  const takenBack = takeBackAsk.record;

  // The blocks depend on the two lengths. One purchase and no assignments gives the first list
  // alone; none of either gives the empty text. The self workouts hint looks at `given` only, so a
  // client who has just bought programs doesn't get it.
  return (
    <>
      {bought.length > 0 && (
        <ul className="client-programs__list" data-testid="client-programs-bought">
          {bought.map((purchase) => {
            // A purchase may lack a programId while the map needs a string key, hence the
            // fallback. If no program is found, the title comes from the name stored in the
            // purchase.
            const program = programs.get(purchase.programId ?? '');
            // The purchase keeps a name but no day count is read from it, so for a missing program
            // this text takes the count's place in the note.
            const days = program ? formatDayCount(program.days.length) : 'Программа удалена';
            const date = formatDayMonth(toLocalDateFromIso(purchase.createdAt));
            return (
              <li key={purchase.id} data-testid="client-program-bought">
                <div className="client-programs__text">
                  <RowText title={program?.name ?? purchase.programName} note={`${days} · куплена ${date}`} />
                  <p className="client-programs__purchase row">
                    <PairTag tone="green" icon="package" testId="client-program-bought-tag">
                      Купил клиент
                    </PairTag>
                    <b data-testid="client-program-bought-price">{formatRubleAmount(purchase.price)}</b>
                  </p>
                </div>
                {!archived && (
                  <Button
                    variant="secondary"
                    size="sm"
                    disabled={refund.saving}
                    data-testid="client-program-refund"
                    onClick={() => refundAsk.show(purchase)}
                  >
                    Вернуть
                  </Button>
                )}
              </li>
            );
          })}
        </ul>
      )}
      {refund.error && (
        <Callout tone="danger" testId="client-program-refund-error">
          {refund.error}
        </Callout>
      )}
      {given.length === 0 && bought.length === 0 && (
        <p className="small muted" data-testid="client-programs-empty">
          Программ нет. Выданную клиент увидит в приложении в «Тренировках» и начнёт тренировку по любому дню.
        </p>
      )}
      {given.length > 0 && (
        <ul className="client-programs__list" data-testid="client-programs-list">
          {given.map(({ id, program }) => (
            <li key={id} data-testid="client-program-row">
              <div className="client-programs__text">
                <RowText title={program.name} note={formatDayCount(program.days.length)} />
              </div>
              {!archived && (
                <div className="row">
                  <Button
                    variant="secondary"
                    size="sm"
                    data-testid="client-program-replace"
                    onClick={() => props.onReplace(id)}
                  >
                    Сменить
                  </Button>
                  <Button
                    variant="secondary"
                    size="sm"
                    data-testid="client-program-unassign"
                    onClick={() => takeBackAsk.show({ id, program })}
                  >
                    Забрать
                  </Button>
                </div>
              )}
            </li>
          ))}
        </ul>
      )}
      {given.length > 0 && !selfWorkouts && !archived && (
        <Callout tone="warning" testId="client-programs-self-hint">
          <p>Клиент видит программы, но записать тренировку не может — у него выключено «Составляет тренировки сам».</p>
          <Button
            variant="link"
            className="client-programs__enable"
            disabled={enabling.saving}
            data-testid="client-programs-enable-self"
            onClick={() => enabling.save(props.onEnableSelfWorkouts)}
          >
            Включить
          </Button>
        </Callout>
      )}
      {enabling.error && !selfWorkouts && (
        <Callout tone="danger" testId="client-programs-enable-error">
          {enabling.error}
        </Callout>
      )}

      {refunded && (
        <ConfirmModal
          open={refundAsk.open}
          variant="danger"
          title={`Вернуть ${formatRubleAmount(refunded.price)} на счёт?`}
          message={
            given.some(({ program }) => program.id === refunded.programId)
              ? `${formatRubleAmount(refunded.price)} вернутся на счёт клиента. «${refunded.programName}» у него останется: вы её ему выдали.`
              : `«${refunded.programName}» пропадёт у клиента, ${formatRubleAmount(refunded.price)} вернутся на его счёт. ${WORKOUTS_STAY}`
          }
          confirmLabel="Вернуть"
          onCancel={refundAsk.close}
          onConfirm={() => {
            // The dialog closes before the refund starts, so a failure is shown in the callout
            // under the list and the coach can press the row's button again.
            refundAsk.close();
            // `refunded` was captured by this render, so closing the sheet first doesn't change
            // which purchase is refunded. Nothing awaits the promise here; its outcome is read
            // from `refund`.
            void refund.save(() => props.onRefund(refunded.id));
          }}
        />
      )}
      {takenBack && (
        <ConfirmModal
          open={takeBackAsk.open}
          variant="danger"
          title="Забрать программу?"
          message={
            bought.some(({ programId }) => programId === takenBack.program.id)
              ? `«${takenBack.program.name}» останется у клиента как купленная.`
              : `«${takenBack.program.name}» пропадёт у клиента. ${WORKOUTS_STAY}`
          }
          confirmLabel="Забрать"
          onCancel={takeBackAsk.close}
          onConfirm={() => {
            // There is no promise to follow here, so closing and calling are all that happens. The
            // id is the assignment's, so a purchase of the same program isn't what gets removed.
            takeBackAsk.close();
            props.onUnassign(takenBack.id);
          }}
        />
      )}
    </>
  );
}

/**
 * Used by both questions, in the branches where the client loses the program. It may stand below
 * the component because the component's body runs only after the module has been evaluated.
 */
const WORKOUTS_STAY = 'Тренировки, которые он уже записал, останутся.';
