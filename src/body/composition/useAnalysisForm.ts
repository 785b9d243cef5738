/*
 * Keeps the draft of the analysis form in step with the file attached to it. Typed changes enter
 * through `edit`; a picked file enters through `attach`, which checks it, has it read and merges
 * the result into the draft. `autoFilled` stays beside the draft because each merge needs both,
 * and `missing` shrinks as its fields are edited.
 */
import { useRef, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { todayLocalDate } from '@/core/dates/localDate';
import { isAnalysisPhoto, validateAnalysisFile } from '@/model/body/analysisFiles';
import {
  type AnalysisField,
  type AutoFill,
  type BodyAnalysisDraft,
  bodyAnalysisDraft,
  mergeParsedBodyComposition,
} from '@/model/body/analysisForm';
import { type AnalysisReading, EMPTY_READING, readFailureReason } from '@/model/body/reading/analysisReading';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import { readAnalysisFile } from './reading/readAnalysisFile';

export type ReadingState =
  | { readonly state: 'reading' }
  | { readonly state: 'done'; readonly fields: number; readonly segments: number }
  | { readonly state: 'failed'; readonly reason: string };

/** What has become of the last file that was picked. */
export type Attachment =
  | { readonly kind: 'none' }
  | { readonly kind: 'refused'; readonly reason: string }
  | { readonly kind: 'pdf' | 'photo'; readonly file: File; readonly reading: ReadingState };

/** The texts of the analysis form, and the sheet that fills them in. */
export function useAnalysisForm(editing: BodyCompositionAnalysis | null | undefined) {
  // A ref, so that `attach` uses the token of the moment the file is picked, not that of an
  // earlier render.
  const auth = useAuthSessionRef();
  const [form, setForm] = useState((): AutoFill => {
    const draft = bodyAnalysisDraft(editing, todayLocalDate());
    // Today is only a guess at the date of a new analysis: the sheet's own date replaces it.
    return { draft, autoFilled: editing ? {} : { measuredOn: draft.measuredOn }, missing: [] };
  });
  const [attachment, setAttachment] = useState<Attachment>({ kind: 'none' });
  // The number of the latest pick. A ref is shared by closures of all renders, which the
  // comparison in `attach` relies on.
  const newestReading = useRef(0);

  // `change` receives the draft from the updater, so two edits in a row build on each other.
  // `autoFilled` is left alone: it still holds what was filled in, not what was typed.
  function edit(field: AnalysisField, change: (draft: BodyAnalysisDraft) => Partial<BodyAnalysisDraft>) {
    setForm(({ draft, autoFilled, missing }) => ({
      draft: { ...draft, ...change(draft) },
      autoFilled,
      missing: missing.filter((other) => other !== field),
    }));
  }

  async function attach(file: File) {
    // Counted before the check, so a refused file also makes an earlier reading out of date.
    const number = ++newestReading.current;
    const isPhoto = isAnalysisPhoto(file);
    const refusal = isPhoto ? file.size === 0 && 'Файл пустой' : validateAnalysisFile(file);
    if (refusal) {
      setAttachment({ kind: 'refused', reason: refusal });
      setForm((now) => ({ ...now, missing: [] }));
      return;
    }
    const kind = isPhoto ? 'photo' : 'pdf';
    setAttachment({ kind, file, reading: { state: 'reading' } });
    // Both outcomes take one shape, so this await does not throw: a failure becomes an empty
    // reading plus an `Error`, wrapped if something else was thrown.
    const { sheet, error } = await readAnalysisFile(file, isPhoto, auth.current.accessToken).then(
      (read) => ({ sheet: read, error: null }),
      (failure: unknown) => ({
        sheet: EMPTY_READING,
        error: failure instanceof Error ? failure : new Error(String(failure)),
      }),
    );
    // If file 1 is still being read when file 2 is picked, the counter is 2 and the late result of
    // file 1 is dropped; otherwise it would replace the newer attachment.
    if (number !== newestReading.current) return;
    const reading = outcomeOf(sheet, isPhoto, error);
    setAttachment({ kind, file, reading });
    setForm(({ draft, autoFilled }) =>
      reading.state === 'done'
        ? mergeParsedBodyComposition(draft, autoFilled, sheet)
        : { ...mergeParsedBodyComposition(draft, autoFilled, EMPTY_READING), missing: [] },
    );
  }

  return { draft: form.draft, missing: form.missing, attachment, edit, attach };
}

export type AnalysisForm = ReturnType<typeof useAnalysisForm>;

function outcomeOf(sheet: AnalysisReading, isPhoto: boolean, error: Error | null): ReadingState {
  const fields = sheet.recognized.length;
  const segments = Object.keys(sheet.segments ?? {}).length;
  // One segment is enough: 0 fields and 1 segment count as done. A file that was read without an
  // error but gave neither is a failure too.
  if (fields + segments > 0) return { state: 'done', fields, segments };
  return { state: 'failed', reason: readFailureReason(sheet, isPhoto, error) };
}
