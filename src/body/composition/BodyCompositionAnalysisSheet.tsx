/*
 * Shows the dialog in which an analysis is entered or edited. useAnalysisForm holds the draft and
 * the attached file, and the draft is validated afresh at each render. That one result feeds both
 * the messages at the fields and the input given to `onSave`, so what is shown and what is saved
 * cannot disagree.
 */
import { saveFailureText } from '@/body/parts/failureTexts';
import type { BodyAnalysisInput } from '@/model/body/analyses';
import { validateBodyCompositionForm } from '@/model/body/analysisForm';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { FormProblem } from '@/ui/forms/FormField';
import { AnalysisFields } from './AnalysisFields';
import { AnalysisFileRow } from './AnalysisFileRow';
import { useAnalysisForm } from './useAnalysisForm';

interface BodyCompositionAnalysisSheetProps {
  readonly open: boolean;
  /**
   * Null or undefined means a new analysis; this decides the title and whether the file row is
   * told of a stored PDF.
   */
  readonly editing?: BodyCompositionAnalysis | null | undefined;
  readonly onClose: () => void;
  /** The caller stores the analysis and closes the sheet. A photo is only read, so the file is a PDF or none. */
  readonly onSave: (input: BodyAnalysisInput, file: File | null) => Promise<void>;
}

/** One analysis, typed in or read from the analyser's sheet. Give it a new `key` at each opening. */
export function BodyCompositionAnalysisSheet({ open, editing, onClose, onSave }: BodyCompositionAnalysisSheetProps) {
  const form = useAnalysisForm(editing);
  const { attachment } = form;
  // Not every kind of attachment has a `reading`, so the `in` test must come before the state is
  // looked at. While it is true, the fields and the submit button are disabled, so a half-read
  // sheet cannot be saved.
  const reading = 'reading' in attachment && attachment.reading.state === 'reading';
  // `input` exists on success and `errors` on failure. With a failed check the submit handler ends
  // at `check.ok &&` and `onSave` is not called.
  const check = validateBodyCompositionForm(form.draft);
  const problems = check.ok ? {} : check.errors;
  return (
    <Modal open={open} title={editing ? 'Изменить анализ' : 'Новый анализ'} closeOnBackdrop={false} onClose={onClose}>
      <Form
        testId="bodycomp-sheet"
        submitLabel="Сохранить анализ"
        submitTestId="bodycomp-save"
        submitDisabled={reading}
        errorTestId="bodycomp-save-error"
        failureText={(error) => saveFailureText(error, 'анализ')}
        onCancel={onClose}
        onSubmit={() => check.ok && onSave(check.input, attachment.kind === 'pdf' ? attachment.file : null)}
      >
        <fieldset className="stack" disabled={reading}>
          <AnalysisFileRow attachment={attachment} hasStoredPdf={Boolean(editing?.pdfPath)} onPick={form.attach} />
          <AnalysisFields form={form} problems={problems} />
        </fieldset>
        <FormProblem problem={problems.form} testId="bodycomp-form-error" />
      </Form>
    </Modal>
  );
}
