/*
 * Renders a list with one labelled item per entry; the mark picks the CSS modifier class and
 * doubles as the React key, so a mark may occur once per legend.
 */
import './Legend.css';

interface LegendProps {
  readonly entries: readonly {
    readonly mark: 'earned' | 'received' | 'plan' | 'bar' | 'ghost';
    readonly label: string;
  }[];
  readonly testId?: string | undefined;
}

/** Names the lines or bars of the chart above it. */
export function Legend({ entries, testId }: LegendProps) {
  return (
    <ul className="money-legend" data-testid={testId}>
      {entries.map(({ mark, label }) => (
        <li key={mark} className={`money-legend__entry money-legend__entry--${mark}`}>
          {label}
        </li>
      ))}
    </ul>
  );
}
