/*
 * Draws a body picture with the measuring places marked on it, followed by written advice on
 * measuring and on photographing. A gender handed in by the caller decides the figure; without
 * one, a switch appears and its choice is kept in local state. The resulting figure picks both the
 * picture and the coordinates of the marks, so the two change together.
 */
import { useState } from 'react';
import type { Gender } from '@/model/records/client';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { MEASUREMENT_GUIDE_MARKS, measurementGuidePicture } from './guideMarks';
import './MeasurementGuideFigure.css';

/** Where the tape goes, and how to take photos that can be compared. */
export function MeasurementGuideFigure({ gender }: { readonly gender?: Gender | null | undefined }) {
  // Matters only while no gender is given. A gender that arrives later wins over this choice and
  // hides the switch.
  const [chosen, setChosen] = useState<Gender>('female');
  const figure = gender ?? chosen;
  return (
    <div className="ms-guide stack" data-testid="measure-guide">
      {!gender && (
        <SegmentedControl
          label="Фигура"
          options={[
            { value: 'female', label: 'Женщина', testId: 'measure-guide-female' },
            { value: 'male', label: 'Мужчина', testId: 'measure-guide-male' },
          ]}
          value={chosen}
          onChange={setChosen}
        />
      )}
      <svg
        className="ms-guide__figure"
        viewBox="100 30 400 745"
        role="img"
        aria-label="Где мерить: шея, грудь, талия, живот, ягодицы, рука, предплечье, бедро, икра"
        data-testid={`measure-guide-figure-${figure}`}
      >
        <image href={measurementGuidePicture(figure, 'front')} width={600} height={800} />
        {MEASUREMENT_GUIDE_MARKS.map(({ label, side, [figure]: { y, segments } }) => {
          // The side decides where the label stands, how its text is anchored and where the leader
          // line starts.
          const onLeft = side === 'left';
          // The dot sits 3 units beyond the outermost end of the segments on the label's side,
          // which is the rim of the ellipse there. Segments 200–240 and 300–340 give 197 on the
          // left and 343 on the right.
          const dotX = onLeft ? Math.min(...segments.flat()) - 3 : Math.max(...segments.flat()) + 3;
          return (
            <g key={label}>
              {segments.map(([from, to]) => {
                // Half the segment plus 3, so the ellipse overhangs both ends. A segment 200–300
                // gives rx 53 and ry 6.89; for 200–240, rx is 23 and ry would be 2.99, so the
                // minimum of 3 applies.
                const rx = (to - from) / 2 + 3;
                return <ellipse key={from} cx={(from + to) / 2} cy={y} rx={rx} ry={Math.max(3, 0.13 * rx)} />;
              })}
              <line x1={onLeft ? 172 : 428} x2={dotX} y1={y} y2={y} />
              <circle cx={dotX} cy={y} r={3.4} />
              <text x={onLeft ? 108 : 492} y={y - 5} textAnchor={onLeft ? 'start' : 'end'}>
                {label}
              </text>
            </g>
          );
        })}
      </svg>
      <h3>Как мерить</h3>
      <ol>
        <li>Утром, до еды и тренировки — тогда цифры можно сравнивать между собой.</li>
        <li>Лента горизонтально, плотно, но не сдавливая. Мышцы расслаблены.</li>
        <li>Талия — самое узкое место, живот — по пупку, ягодицы — по самым выступающим точкам.</li>
        <li>Рука — по бицепсу, бедро — под ягодицей, икра — в самом широком месте.</li>
        <li>Правую и левую сторону — по очереди, каждый раз в тех же местах.</li>
      </ol>
      <h3>Как фотографировать</h3>
      <ul>
        <li>То же место, тот же свет, облегающая одежда.</li>
        <li>Спереди, сбоку и сзади — в позе, как на шаблоне.</li>
      </ul>
    </div>
  );
}
