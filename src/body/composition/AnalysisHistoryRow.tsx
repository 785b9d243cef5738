/*
 * Draws one stored analysis as a row of the history: a summary line, a label for the kind of its
 * file, and buttons for download, edit and removal. A control shows when the parent gave its
 * handler and the record allows it, which means a file path for opening and downloading and a
 * permission for editing and removing. The row keeps no state and hands the whole analysis back to
 * the handler.
 */
import { memo } from 'react';
import { BodyRecordRow, type BodyRole, byClientMark, RowAction } from '@/body/parts/BodyRecordRow';
import { analysisSummaryLine } from '@/model/body/analyses';
import { analysisFileKindLabel, analysisOpenPath } from '@/model/body/analysisFiles';
import { bodyRecordPermissions } from '@/model/body/bodyRecords';
import type { BodyCompositionAnalysis } from '@/model/records/body';

/**
 * The row is wrapped in `memo`, which compares props by identity, so a handler created anew at
 * each render of the parent makes the row render again.
 */
type AnalysisAction = ((analysis: BodyCompositionAnalysis) => void) | undefined;

interface AnalysisHistoryRowProps {
  readonly analysis: BodyCompositionAnalysis;
  readonly role: BodyRole;
  readonly onOpen?: AnalysisAction;
  readonly onDownload?: AnalysisAction;
  readonly onEdit?: AnalysisAction;
  readonly onRemove?: AnalysisAction;
}

/** An item of a list, with those of the given actions that the role has the right to. */
export const AnalysisHistoryRow = memo(function AnalysisHistoryRow(props: AnalysisHistoryRowProps) {
  const { analysis, role, onOpen, onDownload, onEdit, onRemove } = props;
  const { id } = analysis;
  // A falsy path means that no file is kept: the picture, the click on the row and the download
  // button go, and the meta line says so instead.
  const path = analysisOpenPath(analysis);
  const may = bodyRecordPermissions(role, analysis);
  // `||` rather than `??`, so that an empty summary is replaced by the text too.
  const summary = analysisSummaryLine(analysis) || 'показатели не указаны';
  return (
    <BodyRecordRow
      record={analysis}
      testId="bodycomp"
      picture={path && <span data-testid={onOpen && `bodycomp-pdf-${id}`}>{analysisFileKindLabel(path)}</span>}
      meta={summary + (path ? '' : ' · Исходный файл не сохранён') + byClientMark(analysis, role, 'загрузил')}
      onClick={path && onOpen ? () => onOpen(analysis) : undefined}
    >
      {path && onDownload && (
        <RowAction
          icon="download"
          label="Скачать исходный файл"
          testId={`bodycomp-download-${id}`}
          onClick={() => onDownload(analysis)}
        />
      )}
      {may.edit && onEdit && (
        <RowAction
          icon="edit"
          label="Изменить анализ"
          testId={`bodycomp-edit-${id}`}
          onClick={() => onEdit(analysis)}
        />
      )}
      {may.remove && onRemove && (
        <RowAction
          icon="trash"
          label="Удалить анализ"
          testId={`bodycomp-remove-${id}`}
          onClick={() => onRemove(analysis)}
        />
      )}
    </BodyRecordRow>
  );
});
