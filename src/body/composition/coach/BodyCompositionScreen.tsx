/*
 * Shows the coach a client's body composition: a chart of one metric, tiles with the values of the
 * selected analysis, and the list of analyses. The metric, period and selected id live here; the
 * chart points and the selected analysis are derived from them at each render. A tile changes the
 * metric, a point on the chart changes the analysis, and both the chart and the tiles follow.
 * Adding, editing, removing, goals and segments go through useCompositionDialogs, whose dialogs
 * are rendered inside this one.
 */
import { useRef, useState } from 'react';
import { AnalysisHistoryRow } from '@/body/composition/AnalysisHistoryRow';
import { type CompositionActions, useCompositionDialogs } from '@/body/composition/useCompositionDialogs';
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { useTileChoice } from '@/body/parts/useTileChoice';
import { formatAnalysisCount, previousAnalysis } from '@/model/body/analyses';
import { filterBodySeriesByPeriod } from '@/model/body/bodyPeriods';
import {
  analysisMetricDelta,
  BODY_METRICS_WITH_FAT_MASS,
  bodyMetricPoints,
  bodyMetricValue,
  type ShownBodyMetricKey,
} from '@/model/body/compositionMetrics';
import { formatBodyMetricValue, formatMetricDelta, withBodyUnit } from '@/model/body/metric';
import { type BodyCompositionData, compositionChart } from '@/model/body/metricOverview';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import { Button } from '@/ui/controls/Button';
import { RowChevron } from '@/ui/controls/ListRow';
import { Modal } from '@/ui/dialogs/Modal';
import { FormFooter } from '@/ui/forms/FormFooter';
import { Icon } from '@/ui/icons/Icon';
import { EmptyState } from '@/ui/layout/EmptyState';
import { scrollBehavior } from '@/ui/styles/motion';
import { CompositionHero } from './CompositionHero';
import './BodyCompositionScreen.css';

/**
 * `analyses` has to come oldest first: the last item serves as the newest, and the history list is
 * simply the reverse.
 */
interface BodyCompositionScreenProps extends BodyCompositionData, CompositionActions {
  readonly open: boolean;
  readonly onClose: () => void;
  /**
   * Not read in this component; it reaches useCompositionDialogs with the rest of the props.
   */
  readonly initialSheet?: boolean | undefined;
  readonly initialMetric?: ShownBodyMetricKey | undefined;
  readonly onOpenPdf: (analysis: BodyCompositionAnalysis) => void;
  readonly onDownloadFile: (analysis: BodyCompositionAnalysis) => void;
}

