/*
 * Shows a client his body composition: tiles with the figures of one analysis, a chart of the
 * chosen metric, and a history of all analyses in a dialog. One `choice` state holds the metric,
 * the period and the selected analysis; from it and the analyses a view is worked out at each
 * render, which feeds the tiles and the chart. Tiles and chart both write back into `choice`, so
 * they stay in step. Adding, removing and the view by body part run through the dialogs hook,
 * whose dialogs are drawn at the end of the card.
 */
import { useRef, useState } from 'react';
import { AnalysisHistoryRow } from '@/body/composition/AnalysisHistoryRow';
import { type CompositionActions, useCompositionDialogs } from '@/body/composition/useCompositionDialogs';
import { MetricTile, MetricTiles, TileFigure } from '@/body/parts/MetricTile';
import { formatDateRu } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import { formatAnalysisCount, previousAnalysis } from '@/model/body/analyses';
import {
  analysisMetricDelta,
  bodyMetricDefinition,
  bodyMetricValue,
  type ShownBodyMetricKey,
} from '@/model/body/compositionMetrics';
import { formatBodyMetricValue, formatMetricDelta } from '@/model/body/metric';
import type { BodyCompositionData } from '@/model/body/metricOverview';
import { type CompositionChoice, compositionView } from '@/model/client-app/compositionView';
import type { BodyCompositionAnalysis } from '@/model/records/body';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { ListRow, RowChevron } from '@/ui/controls/ListRow';
import { phrase } from '@/ui/controls/Phrase';
import { Modal } from '@/ui/dialogs/Modal';
import { Icon } from '@/ui/icons/Icon';
import { scrollBehavior } from '@/ui/styles/motion';
import { BODY_METRIC_LABELS } from './bodyMetricLabels';
import { CompositionChartSection } from './CompositionChartSection';
import './ClientBodyCompositionScreen.css';

type FileAction = (analysis: BodyCompositionAnalysis) => void;

/**
 * Data and actions come in one object because it is handed on whole, to the dialogs hook and to
 * the chart.
 */
interface ClientBodyCompositionScreenProps extends BodyCompositionData, CompositionActions {
  /** Begins with the form of a new analysis open. */
  readonly initialSheet?: boolean | undefined;
  /**
   * Without it the hint below the history goes too, since that explains how to open a file.
   */
  readonly onOpenPdf?: FileAction;
  readonly onDownloadFile?: FileAction;
  readonly testId: string;
}

