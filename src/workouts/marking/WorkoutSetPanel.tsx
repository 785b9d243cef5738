import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { sameValue } from '@/core/fields';
import { formatDecimalComma } from '@/core/text/numbers';
import { useStateOf } from '@/core/useStateOf';
import type { DropSet, PlannedSet } from '@/model/records/setPlan';
import type { LiveSetHint } from '@/model/workouts/advice/liveSetHint';
import type { SetPanelValues } from '@/model/workouts/console/consoleEdits';
import { loadOf } from '@/model/workouts/console/consoleRows';
import { suggestDropSet } from '@/model/workouts/sets/planEdits';
import type { VoicePhrase } from '@/model/workouts/voice/voiceSetPhrase';
import { classNames } from '@/ui/classNames';
import { Badge } from '@/ui/controls/Badge';
import { CardioFields } from './CardioFields';
import { DropSetEditor } from './DropSetEditor';
import { EffortRow } from './EffortRow';
import { LoadSteppers } from './LoadSteppers';
import { PanelButtons, type PanelButtonsOptions } from './PanelButtons';
import { RestTimerBar, type RestView } from './RestTimerBar';
import { KeypadHostContext, SetKeypad, useKeypadHost } from './SetKeypad';
import { useSetDraft } from './useSetDraft';
import { VoiceSetButton } from './VoiceSetButton';
import './WorkoutSetPanel.css';

const HINT_BADGES = { up: 'success', down: 'warning', keep: 'accent' } as const;

export interface PanelVoice {
  /** Told after the panel has taken the numbers; gives what takes the phrase back. */
  readonly onPhrase: (phrase: VoicePhrase, before: DropSet) => () => void;
  readonly accessToken: () => string | undefined;
}

interface WorkoutSetPanelProps extends PanelButtonsOptions {
  readonly subtitle: string;
  /** The panel begins with it for each `setKey`, and follows its numbers until others are entered. */
  readonly initial: SetPanelValues;
  /** What was entered for this set already, when its mark has been taken back. */
  readonly entered?: SetPanelValues | undefined;
  readonly hint?: LiveSetHint | null | undefined;
  readonly alert?: ReactNode;
  readonly rest?: RestView | null | undefined;
  readonly showTechnique?: boolean | undefined;
  readonly allowDrops?: boolean | undefined;
  /** The exercise is a cardio exercise. */
  readonly cardio?: boolean | undefined;
  /** Done with two dumbbells. */
  readonly paired?: boolean | undefined;
  readonly timedSwitch?: boolean | undefined;
  readonly onVoice?: PanelVoice | undefined;
  /** The numbers are no longer those that the panel began with. */
  readonly onTyped?: (() => void) | undefined;
}