/** A client's analyses as the coach sees them. Give it a new `key` at each opening. */
export function BodyCompositionScreen(props: BodyCompositionScreenProps) {
  const { analyses, initialMetric = 'fatPercent' } = props;
  // Takes the initial metric at mount; later changes of the prop are ignored.
  const [metricKey, setMetricKey] = useState(initialMetric);
  const [months, setMonths] = useState<number | null>(null);
  // Undefined until the coach picks a point, so at first the selection follows the last point of
  // the chart.
  const [selectedId, setSelectedId] = useState<string>();
  const [historyOpen, setHistoryOpen] = useState(true);
  const hero = useRef<HTMLElement>(null);
  // The spread comes first, so the role and the metric now on show win over anything of the same
  // name in the props.
  const sheets = useCompositionDialogs({ ...props, role: 'coach', metricKey });

  // Used for both the selection and the chart, so the selected analysis is looked for among the
  // points that are drawn.
  const points = filterBodySeriesByPeriod(bodyMetricPoints(analyses, metricKey), months);
  // Tries the picked point, then the last point, then the last analysis. With analyses A, B and C
  // where C lacks the metric, B is selected; if no point is left in the period, it is C. The
  // result is undefined only for an empty list, which is what brings up the empty state.
  const selected =
    (points.find(({ analysis }) => analysis.id === selectedId) ?? points.at(-1))?.analysis ?? analyses.at(-1);

  // Leaves `selectedId` alone: if the new metric has no point for that analysis, the fallback
  // above steps in, and the choice returns with a metric that has one.
  function chooseMetric(key: ShownBodyMetricKey) {
    setMetricKey(key);
    // The tiles lie below the chart, so after a choice the chart may be out of view; "nearest"
    // scrolls no further than needed to show it.
    hero.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }

  // Goes into the header of the dialog, outside the test for a selected analysis, so it is there
  // with an empty list too.
  const segmentsButton = (
    <Button variant="ghost" size="sm" data-testid="bodycomp-segments-open" onClick={() => sheets.openSegments({})}>
      <Icon name="person" size={18} />
      По частям тела
    </Button>
  );

  // The history lists `analyses` and not `points`, so neither the period nor the metric hides a
  // row. `toReversed` returns a copy; an in-place reverse would change the array of the parent and
  // upset the order that `at(-1)` relies on. The footer depends on `sheets.addAnalysis`, which may
  // be missing.
  return (
    <Modal
      open={props.open}
      title="Состав тела"
      showTitle={false}
      size="wide"
      headerStartAction={segmentsButton}
      onClose={props.onClose}
    >
      <div className="stack stack--loose" data-testid="bodycomp-screen">
        {selected ? (
          <>
            <CompositionHero
              ref={hero}
              data={props}
              chart={compositionChart(props, metricKey, points)}
              selected={selected}
              months={months}
              onSelect={setSelectedId}
              onPeriod={setMonths}
              onGoal={sheets.openGoal}
            />
            <AnalysisTiles
              analysis={selected}
              previous={previousAnalysis(analyses, selected)}
              chosen={metricKey}
              onChoose={chooseMetric}
            />
            <section data-testid="bodycomp-history">
              <button
                type="button"
                className="bc-history__head"
                aria-expanded={historyOpen}
                data-testid="bodycomp-history-toggle"
                onClick={() => setHistoryOpen(!historyOpen)}
              >
                <span className="grow">Анализы</span>
                <small className="muted">{formatAnalysisCount(analyses.length)}</small>
                <RowChevron open={historyOpen} />
              </button>
              {historyOpen && (
                <div className="stack stack--tight">
                  <ul className="bc-history__list">
                    {analyses.toReversed().map((analysis) => (
                      <AnalysisHistoryRow
                        key={analysis.id}
                        analysis={analysis}
                        role="coach"
                        onOpen={props.onOpenPdf}
                        onDownload={props.onDownloadFile}
                        onEdit={sheets.editAnalysis}
                        onRemove={sheets.askToRemove}
                      />
                    ))}
                  </ul>
                  <p className="small muted">
                    Нажмите на анализ, чтобы открыть PDF или фото. Кнопка со стрелкой скачивает файл. Клиент видит те же
                    данные в своём приложении.
                  </p>
                </div>
              )}
            </section>
          </>
        ) : (
          <EmptyState
            icon="bodyFat"
            title="Состав тела"
            description="Анализов пока нет. Загрузите первый PDF — график появится здесь и у клиента в приложении."
            testId="bodycomp-screen-empty"
          />
        )}
        {sheets.addAnalysis && (
          <FormFooter>
            <Button data-testid="bodycomp-screen-add" onClick={sheets.addAnalysis}>
              + Загрузить PDF анализа
            </Button>
          </FormFooter>
        )}
      </div>
      {sheets.dialogs}
    </Modal>
  );
}

interface AnalysisTilesProps {
  readonly analysis: BodyCompositionAnalysis;
  /**
   * Null when no earlier analysis exists, which changes the note on tiles without a delta.
   */
  readonly previous: BodyCompositionAnalysis | null;
  readonly chosen: ShownBodyMetricKey;
  readonly onChoose: (key: ShownBodyMetricKey) => void;
}

function AnalysisTiles({ analysis, previous, chosen, onChoose }: AnalysisTilesProps) {
  // The pressed look comes from `marked` and clicks go through `choose`, not straight from
  // `chosen` and to `onChoose`; keep the two together when changing a tile.
  const [marked, choose] = useTileChoice(chosen, onChoose);
  // Tells two cases apart when a tile has no delta: an earlier analysis without a comparable
  // value, or no earlier analysis.
  const noChange = previous ? 'нет данных' : 'первый анализ';
  return (
    <MetricTiles columns={2} label="Показатель графика">
      {BODY_METRICS_WITH_FAT_MASS.map((metric) => {
        // Undefined stands for a value the analysis lacks and is handed on as null; a 0 is
        // formatted like other numbers.
        const value = bodyMetricValue(analysis, metric.key);
        // The earlier analysis goes first and the current one second. The result is an object that
        // carries the tone as well as the change, so the note and its colour come from one
        // comparison.
        const delta = analysisMetricDelta(metric, previous, analysis);
        return (
          <MetricTile
            key={metric.key}
            label={metric.title}
            pressed={metric.key === marked}
            data-testid={`bodycomp-tile-${metric.key}`}
            onClick={() => choose(metric.key)}
          >
            <TileFigure
              value={value === undefined ? null : formatBodyMetricValue(metric, value)}
              unit={metric.unit}
              note={delta ? `${withBodyUnit(metric, formatMetricDelta(metric, delta))} с прошлого` : noChange}
              tone={delta?.tone}
            />
          </MetricTile>
        );
      })}
    </MetricTiles>
  );
}
