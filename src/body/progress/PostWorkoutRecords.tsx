/*
 * Renders a celebration: a star with sparks round it, a headline with the number of records and a
 * list row for each. It keeps no state and works out nothing about the records: value, label and
 * headline come ready to show, and newRecordsWord gives the word that goes with the number. The
 * arrow points down for an assisted record, where less help is the gain, and up for the others.
 */
import { newRecordsWord, type PostWorkoutRecord } from '@/model/progress/postWorkoutRecords';
import { Icon } from '@/ui/icons/Icon';
import { ExerciseProgressThumb } from './ExerciseProgressThumb';
import { STAR_PATH } from './StarIcon';
import './PostWorkoutRecords.css';

/**
 * Each entry becomes one spark, with its numbers handed to the stylesheet as variables: the first
 * gives --a of -150deg and --d of 104px. The angle is also the React key, so no two sparks may
 * share one.
 */
const SPARKS = [
  { degrees: -150, pixels: 104 },
  { degrees: -100, pixels: 116 },
  { degrees: -38, pixels: 100 },
  { degrees: 24, pixels: 114 },
  { degrees: 70, pixels: 102 },
  { degrees: 138, pixels: 112 },
];

interface PostWorkoutRecordsProps {
  /**
   * An exercise may come only once, as its id is the key of its row. An empty list still draws the
   * star and a count of 0, so it is for the caller to leave the section out.
   */
  readonly records: readonly PostWorkoutRecord[];
  readonly subtitle: string;
}

/** Celebrates the records of the workout that has just ended. */
export function PostWorkoutRecords({ records, subtitle }: PostWorkoutRecordsProps) {
  return (
    <section className="pws-records" data-testid="pws-records">
      <div className="pws-hero" aria-hidden="true">
        {SPARKS.map(({ degrees, pixels }) => (
          <span key={degrees} className="pws-hero-spark" style={{ '--a': `${degrees}deg`, '--d': `${pixels}px` }} />
        ))}
        <div className="pws-hero-ring">
          <svg className="pws-hero-star" viewBox="0 0 24 24" aria-hidden="true">
            <linearGradient id="pws-hero-star-fill" x1="0.2" y1="0" x2="0.8" y2="1">
              <stop offset="0" className="pws-hero-star-top" />
              <stop offset="1" className="pws-hero-star-bottom" />
            </linearGradient>
            <path d={STAR_PATH} fill="url(#pws-hero-star-fill)" />
          </svg>
        </div>
      </div>
      <h3 className="pws-records-title">
        <span className="pws-records-num">{records.length}</span> {newRecordsWord(records.length)}
      </h3>
      <p className="pws-records-sub">{subtitle}</p>
      <ul className="pws-records-list">
        {records.map((record) => (
          <li key={record.exerciseId} className="pws-record">
            <ExerciseProgressThumb exerciseId={record.exerciseId} small />
            <div className="grow">
              <div className="pws-record-name">{record.exerciseName}</div>
              <div className="pws-record-value">★ {record.value}</div>
            </div>
            <div className="pws-record-side">
              <span className="pws-record-label">{record.label}</span>
              <span className="pws-record-headline">
                {record.headline}
                <Icon name={record.assist ? 'arrowDown' : 'arrowUp'} size={16} />
              </span>
            </div>
          </li>
        ))}
      </ul>
    </section>
  );
}
