/*
 * Shows which file is attached to an analysis, offers to pick or replace it, and reports how
 * reading its numbers went. It holds no state of its own: a picked file goes up through onPick,
 * and the row changes when a new attachment comes down. One helper turns the attachment into mark,
 * name and note, another turns the state of the reading into a message.
 */
import { useRef } from 'react';
import { formatFileSize } from '@/core/files/formatFileSize';
import { ANALYSIS_READING_FIELDS } from '@/model/body/reading/analysisReading';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { FileChooser } from '@/ui/forms/FileChooser';
import type { Attachment, ReadingState } from './useAnalysisForm';
import './AnalysisFileRow.css';

interface AnalysisFileRowProps {
  readonly attachment: Attachment;
  /** The analysis that is being corrected has a PDF already. */
  readonly hasStoredPdf: boolean;
  /**
   * The file is passed on unchecked; a refusal comes back as an attachment of kind 'refused' with
   * its reason.
   */
  readonly onPick: (file: File) => void;
}

/** The analyser's sheet in the form, and what reading it has given. */
export function AnalysisFileRow({ attachment, hasStoredPdf, onPick }: AnalysisFileRowProps) {
  // The visible button forwards its click to the file input through this ref, which opens the
  // browser's file dialog.
  const chooser = useRef<HTMLInputElement>(null);
  // Null when there is no file to show; the row then invites the user to add one, and the button
  // offers to pick rather than replace.
  const shown = describe(attachment, hasStoredPdf);
  // The status block depends on the attachment having a reading at all, not on its kind, so it can
  // stand under a PDF or a photo.
  return (
    // A refused file stops the form.
    <div className="stack stack--tight" data-problem={attachment.kind === 'refused' ? '' : undefined}>
      <div className="bc-file" data-testid="bodycomp-file-row">
        {shown && <span className="bc-file__mark">{shown.mark}</span>}
        <div className="grow">
          {shown && <div className="bc-file__name truncate">{shown.name}</div>}
          <div className="small muted">
            {shown?.note ?? 'PDF или фото анализа — по желанию, цифры можно вписать и без них'}
          </div>
        </div>
        <Button variant="secondary" size="sm" data-testid="bodycomp-file-pick" onClick={() => chooser.current?.click()}>
          {shown ? 'Заменить' : 'PDF или фото'}
        </Button>
      </div>
      <FileChooser ref={chooser} accept="application/pdf,.pdf,image/*" testId="bodycomp-file-input" onPick={onPick} />
      {attachment.kind === 'refused' && (
        <p className="error-text" role="alert" data-testid="bodycomp-file-error">
          {attachment.reason}
        </p>
      )}
      {'reading' in attachment && (
        <div className="bc-recog" role="status" data-state={attachment.reading.state} data-testid="bodycomp-recog">
          <ReadingText reading={attachment.reading} isPhoto={attachment.kind === 'photo'} />
        </div>
      )}
    </div>
  );
}

function describe(attachment: Attachment, hasStoredPdf: boolean) {
  // A newly picked photo or PDF is described first, even when a stored PDF exists.
  if (attachment.kind === 'photo') {
    return { mark: 'ФОТО', name: attachment.file.name, note: 'Только для распознавания — не сохраняется' };
  }
  if (attachment.kind === 'pdf') {
    return { mark: 'PDF', name: attachment.file.name, note: formatFileSize(attachment.file.size) };
  }
  // A refused file ends up here too, so a failed replacement still shows the stored PDF, next to
  // the reason for the refusal.
  return hasStoredPdf ? { mark: 'PDF', name: 'PDF прикреплён', note: 'Можно заменить новым файлом' } : null;
}

function ReadingText({ reading, isPhoto }: { readonly reading: ReadingState; readonly isPhoto: boolean }) {
  // There is no default case: a state added to ReadingState needs its own message here, or the
  // function returns undefined.
  switch (reading.state) {
    case 'reading':
      return isPhoto ? 'Распознаю цифры с фото…' : 'Распознаю цифры из PDF…';
    case 'done':
      // Segments are counted apart from the main fields and mentioned only when some were read;
      // with 0 the condition gives false, which React leaves out.
      return (
        <>
          <Badge variant="success" size="sm">
            Распознано
          </Badge>{' '}
          {reading.fields} из {ANALYSIS_READING_FIELDS.length} показателей
          {reading.segments > 0 && ` · по частям тела: ${reading.segments}`} — проверьте и сохраните
        </>
      );
    case 'failed':
      return (
        <>
          <b>Не удалось прочитать цифры — впишите руками</b>
          <div data-testid="bodycomp-recog-reason">Причина: {reading.reason}</div>
        </>
      );
  }
}
