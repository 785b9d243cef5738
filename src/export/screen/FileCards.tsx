/*
 * Shows the workbook before and after it is handed over. `FileCard` describes the coming file from
 * the selection, so its sheet list and picture are there before the file is; the size, the
 * progress list and the error follow the state of the build. `DoneCard` takes its wording from the
 * place where the file went and offers to deliver it again.
 */
import { formatNumberRu } from '@/core/text/numbers';
import { COVER_TITLE, EXPORT_SECTIONS, type ExportSectionId } from '@/model/export/exportSections';
import { countWithPluralRu } from '@/model/export/exportTexts';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { phrase } from '@/ui/controls/Phrase';
import { Icon } from '@/ui/icons/Icon';
import { Callout } from '@/ui/notices/Callout';
import type { DeliveryResult } from './useExportFileDelivery';
import { WorkbookThumbnail } from './WorkbookThumbnail';
import './FileCards.css';

interface FileCardProps {
  readonly selection: readonly ExportSectionId[];
  readonly fileName: string;
  /**
   * Undefined both during the build and after a failure; `failed` tells the two apart, and the
   * card is marked busy only in the first case.
   */
  readonly file: File | undefined;
  readonly failed: boolean;
  readonly waiting: boolean;
  readonly onRetry: () => void;
}

/** The file as it will be. */
export function FileCard({ selection, fileName, file, failed, waiting, onRetry }: FileCardProps) {
  // The cover comes first and is always counted, so three chosen sections give four sheets. The
  // same list supplies the count, the line of names and the steps shown during a wait.
  const sheets = [COVER_TITLE, ...selection.map((id) => EXPORT_SECTIONS[id].title)];
  // At least 1, since a file of 400 bytes would round to 0; 15 872 bytes are 15.5 and show as 16.
  // Without a file `size` is undefined, and the text below leaves that part out.
  const size = file && ` · ${formatNumberRu(Math.max(1, Math.round(file.size / 1024)))}\u00a0КБ`;
  return (
    <Card variant="section" aria-busy={!file && !failed} data-testid="client-data-export-file">
      <div className="export-file">
        <WorkbookThumbnail selection={selection} />
        <div className="grow">
          <b>{phrase(`Файл Excel · ${countWithPluralRu(sheets.length, 'sheet')}${size ?? ''}`)}</b>
          <p className="small muted">{sheets.join(', ')}</p>
          <p className="small muted export-file__name">{fileName}</p>
        </div>
      </div>
      {failed && (
        <Callout tone="danger" testId="client-data-export-error">
          <p>Не удалось собрать файл. Снимите один раздел или выберите другой период — и попробуйте снова.</p>
          <Button variant="link" onClick={onRetry}>
            Собрать ещё раз
          </Button>
        </Callout>
      )}
      {waiting && !failed && (
        <div className="export-steps" role="status" data-testid="client-data-export-steps">
          {sheets.map((sheet) => (
            <span key={sheet}>{sheet}</span>
          ))}
        </div>
      )}
    </Card>
  );
}

/**
 * The keys are the non-null values of `DeliveryResult`. `DoneCard` indexes this object by that
 * type, so a new kind of delivery does not compile until it has its texts here.
 */
const DONE_TEXTS = {
  telegram: {
    title: 'Файл — в чате с ботом',
    text: 'Откройте чат Kestrova в Telegram — файл пришёл туда. Нажмите на него, чтобы открыть таблицу.',
    again: 'Отправить ещё раз',
  },
  saved: {
    title: 'Файл готов',
    text: 'Откройте его в Excel, Google Таблицах или Numbers — там, куда сохранили.',
    again: 'Поделиться ещё раз',
  },
};

interface DoneCardProps {
  /**
   * A cancelled or failed delivery has no texts, so null is ruled out by the type.
   */
  readonly to: NonNullable<DeliveryResult>;
  readonly file: File;
  readonly selection: readonly ExportSectionId[];
  readonly onAgain: () => void;
  readonly onDone: () => void;
}

/**
 * The name comes from the delivered file itself, while the picture is drawn from `selection`, as
 * it is in `FileCard`.
 */
export function DoneCard({ to, file, selection, onAgain, onDone }: DoneCardProps) {
  const { title, text, again } = DONE_TEXTS[to];
  return (
    <Card variant="section" className="export-done" data-testid="client-data-export-done">
      <span className="export-done__mark">
        <Icon name="check" size={28} />
      </span>
      <h2>{title}</h2>
      <p className="muted">{text}</p>
      <WorkbookThumbnail selection={selection} big />
      <p className="small muted export-file__name">{file.name}</p>
      <Button variant="secondary" data-testid="client-data-export-again" onClick={() => onAgain()}>
        {again}
      </Button>
      <Button onClick={() => onDone()}>Готово</Button>
    </Card>
  );
}