/** The controls at the bottom of a live workout, in which one set is entered. */
export function WorkoutSetPanel(props: WorkoutSetPanelProps) {
  const { setKey, name, subtitle, mode, entered, initial, hint, rest, onVoice, onSavePlan } = props;
  const { showTechnique = true, cardio = false, paired = false, timedSwitch = false } = props;
  const start = entered ?? initial;
  const [effort, setEffort] = useStateOf(setKey, start.effort);
  const [techniqueIssue, setTechniqueIssue] = useStateOf(setKey, start.techniqueIssue);
  // The offered numbers belong to the key until others are entered: another device may change the plan meanwhile.
  const [keptKey, setKeptKey] = useStateOf(setKey, entered && setKey);
  const draftKey = keptKey ?? JSON.stringify([setKey, loadOf(initial)]);
  const draft = useSetDraft(draftKey, start, cardio, props.allowDrops ?? false);
  const [offered] = useStateOf(draftKey, draft.values);
  const isMoved = !sameValue(draft.values, offered);
  const keepNumbers = () => setKeptKey(draftKey);
  if (isMoved && !keptKey) keepNumbers();
  const values: SetPanelValues = { ...draft.values, effort, techniqueIssue };
  const [savedNumbers, setSavedNumbers] = useStateOf<PlannedSet | null>(setKey, null);
  const isSaved = sameValue(draft.values, savedNumbers);
  const typed = (isMoved && !isSaved) || effort !== start.effort || techniqueIssue !== start.techniqueIssue;
  const tellTyped = useEffectEvent(() => props.onTyped?.());
  useEffect(() => {
    if (typed) tellTyped();
  }, [typed]);
  const section = useRef<HTMLElement>(null);
  const { host, keypad } = useKeypadHost(section);
  const quickDrop = draft.takesDrops && mode !== 'plan' && draft.drops.length === 0;

  // On an iPhone a tapped button leaves the focus where it was: a field would go on typing into the next set, or showing
  // what was typed before he spoke. Not in a clean-up: React would give the focus back.
  useLayoutEffect(leaveField, [setKey]);
  function leaveField() {
    const { activeElement } = document;
    if (activeElement instanceof HTMLInputElement && section.current?.contains(activeElement)) activeElement.blur();
  }

  function savePlan(saved: SetPanelValues) {
    setSavedNumbers(loadOf(saved));
    onSavePlan?.(saved);
  }

  function applyPhrase(voice: PanelVoice, phrase: VoicePhrase) {
    leaveField();
    const before = draft.main;
    const spoken = { ...before, ...phrase };
    keepNumbers();
    draft.setWeight(spoken.weight);
    draft.setReps(spoken.reps);
    setSavedNumbers(loadOf(spoken));
    const undo = voice.onPhrase(phrase, before);
    return () => {
      draft.setWeight(before.weight);
      draft.setReps(before.reps);
      setSavedNumbers(savedNumbers);
      undo();
    };
  }

  return (
    <section
      ref={section}
      className="wt-panel"
      aria-label={`Подход: ${name}`}
      data-testid="wt-panel"
      data-set-key={setKey}
    >
      {keypad && <SetKeypad {...keypad} />}
      {rest && <RestTimerBar rest={rest} />}
      {/* Takes the place of the rest between two rests, so that the panel keeps its height. */}
      <p className={classNames(rest ? 'visually-hidden' : 'wt-panel__head')}>
        <b className="truncate">{name}</b>
        <span className="truncate" data-testid="wt-panel-sub">
          {subtitle}
        </span>
      </p>
      <KeypadHostContext value={host}>
        {cardio ? (
          <CardioFields key={draftKey} value={draft.cardio} onChange={draft.setCardio} testIdPrefix="wt-panel-cardio" />
        ) : (
          <LoadSteppers
            draft={draft}
            weightLabel={paired ? 'Одна гантель, кг' : undefined}
            timedSwitch={timedSwitch && mode === 'plan'}
            testIdPrefix="wt-panel"
          />
        )}
        {paired && !cardio && (
          <p className="wt-panel__paired" data-testid="wt-panel-paired">
            {draft.weight ? `Обе гантели — ${formatDecimalComma(draft.weight * 2)} кг` : 'Вес — за одну гантель'}
          </p>
        )}
        {draft.takesDrops && !quickDrop && (
          <DropSetEditor main={draft.main} drops={draft.drops} onChange={draft.setDrops} testIdPrefix="wt-panel-drop" />
        )}
      </KeypadHostContext>
      {mode !== 'plan' && (
        <EffortRow
          effort={effort}
          onEffort={setEffort}
          techniqueIssue={techniqueIssue}
          onTechniqueIssue={showTechnique ? setTechniqueIssue : undefined}
          timed={draft.timed}
          onTimed={timedSwitch && !cardio ? draft.setTimed : undefined}
          onAddDrop={quickDrop ? () => draft.setDrops([suggestDropSet(draft.main)]) : undefined}
        />
      )}
      {props.alert}
      {hint && (
        <p className={`wt-live-hint wt-live-hint--${hint.tone}`} data-testid="wt-live-hint">
          <Badge variant={HINT_BADGES[hint.tone]}>{hint.badge}</Badge>
          <span>{hint.text}</span>
        </p>
      )}
      <PanelButtons {...props} values={values} saved={isSaved} onSavePlan={onSavePlan && savePlan}>
        {onVoice && mode !== 'edit' && !cardio && !draft.timed && (
          <VoiceSetButton
            key={setKey}
            onPhrase={(phrase) => applyPhrase(onVoice, phrase)}
            accessToken={onVoice.accessToken}
          />
        )}
      </PanelButtons>
    </section>
  );
}
