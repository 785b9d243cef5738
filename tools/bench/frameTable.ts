import { FRAME_MS, type Timing } from './timing';

export interface FrameTable {
  /** With an excuse, a row over the frame is shown as such but is no miss. */
  row(name: string, timing: Timing, excuse?: string): void;
  /** The rows whose median does not fit into a frame. */
  readonly misses: readonly string[];
}

const NAME_WIDTH = 58;

/** Prints each row as it comes, with a bar that is full at one frame. */
export function frameTable(): FrameTable {
  const misses: string[] = [];
  console.log(`${''.padEnd(NAME_WIDTH)}  median   first   worst  of ${FRAME_MS} ms`);
  return {
    misses,
    row(name, { median, first, worst }, excuse) {
      const figures = [median, first, worst].map((ms) => ms.toFixed(1).padStart(8)).join('');
      const bar = '█'.repeat(Math.min(FRAME_MS, Math.round(median))).padEnd(FRAME_MS, '·');
      const isOver = median > FRAME_MS;
      console.log(`${name.padEnd(NAME_WIDTH)}${figures}  ${bar}${isOver ? `  ${excuse ?? 'OVER'}` : ''}`);
      if (isOver && !excuse) misses.push(`${name} takes ${median.toFixed(1)} ms`);
    },
  };
}
