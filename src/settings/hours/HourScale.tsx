import './HourScale.css';

/** The numbers of the hours, each over its place on a line of 24. */
export function HourScale({ step }: { readonly step: number }) {
  const hours = Array.from({ length: 24 / step + 1 }, (_, mark) => mark * step);
  return (
    <div className="hour-scale" aria-hidden="true">
      {hours.map((hour) => (
        <span key={hour}>{hour}</span>
      ))}
    </div>
  );
}
