/** Prints each figure as it comes, beside its limit if it has one, and collects those that are over it. */
export function limitTable() {
  const misses: string[] = [];
  function row(name: string, figure: number, limit?: number): void {
    const isOver = limit !== undefined && !(figure <= limit);
    const verdict = limit === undefined ? '' : `  of ${limit}${isOver ? '  OVER' : ''}`;
    console.log(`${name.padEnd(66)}${figure.toFixed(figure < 10 && figure % 1 ? 2 : 0).padStart(8)}${verdict}`);
    if (isOver) misses.push(`${name.trim()}: ${figure.toFixed(2)}`);
  }
  return { row, misses };
}
