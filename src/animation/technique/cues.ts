/*
 * Builds the captioned shots that the technique tables list for each exercise. Small helpers
 * produce partial marks (a phase list, a view, a focus list or an overlay), and `cue` folds any
 * number of them into one flat shot beside its heading and text. Presets made by the same helpers
 * are created once at load and reused across many shots, so they must be treated as read-only.
 * Nothing is drawn or timed here; the result is plain data.
 */
import type { Joint } from '@/animation/figure/skeleton';
import type { CueShot } from './techniqueSpec';

/** What a shot shows besides its words. */
type Mark = Omit<CueShot, 'step' | 'text'>;

/**
 * Carries no marks at all, so the shot has no `focus`, `phases`, `view` or `overlay` key, and
 * whoever reads it must cope with those being absent. The fixed heading keeps the opening shot
 * labelled alike in every table.
 */
export const overviewShot = (text: string): CueShot => ({ step: 'Общий план', text });

/**
 * Marks are merged left to right into a fresh object, so a later mark replaces an earlier one with
 * the same key instead of adding to it. `cue(s, t, FOOT, level('toeR'), BOTH_ENDS)` gives `focus`
 * ankleR and toeR, an `hline` overlay and `phases` [0, 1], while passing both `level(...)` and
 * `line(...)` would keep only the second overlay. The copy is shallow: shots using the same preset
 * share its arrays, and changing one would change them all. The spread makes `Object.assign`
 * return `any`, so type safety rests on the `Mark` parameter.
 */
export const cue = (step: string, text: string, ...marks: readonly Mark[]): CueShot =>
  Object.assign({ step, text }, ...marks);

/**
 * Keeps the phases in the order given; with no arguments it yields an empty list, which differs
 * from leaving the mark out and having no `phases` key.
 */
export const at = (...phases: number[]): Mark => ({ phases });
/**
 * Two phases for one shot, for cues that concern a movement or must hold at either end of it, such
 * as a roller's path or a heel's travel.
 */
export const BOTH_ENDS = at(0, 1);
export const FROM_FRONT: Mark = { view: 'front' };

/**
 * One call must name every joint the shot needs, because two focus marks in one `cue` do not add
 * up: `cue(s, t, THIGH, SHIN)` focuses only on kneeR, ankleR and toeR. For a mix that no preset
 * covers, call `on` with the full list.
 */
export const on = (...focus: Joint[]): Mark => ({ focus });
export const SPINE = on('pelvis', 'chest');
export const TRUNK = on('pelvis', 'chest', 'head');
export const LOWER_BACK = on('pelvis', 'waist', 'chest');
export const NECK = on('chest', 'head');
export const SHOULDERS = on('shoulderR', 'shoulderL', 'chest', 'head');
export const ARM = on('shoulderR', 'elbowR', 'handR');
export const ARMS = on('shoulderR', 'elbowR', 'handR', 'shoulderL', 'elbowL', 'handL');
export const HANDS = on('handR', 'handL', 'elbowR', 'elbowL');
/**
 * Mixes the pelvis with the right knee and the chest, so it suits cues about the hip angle and is
 * not a left and right pair like `KNEES`.
 */
export const HIPS = on('pelvis', 'kneeR', 'chest');
export const THIGH = on('hipR', 'kneeR');
/**
 * Right side only. The tables pair it with the leg that works, stretches or leads, and use
 * `REAR_LEG` for the other one, so a pose that swaps sides needs its cues swapped too.
 */
export const LEG = on('hipR', 'kneeR', 'ankleR');
export const REAR_LEG = on('hipL', 'kneeL', 'ankleL');
export const SHIN = on('kneeR', 'ankleR', 'toeR');
export const FOOT = on('ankleR', 'toeR');
export const KNEES = on('kneeR', 'kneeL', 'ankleR', 'ankleL');

/**
 * Every overlay helper writes the same `overlay` key, so a shot can hold one overlay at most. To
 * show two guides, split the advice into two shots.
 */
export const line = (a: Joint, b: Joint): Mark => ({ overlay: { kind: 'segment', a, b } });
export const level = (joint: Joint): Mark => ({ overlay: { kind: 'hline', at: joint } });
/**
 * Accepts 'bar' besides the joints, unlike `level`, whose line can only be tied to a joint.
 */
export const plumb = (point: Joint | 'bar'): Mark => ({ overlay: { kind: 'vline', at: point } });
export const onFloorLine = (a: Joint, b: Joint): Mark => ({ overlay: { kind: 'floor', a, b } });
/**
 * Joins the same two joints as `TRUNK_LINE` but also sets `back: 1`, so the two are not
 * interchangeable. The tables mostly use this one where the text is about the back or lower back.
 */
export const BACK_LINE: Mark = { overlay: { kind: 'segment', a: 'pelvis', b: 'chest', back: 1 } };
/**
 * Needs the waist as a middle point, since two endpoints alone could not tell an arched back from
 * a straight one.
 */
export const BACK_ARCH: Mark = { overlay: { kind: 'arch', a: 'pelvis', m: 'waist', b: 'chest' } };
export const TRUNK_LINE = line('pelvis', 'chest');
export const BODY_LINE = line('ankleR', 'shoulderR');
export const UPPER_ARM_LINE = line('shoulderR', 'elbowR');
/**
 * Fixed to the right foot. Cues about the left foot call `onFloorLine('ankleL', 'toeL')` instead.
 */
export const FOOT_DOWN = onFloorLine('ankleR', 'toeR');
