/*
 * Turns each workout collected from a training source into a FIT activity file of its own. The
 * messages follow a fixed order: the file id, the start of the timer, the sets, the stop of the
 * timer, and then the summaries for lap, session and activity. All the summaries take their times
 * from the start of the first set and the end of the last, so they agree with each other.
 */
import type { TrainingSource } from '@/model/export/exportSource';
import { collectFitWorkouts, type FitSet, type FitWorkout } from '@/model/export/fitWorkouts';
import { fitExerciseCategory } from './exerciseCategory';
import { type FitField, FitWriter, fitTimestamp } from './fitWriter';

const FIT_MIME = 'application/vnd.ant.fit';

// Numbers of the FIT profile.
const MESSAGE = { fileId: 0, session: 18, lap: 19, event: 21, activity: 34, set: 225 };
const EVENT = { timer: 0, session: 8, lap: 9, activity: 26 };
const EVENT_TYPE = { start: 0, stop: 1, stopAll: 4 };
const [ACTIVITY_FILE, DEVELOPMENT, TRAINING, STRENGTH_TRAINING, ACTIVE_SET, MANUAL] = [4, 255, 10, 20, 1, 0];
/**
 * Weights are stored in sixteenths: 62.5 becomes 1000.
 */
const WEIGHT_SCALE = 16;

export function buildFitFiles(source: TrainingSource): File[] {
  // Counts the workouts of each date within one export, so that the second of a day gets the
  // suffix -2 while the first has none.
  const ofDate = new Map<string, number>();
  return collectFitWorkouts(source).map((workout) => {
    const number = (ofDate.get(workout.date) ?? 0) + 1;
    ofDate.set(workout.date, number);
    return new File([encodeFitWorkout(workout)], `trenirovka-${workout.date}${number > 1 ? `-${number}` : ''}.fit`, {
      type: FIT_MIME,
    });
  });
}

/**
 * The sets must be in order of time, because only the first and the last determine the span. A
 * workout without sets throws.
 */
function encodeFitWorkout({ sets }: FitWorkout): Uint8Array<ArrayBuffer> {
  const [first, last] = [sets[0], sets.at(-1)];
  if (!first || !last) throw new Error('В тренировке нет подходов');
  // A set's end is in milliseconds and its duration in seconds, hence the factor. The timestamps
  // count seconds, and `elapsed` goes back to milliseconds: 210 seconds are written as 210000.
  const start = fitTimestamp(first.end - first.duration * 1000);
  const end = fitTimestamp(last.end);
  const elapsed = (end - start) * 1000;
  // The offset is in minutes and negative east of Greenwich: three hours ahead it is -180, which
  // adds 10800 seconds. It is taken for the date of the workout, so daylight saving time is that
  // of the day itself.
  const localEnd = end - new Date(last.end).getTimezoneOffset() * 60;
  const event = (at: number, kind: number, type: number): FitField[] => [
    [253, 'uint32', at],
    [0, 'enum', kind],
    [1, 'enum', type],
  ];
  // Lap and session share these two durations. Both hold the full span, rests included.
  const times: FitField[] = [
    [7, 'uint32', elapsed],
    [8, 'uint32', elapsed],
  ];

  const file = new FitWriter();
  file.message(MESSAGE.fileId, 0, [
    [0, 'enum', ACTIVITY_FILE],
    [1, 'uint16', DEVELOPMENT],
    [2, 'uint16', 0],
    [3, 'uint32z', 1],
    [4, 'uint32', start],
  ]);
  file.message(MESSAGE.event, 1, event(start, EVENT.timer, EVENT_TYPE.start));
  // The second argument stays the same for messages with the same fields: all sets use 2, and both
  // timer events use 1.
  for (const [index, set] of sets.entries()) file.message(MESSAGE.set, 2, setFields(set, index));
  file.message(MESSAGE.event, 1, event(end, EVENT.timer, EVENT_TYPE.stopAll));
  file.message(MESSAGE.lap, 3, [
    ...event(end, EVENT.lap, EVENT_TYPE.stop),
    [2, 'uint32', start],
    ...times,
    [25, 'enum', TRAINING],
    [39, 'enum', STRENGTH_TRAINING],
    [254, 'uint16', 0],
  ]);
  file.message(MESSAGE.session, 4, [
    ...event(end, EVENT.session, EVENT_TYPE.stop),
    [2, 'uint32', start],
    [5, 'enum', TRAINING],
    [6, 'enum', STRENGTH_TRAINING],
    ...times,
    [25, 'uint16', 0],
    [26, 'uint16', 1],
    [254, 'uint16', 0],
  ]);
  file.message(MESSAGE.activity, 5, [
    [253, 'uint32', end],
    [0, 'uint32', elapsed],
    [1, 'uint16', 1],
    [2, 'enum', MANUAL],
    [3, 'enum', EVENT.activity],
    [4, 'enum', EVENT_TYPE.stop],
    [5, 'uint32', localEnd],
  ]);
  return file.bytes();
}

/**
 * Field numbers have a meaning only within their message: 254 is the end time here, but an index
 * in the lap and the session. The start is the end less the duration. A missing weight is passed
 * on as undefined, not as 0, and is then absent from the message.
 */
function setFields({ exercise, reps, weight, end, duration }: FitSet, index: number): FitField[] {
  return [
    [254, 'uint32', fitTimestamp(end)],
    [0, 'uint32', duration * 1000],
    [3, 'uint16', reps],
    [4, 'uint16', weight === undefined ? undefined : Math.round(weight * WEIGHT_SCALE)],
    [5, 'uint8', ACTIVE_SET],
    [6, 'uint32', fitTimestamp(end) - duration],
    [7, 'uint16', fitExerciseCategory(exercise)],
    [9, 'uint16', 0],
    [10, 'uint16', index],
  ];
}
