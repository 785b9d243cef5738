/**
 * How the save mark moves. Its parts are always on the page, transparent, and only these animations show them: the
 * browser plays them without laying out or painting anything. The end of each would wake the page, so all parts of
 * "saved" last as long as the mark itself.
 */
import { EXIT_MS, prefersReducedMotion } from '@/ui/styles/motion';

const SAVED_VISIBLE_MS = 3000;
export const SAVED_LIFE_MS = SAVED_VISIBLE_MS + EXIT_MS;
const SPIN_MS = 850;

interface SaveMotion {
  /** From its beginning, in place of whatever is playing. */
  play(phase: 'saving' | 'saved'): void;
  stop(): void;
}

export function createSaveMotion(dot: HTMLElement): SaveMotion {
  const tokens = getComputedStyle(dot);
  const ease = (name: string) => tokens.getPropertyValue(`--ease-${name}`) || 'ease';
  const motion = (part: string, frames: Keyframe[], timing: KeyframeEffectOptions = { duration: SAVED_LIFE_MS }) =>
    new Animation(new KeyframeEffect(dot.querySelector(`.save-dot__${part}`), frames, timing));
  const isStill = prefersReducedMotion();

  const turns = [0, isStill ? 0 : 1].map((turn) => ({ opacity: 1, transform: `rotate(${turn}turn)` }));
  const saving = [motion('track', turns, { duration: SPIN_MS, iterations: Infinity })];
  const saved = isStill
    ? [motion('disc', [{ opacity: 1 }, { opacity: 1 }])]
    : [
        motion('disc', [
          at(0, { opacity: 1, transform: 'scale(0.3)', easing: ease('spring') }),
          at(300, { opacity: 1, transform: 'scale(1)' }),
          at(SAVED_VISIBLE_MS, { opacity: 1, transform: 'scale(1)', easing: ease('accelerate') }),
          at(SAVED_LIFE_MS, { opacity: 0, transform: 'scale(0.8)' }),
        ]),
        motion('halo', [
          at(0, { opacity: 0.4, transform: 'scale(1)', easing: ease('decelerate') }),
          ...[620, SAVED_LIFE_MS].map((ms) => at(ms, { opacity: 0, transform: 'scale(1.6)' })),
        ]),
        motion('cover', [
          ...[0, 120].map((ms) => at(ms, { transform: 'scaleX(1)', easing: ease('decelerate') })),
          ...[420, SAVED_LIFE_MS].map((ms) => at(ms, { transform: 'scaleX(0)' })),
        ]),
      ];
  let playing: readonly Animation[] = [];

  function switchTo(next: readonly Animation[]): void {
    for (const animation of playing) animation.cancel();
    playing = next;
    for (const animation of playing) animation.play();
  }

  return { play: (phase) => switchTo(phase === 'saving' ? saving : saved), stop: () => switchTo([]) };
}

function at(ms: number, look: Keyframe): Keyframe {
  return { ...look, offset: ms / SAVED_LIFE_MS };
}
