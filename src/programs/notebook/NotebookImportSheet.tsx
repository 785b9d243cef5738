/*
 * Takes a photographed notebook page through reading and review to saved workouts of one client. A
 * single `stage` decides what is on screen: picking starts a read, the read ends in an error or a
 * review, and a confirmed review is turned into records and added to the store. The file input
 * stays mounted in all stages, so another photo can be chosen from the review as well. A counter
 * of picks makes sure that only the latest photo may set the result.
 */
import { useRef, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { createId } from '@/core/ids/createId';
import { isAnalysisPhoto } from '@/model/body/analysisFiles';
import { notebookCandidates } from '@/model/notebook/notebookMatching';
import { buildNotebookRecords } from '@/model/notebook/notebookRecords';
import { buildNotebookReview, type KeptWorkout, type ReviewWorkout } from '@/model/notebook/notebookReview';
import { readNotebookPhoto } from '@/persistence/services/notebookPhoto';
import { useAppActions, useGetAppState } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { Modal } from '@/ui/dialogs/Modal';
import { FileChooser } from '@/ui/forms/FileChooser';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';
import { useToast } from '@/ui/notices/ToastProvider';
import { NotebookReview } from './NotebookReview';

interface NotebookImportSheetProps {
  readonly open: boolean;
  readonly clientId: string;
  readonly clientName: string;
  readonly onClose: () => void;
}

/** A client's past workouts, from a photographed page of a paper notebook. Closing drops whatever is not saved. */
export function NotebookImportSheet({ open, ...rest }: NotebookImportSheetProps) {
  // The key ties the state to one client: another id mounts a fresh import, so a page read for one
  // client cannot be saved under another.
  return (
    <Modal open={open} title="Тренировки из тетради" closeOnBackdrop={false} onClose={rest.onClose}>
      <NotebookImport key={rest.clientId} {...rest} />
    </Modal>
  );
}

/**
 * The message exists only in an error and the workouts only in a review, so the type checker
 * demands a look at `kind` before either is read.
 */
type Stage =
  | { readonly kind: 'pick' | 'reading' }
  | { readonly kind: 'error'; readonly message: string }
  | { readonly kind: 'review'; readonly workouts: readonly ReviewWorkout[] };

const NOTHING_FOUND = 'На фото не нашлось записей тренировок. Снимите страницу целиком, при хорошем свете';

function NotebookImport({ clientId, clientName, onClose }: Omit<NotebookImportSheetProps, 'open'>) {
  const auth = useAuthSessionRef();
  const getState = useGetAppState();
  const actions = useAppActions();
  const { showToast } = useToast();
  const chooser = useRef<HTMLInputElement>(null);
  // A ref rather than state, because a read that is still waiting has to see the current number,
  // not the one from its own render.
  const picks = useRef(0);
  const [stage, setStage] = useState<Stage>({ kind: 'pick' });
  // Only opens the file dialog. The stage changes once a file is picked, so cancelling the dialog
  // leaves a review as it was.
  const choosePhoto = () => chooser.current?.click();

  // Turns a file into the next stage without setting it, which leaves the decision whether the
  // result still counts to `pick`. Failures inside the try come back as an error stage instead of
  // a rejection.
  async function readPage(file: File): Promise<Stage> {
    // Turns away other files and empty ones before a request is made.
    if (!isAnalysisPhoto(file) || file.size === 0) return { kind: 'error', message: 'Нужна фотография страницы' };
    try {
      // The reader is given the names of the same candidates that the review later offers in its
      // select.
      const exerciseNames = notebookCandidates(getState().exercises).map(({ name }) => name);
      const page = await readNotebookPhoto(file, { session: auth.current, now: new Date(), exerciseNames });
      if (page.workouts.length === 0) return { kind: 'error', message: NOTHING_FOUND };
      // The state is fetched anew after the wait, so the review is built against records as they
      // are now, not as they were when reading began.
      return { kind: 'review', workouts: buildNotebookReview(page, clientId, getState()) };
    } catch (failure) {
      console.warn('notebook: страница не прочитана', failure);
      // Covers both a thrown value that is not an Error and an Error with an empty message.
      const reason = (failure instanceof Error && failure.message) || 'ошибка';
      return { kind: 'error', message: `Не удалось прочитать страницу: ${reason}` };
    }
  }

  async function pick(file: File) {
    const number = ++picks.current;
    // Also takes down a review that is on screen. This matters because NotebookReview copies its
    // workouts on mount only: passing through this stage is what makes it start afresh with the
    // next page.
    setStage({ kind: 'reading' });
    const next = await readPage(file);
    // If a second photo is picked while the first is being read, the first holds 1 and the counter
    // is at 2, so its late result is dropped.
    if (number === picks.current) setStage(next);
  }

  // All records are built before the first one is added, so an exception while building leaves the
  // store as it was. They then go in from exercises and sessions down to executions and sets, and
  // the toast counts what was built rather than what was read.
  function save(kept: readonly KeptWorkout[]) {
    const { exercises, sessions, executions, sets } = buildNotebookRecords(kept, clientId, createId);
    for (const exercise of exercises) actions.addExercise(exercise);
    actions.addSessions(sessions);
    for (const execution of executions) actions.addExerciseExecution(execution);
    for (const set of sets) actions.addWorkoutSet(set);
    showToast(`Перенесено тренировок: ${sessions.length}, подходов: ${sets.length}`);
    onClose();
  }

  return (
    <div className="stack" data-testid="notebook-import">
      <FileChooser ref={chooser} accept="image/*" testId="notebook-import-file" onPick={pick} />
      {stage.kind === 'review' ? (
        <NotebookReview initial={stage.workouts} onOtherPhoto={choosePhoto} onSave={save} />
      ) : (
        <>
          <p className="muted">
            {clientName}: сфотографируйте страницу тетради целиком. Фото нужно только для распознавания и нигде не
            хранится. Перед сохранением вы проверите каждый подход. Остаток занятий не меняется.
          </p>
          {stage.kind === 'error' && (
            <Callout tone="danger" testId="notebook-import-error">
              {stage.message}
            </Callout>
          )}
          {stage.kind === 'reading' ? (
            <Callout icon="hourglass" testId="notebook-import-reading">
              <p role="status">Читаю страницу — до пары минут…</p>
            </Callout>
          ) : (
            <Button size="lg" data-testid="notebook-import-pick" onClick={choosePhoto}>
              <Icon name="camera" size={20} />
              Выбрать фото страницы
            </Button>
          )}
        </>
      )}
    </div>
  );
}