/** A client's analyses as he sees them himself. An action that is not given switches its controls off. */
export function ClientBodyCompositionScreen(props: ClientBodyCompositionScreenProps) {
  const { analyses } = props;
  // Begins with body fat and no analysis picked, which leaves it to `compositionView` to settle
  // the selected one.
  const [choice, setChoice] = useState<CompositionChoice>({ key: 'fatPercent', months: null, selectedId: undefined });
  const [historyOpen, setHistoryOpen] = useState(false);
  // Sits on a wrapper around the chart, not on the chart itself, because the chart is mounted anew
  // for each metric while the wrapper stays.
  const chartPlace = useRef<HTMLDivElement>(null);
  // Takes the metric from `choice`, so the dialogs follow the tile pressed last. An absent
  // `addAnalysis` in the result removes the upload button and turns the texts to say that the
  // coach adds the analyses.
  const sheets = useCompositionDialogs({ ...props, role: 'client', metricKey: choice.key });
  const view = compositionView(analyses, choice);
  // The list has to run from oldest to newest: the last item counts as the latest here, and the
  // history turns the order round. It is undefined for an empty list, and that switches the card
  // to its empty text.
  const latest = analyses.at(-1);
  const today = useToday();
  // Its last analysis has just been removed.
  if (historyOpen && !latest) setHistoryOpen(false);
  // Changes just the fields given, so a new metric keeps the period and the selected analysis. It
  // builds on the choice of this render: of two calls in one event the second would undo the
  // first, so fields that change together belong in one call.
  const choose = (change: Partial<CompositionChoice>) => setChoice({ ...choice, ...change });

  // The tiles can push the chart off the screen, so a press brings it into view; with `nearest`
  // nothing moves if it is fully visible already.
  function chooseMetric(key: ShownBodyMetricKey) {
    choose({ key });
    chartPlace.current?.scrollIntoView({ block: 'nearest', behavior: scrollBehavior() });
  }

  // The date line speaks of the latest analysis, while the tiles show the selected one, which may
  // be older. The chart is keyed by the metric, so any state of its own starts afresh with another
  // tile. The history reverses a copy, as the list in the props must keep its order.
  return (
    <Card data-testid={props.testId}>
      <div className="stack" data-testid="bodycomp-screen">
        <div className="row">
          <h2 className="client-bodycomp__title">Состав тела</h2>
          {latest && <Badge testId="bodycomp-count">{formatAnalysisCount(analyses.length)}</Badge>}
          <IconButton
            className="client-bodycomp__segments"
            aria-label="По частям тела"
            data-testid="bodycomp-segments-open"
            onClick={() => sheets.openSegments({ initialPeriod: choice.months })}
          >
            <Icon name="person" />
          </IconButton>
        </div>
        {latest && view ? (
          <>
            <p className="small muted" data-testid="bodycomp-last">
              Последний анализ — {formatDateRu(latest.measuredOn, 'short', today)}
              {latest.device.trim() && phrase(` · ${latest.device.trim()}`)}
            </p>
            <AnalysisTiles analyses={analyses} selected={view.selected} chosen={choice.key} onChoose={chooseMetric} />
            <div ref={chartPlace}>
              <CompositionChartSection
                key={choice.key}
                data={props}
                choice={choice}
                view={view}
                sheets={sheets}
                onChoose={choose}
              />
            </div>
          </>
        ) : (
          <p className="muted" data-testid="bodycomp-empty">
            {sheets.addAnalysis
              ? 'Анализов пока нет. Загрузите PDF из InBody, Tanita или Medass — показатели и график появятся здесь и у тренера.'
              : 'Анализов пока нет — их добавляет тренер.'}
          </p>
        )}
        {sheets.addAnalysis && (
          <Button data-testid="bodycomp-screen-add" onClick={sheets.addAnalysis}>
            + Загрузить PDF анализа
          </Button>
        )}
        {latest && (
          <ListRow
            className="client-bodycomp__history"
            trailing={
              <>
                {analyses.length}
                <RowChevron />
              </>
            }
            data-testid="bodycomp-history-open"
            onClick={() => setHistoryOpen(true)}
          >
            <b>Анализы</b>
          </ListRow>
        )}
      </div>
      <Modal open={historyOpen} title="Анализы" onClose={() => setHistoryOpen(false)}>
        <div className="stack" data-testid="bodycomp-history">
          <ul className="client-bodycomp__list">
            {analyses.toReversed().map((analysis) => (
              <AnalysisHistoryRow
                key={analysis.id}
                analysis={analysis}
                role="client"
                onOpen={props.onOpenPdf}
                onDownload={props.onDownloadFile}
                onRemove={sheets.askToRemove}
              />
            ))}
          </ul>
          {props.onOpenPdf && (
            <p className="small muted">
              {sheets.addAnalysis
                ? 'Анализы добавляете вы и тренер — тренер видит их у себя.'
                : 'Анализы добавляет тренер — новый появится здесь при следующем открытии приложения.'}{' '}
              Нажмите на анализ, чтобы открыть PDF или фото. Кнопка со стрелкой скачивает файл.
            </p>
          )}
        </div>
      </Modal>
      {sheets.dialogs}
    </Card>
  );
}

interface AnalysisTilesProps {
  /**
   * The whole list is needed, not just the selected analysis, to find the one before it.
   */
  readonly analyses: readonly BodyCompositionAnalysis[];
  readonly selected: BodyCompositionAnalysis;
  readonly chosen: ShownBodyMetricKey;
  readonly onChoose: (key: ShownBodyMetricKey) => void;
}

/**
 * Compares the selected analysis with the one before it, not with the latest, so the changes on
 * the tiles move along when he picks an older one.
 */
function AnalysisTiles({ analyses, selected, chosen, onChoose }: AnalysisTilesProps) {
  const previous = previousAnalysis(analyses, selected);
  // Stands in where there is no change to show. The first analysis has nothing to be compared with
  // and says «первый»; a later one whose metric has no difference to give gets a dash.
  const noChange = previous ? '—' : 'первый';
  return (
    <MetricTiles columns={2} label="Показатель графика">
      {BODY_METRIC_LABELS.map(({ key, name, icon }) => {
        const metric = bodyMetricDefinition(key);
        // Undefined means that the analysis lacks this metric, and the tile gets null for it. A
        // measured 0 is still formatted as a figure.
        const value = bodyMetricValue(selected, key);
        const delta = analysisMetricDelta(metric, previous, selected);
        return (
          <MetricTile
            key={key}
            label={name}
            icon={icon}
            pressed={key === chosen}
            data-testid={`bodycomp-tile-${key}`}
            onClick={() => onChoose(key)}
          >
            <TileFigure
              value={value === undefined ? null : formatBodyMetricValue(metric, value)}
              unit={metric.unit}
              note={delta ? formatMetricDelta(metric, delta) : noChange}
              tone={delta?.tone}
            />
          </MetricTile>
        );
      })}
    </MetricTiles>
  );
}
