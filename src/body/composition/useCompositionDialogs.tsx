/*
 * Brings together the sheets of a body-composition screen and hands back their markup with the
 * functions that open them. Each sheet has its own record state; the goal sheet and its removal
 * question are delegated to `useGoalDialogs`. The screen has to render `dialogs`, or the openers
 * change state with nothing to see. Missing actions take away both the opener and the matching
 * controls inside the sheets.
 */
import type { BodyRole } from '@/body/parts/BodyRecordRow';
import { formatDateRu } from '@/core/dates/dateTexts';
import type { BodyAnalysisInput } from '@/model/body/analyses';
import { bodyRecordPermissions } from '@/model/body/bodyRecords';
import { bodyMetricDefinition, type ShownBodyMetricKey, storedBodyMetricKey } from '@/model/body/compositionMetrics';
import { formatBodyMetricValue, withBodyUnit } from '@/model/body/metric';
import { type BodyCompositionData, goalOfMetric } from '@/model/body/metricOverview';
import { metricNormBand } from '@/model/body/norms';
import { formatBodyGoalValue } from '@/model/goals/bodyGoalProgress';
import type { BodyCompositionAnalysis, BodyMetricKey } from '@/model/records/body';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';
import { BodyCompositionAnalysisSheet } from './BodyCompositionAnalysisSheet';
import { BodyCompositionSegmentsSheet, type SegmentsStart } from './BodyCompositionSegmentsSheet';
import { useGoalDialogs } from './useGoalDialogs';

/** An action that is not given switches its controls off. */
export interface CompositionActions {
  /**
   * `editing` is null for a new analysis. The sheet waits for the promise and closes only when it
   * resolves.
   */
  readonly onSave?:
    | ((input: BodyAnalysisInput, editing: BodyCompositionAnalysis | null, file: File | null) => Promise<void>)
    | undefined;
  readonly onRemove?: ((analysis: BodyCompositionAnalysis) => unknown) | undefined;
  readonly onSaveGoal?: ((metric: BodyMetricKey, value: number) => Promise<void>) | undefined;
  readonly onRemoveGoal?: ((metric: BodyMetricKey) => unknown) | undefined;
}

/**
 * Includes the data itself, so the whole input can be passed on to `goalOfMetric` and
 * `goalHelperText`.
 */
interface CompositionDialogsInput extends BodyCompositionData, CompositionActions {
  readonly role: BodyRole;
  /** The one whose goal the goal sheet sets. */
  readonly metricKey: ShownBodyMetricKey;
  /** Begins with the form of a new analysis open. */
  readonly initialSheet?: boolean | undefined;
}

/** Every sheet and question of a body-composition screen, for either role. An opener is absent where its action is. */
export function useCompositionDialogs(input: CompositionDialogsInput) {
  const { role, analyses, metricKey, onSave, onRemove, onSaveGoal, onRemoveGoal } = input;
  // Three cases share this record: undefined means no form, null the form of a new analysis, and
  // an analysis means editing it. That is why the sheet is drawn on `!== undefined`; a plain truth
  // test would lose the form of a new analysis.
  const entry = useRecordSheet<BodyCompositionAnalysis | null>(input.initialSheet ? null : undefined);
  const removal = useRecordSheet<BodyCompositionAnalysis>();
  const segments = useRecordSheet<SegmentsStart>();
  const metric = bodyMetricDefinition(metricKey);
  // Goals are saved under the stored key. Where a shown metric has none, both goal actions fall
  // away, and with them the goal's opener.
  const stored = storedBodyMetricKey(metricKey);
  const goal = goalOfMetric(input, metricKey);
  const { dialogs: goalDialogs, openGoal } = useGoalDialogs({
    role,
    name: metric.title,
    metric,
    helperText: stored ? goalHelperText(input, stored) : '',
    goal: goal && { value: goal.value, text: formatBodyGoalValue(metric, goal.value) },
    onSave: stored && onSaveGoal && ((value) => onSaveGoal(stored, value)),
    onRemove: stored && onRemoveGoal && (() => onRemoveGoal(stored)),
  });

  // Closes the segments before opening the form, so the two sheets don't lie on each other. Null
  // starts a new analysis.
  function fromSegmentsToForm(analysis: BodyCompositionAnalysis | null) {
    segments.close();
    entry.show(analysis);
  }

  const dialogs = (
    <>
      {goalDialogs}
      {segments.record && (
        <BodyCompositionSegmentsSheet
          key={segments.key}
          {...segments.record}
          open={segments.open}
          analyses={analyses}
          onAdd={onSave && (() => fromSegmentsToForm(null))}
          onEdit={onSave && bodyRecordPermissions(role, {}).edit ? fromSegmentsToForm : undefined}
          onClose={segments.close}
        />
      )}
      {onSave && entry.record !== undefined && (
        <BodyCompositionAnalysisSheet
          key={entry.key}
          open={entry.open}
          editing={entry.record}
          onSave={async (values, file) => {
            // If saving fails, the line that closes the sheet is not reached: the form stays open
            // with what was typed, and the error goes on to the sheet.
            await onSave(values, entry.record ?? null, file);
            entry.close();
          }}
          onClose={entry.close}
        />
      )}
      <ConfirmModal
        open={removal.open}
        title="Удалить анализ"
        message={`Анализ от ${formatDateRu(removal.record?.measuredOn ?? '')} и его показатели исчезнут из графика у вас и у ${role === 'coach' ? 'клиента' : 'тренера'}.`}
        confirmLabel="Удалить анализ"
        variant="danger"
        onCancel={removal.close}
        onConfirm={() => {
          // The question closes at once and doesn't wait for the outcome of the removal.
          removal.close();
          if (removal.record) onRemove?.(removal.record);
        }}
      />
    </>
  );

  // `&&` leaves an opener undefined where its action is missing, so a screen can test the opener
  // itself. Opening the segments needs no action, as they can be viewed without the right to save.
  return {
    dialogs,
    openGoal,
    openSegments: segments.show,
    addAnalysis: onSave && (() => entry.show(null)),
    editAnalysis: onSave && entry.show,
    askToRemove: onRemove && removal.show,
  };
}

/** «Сейчас 24,5 % · норма для женщин 18–28 %» */
function goalHelperText({ analyses, gender }: BodyCompositionData, key: BodyMetricKey): string {
  const metric = bodyMetricDefinition(key);
  // Only the last analysis is asked: if it lacks the metric, older ones are not searched and the
  // «Сейчас» part is left out. The later test is against undefined, so a value of 0 is still
  // shown.
  const value = analyses.at(-1)?.[key];
  const norm = metricNormBand(key, gender);
  // The leading space belongs to the insert: with an unknown gender it is empty, and a band of
  // 18–28 % reads «норма 18–28 %» without a double space.
  const whose = gender === 'male' ? ' для мужчин' : gender === 'female' ? ' для женщин' : '';
  // Absent parts are filtered out before joining, so a single part has no stray dot and none at
  // all gives an empty string.
  return [
    value !== undefined && `Сейчас ${withBodyUnit(metric, formatBodyMetricValue(metric, value))}`,
    norm && `норма${whose} ${norm.text}`,
  ]
    .filter(Boolean)
    .join(' · ');
}
