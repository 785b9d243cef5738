/*
 * Checks the timing and framing of playback against real exercises. The tests drive a playback by
 * hand with a made-up clock, so no browser or real waiting is needed. The last one goes through
 * the shots of the whole table and joins pose, solver, camera and framing, so a change in any of
 * these can make it fail.
 */
import { expect, it } from 'vitest';
import { BODY_DIMENSIONS } from './figure/dimensions';
import { solveSkeleton } from './figure/skeleton';
import { createPlayback } from './playback';
import { cameraFor } from './render/camera';
import { frameShot } from './render/framing';
import { TECHNIQUE_SPECS } from './technique/techniqueTable';
import { loadCurve, shotAt, shotStart, VIEW_ASPECT } from './timeline';

const squat = TECHNIQUE_SPECS['bi-squat'];
/**
 * Below the playback's longest step of 50 ms, so no simulated frame is cut short.
 */
const FRAME_MS = 20;

it('a repetition rises, pauses, falls and rests', () => {
  expect([0, 0.714, 1.5, 2.414, 3.3, 3.4 + 1.5].map(loadCurve)).toEqual(
    [0, 0.5, 1, 0.5, 0, 1].map((phase) => expect.closeTo(phase)),
  );
});

it('the start of a shot belongs to that shot', () => {
  for (const index of squat.shots.keys())
    expect(shotAt(squat, shotStart(squat, index))).toMatchObject({ index, within: expect.closeTo(0) });
});

// The hold ends after 6 s, but the pass then under way is finished: a cue of 3.4 s restarts once
// and is left at 6.8 s.
it.each([
  ['a cue is shown twice', 2, 6.8, 3],
  ['the overview once', 0, 6.8, 1],
  ['the last cue twice, and then the overview', 4, 6.8, 0],
])('after a jump %s', (_, chosen, seconds, next) => {
  const playback = createPlayback(squat, false);
  playback.jumpTo(chosen, 0);
  let [now, index] = [0, chosen];
  // The limit turns a playback that never moves on into a failed expectation instead of an endless
  // loop.
  while (index === chosen && now < 60_000) {
    now += FRAME_MS;
    index = playback.advance(FRAME_MS, now).index;
  }
  expect([now / 1000, index]).toEqual([expect.closeTo(seconds, 1), next]);
});

it('a long absence does not skip ahead', () => {
  expect(createPlayback(squat, false).advance(60_000, 60_000).phase).toBe(loadCurve(0.05));
});

it.each([
  ['glides within one view', TECHNIQUE_SPECS['bi-bench-press'], false],
  ['cuts from the side to the front', TECHNIQUE_SPECS['bi-sumo-deadlift'], true],
])('the framing %s', (_, spec, isThereAtOnce) => {
  const playback = createPlayback(spec, false);
  playback.jumpTo(1, 0);
  const { shot, framing } = playback.advance(FRAME_MS, FRAME_MS);
  // One frame of 20 ms glides only about 5% of the way, while a cut lands on the target at once.
  expect(Math.abs(framing.h - frameShot(spec, shot, VIEW_ASPECT).h) < 1e-9).toBe(isThereAtOnce);
});

it('without motion a shot stands at its peak with its line', () => {
  const playback = createPlayback(squat, true);
  playback.jumpTo(2, 0);
  expect(playback.still()).toMatchObject({ index: 2, phase: 1, overlayAlpha: 1 });
});

it('no still picture has lost the joints that its cue speaks of', { timeout: 30_000 }, () => {
  const empty = Object.entries(TECHNIQUE_SPECS).flatMap(([id, spec]) => {
    const playback = createPlayback(spec, true);
    const isEmpty = (_: unknown, index: number) => {
      playback.jumpTo(index, 0);
      const { shot, framing, phase } = playback.still();
      const skeleton = solveSkeleton(spec.pose(phase, BODY_DIMENSIONS));
      // One visible joint is enough to pass, and a shot without `focus` is not reported.
      return shot.focus?.every((joint) => {
        const { x, y } = cameraFor(spec, shot).proj(skeleton[joint]);
        return Math.abs(y - framing.cy) > framing.h / 2 || Math.abs(x - framing.cx) > (framing.h * VIEW_ASPECT) / 2;
      });
    };
    return spec.shots.filter(isEmpty).map(({ step }) => `${id}: ${step}`);
  });
  expect(empty).toEqual([]);
});
