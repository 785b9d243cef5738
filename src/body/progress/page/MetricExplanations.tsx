/*
 * Explains in words the metrics that may puzzle a reader. The three paragraphs are independent and
 * can stand together: one depends on the metrics that the exercise has, one on the metric chosen
 * and one on the kind of exercise. The flag aboutClient changes only the wording, between the
 * client and 'вы'.
 */
import type { ExerciseProgress } from '@/model/progress/exerciseProgress';
import { metricsForProgress, type RecordMetricKey } from '@/model/progress/recordMetrics';

interface MetricExplanationsProps {
  readonly progress: ExerciseProgress;
  readonly chosen: RecordMetricKey;
  /** The reader is the coach, not the one who lifts. */
  readonly aboutClient: boolean;
}

/** The metrics that are not plain at first sight, in words. */
export function MetricExplanations({ progress, chosen, aboutClient }: MetricExplanationsProps) {
  // Takes both a best result and an estimate among the exercise's metrics. The chosen metric plays
  // no part, so the hint stays while another one is charted.
  const hasEstimate = progress.best && metricsForProgress(progress).some(({ key }) => key === 'e1rm');
  return (
    <>
      {hasEstimate && (
        <p className="small muted" data-testid="exercise-progress-e1rm-hint">
          <b>Расчётный максимум</b> — сколько {aboutClient ? 'клиент поднял' : 'вы подняли'} бы один раз. Считается по
          лучшему подходу и растёт и от веса, и от повторов.
        </p>
      )}
      {chosen === 'assistTotal' && (
        <p className="small muted" data-testid="exercise-progress-assist-total-hint">
          <b>Суммарная помощь — ниже лучше.</b> Это помощь × повторы за всю тренировку: сколько веса за{' '}
          {aboutClient ? 'клиента' : 'вас'} поднял тренажёр. Стало меньше — значит, больше{' '}
          {aboutClient ? 'клиент поднял сам' : 'вы подняли сами'}, даже если лучший подход не сдвинулся.
        </p>
      )}
      {progress.kind === 'assist' && (
        <p className="small muted">
          <b>Меньше помощи — сильнее.</b> Помощь гравитрона — это вес противовеса: когда она дойдёт до нуля, упражнение
          получается без помощи.
        </p>
      )}
    </>
  );
}
