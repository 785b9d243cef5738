/*
 * Builds a filled sample document out of short rows and literals. The rows are turned into records
 * by small functions that number them by position, while clients, programs and days carry ids
 * written by hand. Records point at each other by these ids as plain text, which the compiler does
 * not check, so a row that is moved or renamed can leave a reference pointing at something else.
 * Programs are built first, because each session looks up its day in them.
 */
import type { AppState } from '@/model/records/appState';
import type { Client } from '@/model/records/client';
import type { Exercise, ExerciseDifficulty } from '@/model/records/exercise';
import type { Note, NoteKind } from '@/model/records/note';
import type { Program, ProgramDay } from '@/model/records/program';
import type { Session, SessionStatus } from '@/model/records/session';
import { createEmptyAppState } from './emptyState';

/** A small sample business with fixed dates. Every call gives a document that shares nothing with another. */
export function createDemoAppState(): AppState {
  // The sessions are resolved against the same programs that go into the document. The empty state
  // is spread first, so the five lists named after it replace its own and everything else stays
  // empty.
  const programs = demoPrograms();
  return {
    ...createEmptyAppState(),
    clients: demoClients(),
    exercises: EXERCISES.map(toExercise),
    programs,
    notes: NOTES.map(toNote),
    sessions: SESSIONS.map((row, index) => toSession(row, index, programs)),
  };
}

/**
 * Programs, sessions and notes refer to these ids. The sessionsLeft numbers are written by hand,
 * so adding a finished session to SESSIONS does not lower them. Two clients may follow one
 * program: c1 and c3 both have p1, though the program itself names only c1.
 */
function demoClients(): Client[] {
  // The literals stand inside the function, so each call makes new clients with new tag arrays,
  // and editing one document leaves the next as it was.
  return [
    {
      id: 'c1',
      name: 'Игорь Савин',
      initials: 'ИС',
      color: '#6d5dfc',
      goal: 'Набор массы',
      status: 'active',
      phone: '+7 900 000-00-01',
      sessionsLeft: 8,
      programId: 'p1',
      joinedAt: '2026-02-10',
      tags: ['силовая', 'набор массы'],
    },
    {
      id: 'c2',
      name: 'Ольга Жукова',
      initials: 'ОЖ',
      color: '#ff7a9c',
      goal: 'Похудение',
      status: 'active',
      phone: '+7 900 000-00-02',
      sessionsLeft: 2,
      programId: 'p2',
      joinedAt: '2026-03-02',
      tags: ['кардио', 'похудение'],
    },
    {
      id: 'c3',
      name: 'Денис Орлов',
      initials: 'ДО',
      color: '#3fd0c9',
      goal: 'Подготовка к соревнованиям',
      status: 'active',
      phone: '+7 900 000-00-03',
      sessionsLeft: 12,
      programId: 'p1',
      joinedAt: '2026-01-18',
      tags: ['силовая', 'пауэрлифтинг'],
    },
    {
      id: 'c4',
      name: 'Мария Лебедева',
      initials: 'МЛ',
      color: '#ffb547',
      goal: 'Поддержание формы',
      status: 'paused',
      phone: '+7 900 000-00-04',
      sessionsLeft: 0,
      programId: null,
      joinedAt: '2025-11-05',
      tags: ['функциональный тренинг'],
    },
    {
      id: 'c5',
      name: 'Павел Громов',
      initials: 'ПГ',
      color: '#8ea0ff',
      goal: 'Реабилитация спины',
      status: 'finished',
      phone: '+7 900 000-00-05',
      sessionsLeft: 0,
      programId: null,
      joinedAt: '2025-09-22',
      tags: ['реабилитация'],
    },
  ];
}

/**
 * Five of the six places that are not the flag hold text or a text union, so two swapped strings
 * can pass the type check and end up in the wrong fields.
 */
type ExerciseRow = readonly [
  name: string,
  group: string,
  equipment: string,
  difficulty: ExerciseDifficulty,
  isBodyweight: boolean,
  description: string,
];

/**
 * The position of a row is its id: the first is e1 and the tenth e10. The programs refer to these
 * ids, so a new row belongs at the end. One put in above e9 would take that id, and every plan
 * with e9 would show the wrong exercise.
 */
const EXERCISES: readonly ExerciseRow[] = [
  ['Приседания со штангой', 'Ноги', 'Штанга', 'intermediate', false, 'Нагружают квадрицепсы и ягодицы.'],
  ['Жим штанги лежа', 'Грудь', 'Штанга, скамья', 'intermediate', false, 'Развивает грудные мышцы и трицепсы.'],
  ['Тяга штанги в наклоне', 'Спина', 'Штанга', 'intermediate', false, 'Укрепляет широчайшие и середину спины.'],
  ['Становая тяга', 'Спина', 'Штанга', 'advanced', false, 'Развивает силу спины, ягодиц и бёдер.'],
  ['Жим гантелей сидя', 'Плечи', 'Гантели', 'beginner', false, 'Нагружает передние и средние дельты.'],
  ['Подъём ног в висе', 'Кор', 'Турник', 'intermediate', true, 'Укрепляет пресс и сгибатели бедра.'],
  ['Выпады с гантелями', 'Ноги', 'Гантели', 'beginner', false, 'Развивают ноги, ягодицы и равновесие.'],
  ['Подтягивания широким хватом', 'Спина', 'Турник', 'advanced', true, 'Развивают широчайшие мышцы.'],
  ['Планка', 'Кор', 'Без оборудования', 'beginner', true, 'Учит мышцы кора держать корпус.'],
  ['Бёрпи', 'Всё тело', 'Без оборудования', 'intermediate', true, 'Развивает общую выносливость.'],
];

function toExercise(
  [name, muscleGroup, equipment, difficulty, isBodyweight, description]: ExerciseRow,
  index: number,
): Exercise {
  // The index starts at 0 and the ids at 1.
  return { id: `e${index + 1}`, name, muscleGroup, equipment, difficulty, description, source: 'custom', isBodyweight };
}

/**
 * Entry rows name an exercise by its place in EXERCISES, and day ids must be unique across all
 * programs, since a session finds its program through the day alone. A null clientId leaves a
 * program without a client, as with p3.
 */
function demoPrograms(): Program[] {
  return [
    {
      id: 'p1',
      name: 'Силовая база — набор массы',
      goal: 'Прибавить в силе и мышечной массе на базовых движениях.',
      durationWeeks: 8,
      clientId: 'c1',
      days: [
        day('p1d1', 'День 1 · Низ тела', [
          ['e1', 4, '6-8', 120, 'Приседать до параллели, не ниже.'],
          ['e7', 3, '10-12', 90],
          ['e9', 3, '45 сек', 60],
        ]),
        day('p1d2', 'День 2 · Верх тела (жим)', [
          ['e2', 4, '5-8', 120, 'Беречь правое плечо: локти ближе к корпусу.'],
          ['e5', 3, '10-12', 90],
          ['e6', 3, '12-15', 60],
        ]),
        day('p1d3', 'День 3 · Верх тела (тяга)', [
          ['e4', 4, '5-6', 150],
          ['e3', 4, '8-10', 90],
          ['e8', 3, 'макс.', 90],
        ]),
      ],
    },
    {
      id: 'p2',
      name: 'Жиросжигание — круговой формат',
      goal: 'Снизить процент жира и поднять выносливость.',
      durationWeeks: 6,
      clientId: 'c2',
      days: [
        day('p2d1', 'Круг A', [
          ['e10', 4, '45 сек', 30],
          ['e7', 4, '16', 30],
          ['e9', 4, '40 сек', 30],
        ]),
        day('p2d2', 'Круг B', [
          ['e1', 4, '15', 30],
          ['e6', 4, '15', 30],
          ['e5', 4, '12', 30],
        ]),
      ],
    },
    {
      id: 'p3',
      name: 'Функциональный тренинг — поддержание',
      goal: 'Сохранить форму при одной-двух тренировках в неделю.',
      durationWeeks: 4,
      clientId: null,
      days: [
        day('p3d1', 'Полное тело', [
          ['e10', 3, '30 сек', 45],
          ['e7', 3, '12', 60],
          ['e9', 3, '40 сек', 45],
        ]),
      ],
    },
  ];
}

/**
 * The repetitions are text because they also hold ranges, times and 'макс.'; the rest is in
 * seconds.
 */
type EntryRow = readonly [exerciseId: string, sets: number, reps: string, restSec: number, note?: string];

/**
 * Gives each entry an id made of the day's id and its place, which is not the id of the exercise:
 * the second entry of p1d1 is p1d1e2 and points at exercise e7. The same exercise can thus stand
 * in several days and still be told apart. A missing note becomes an empty text.
 */
function day(id: string, name: string, entries: readonly EntryRow[]): ProgramDay {
  const exercises = entries.map(([exerciseId, sets, reps, restSec, note = ''], index) => ({
    id: `${id}e${index + 1}`,
    exerciseId,
    sets,
    reps,
    restSec,
    note,
  }));
  return { id, name, exercises };
}

/**
 * completedEntries is a number of entries counted from the top of the day, so a row cannot say
 * that a middle one was skipped. A null dayId stands for a session outside any program.
 */
type SessionRow = readonly [
  clientId: string,
  dayId: string | null,
  date: string,
  time: string,
  status: SessionStatus,
  completedEntries: number,
  comment?: string,
];

/**
 * The rows are grouped by client and not sorted by date: those of May come last. Whoever needs
 * them in order has to sort them. Ids follow the position, so a row put in the middle renumbers
 * all the sessions after it.
 */
const SESSIONS: readonly SessionRow[] = [
  ['c1', 'p1d1', '2026-06-10', '07:00', 'done', 3, 'Присед уверенный, можно добавить вес.'],
  ['c1', 'p1d2', '2026-06-12', '07:00', 'done', 2, 'Тянуло плечо, закончили раньше.'],
  ['c1', 'p1d3', '2026-06-15', '07:00', 'done', 3],
  ['c1', 'p1d1', '2026-06-17', '07:00', 'done', 3],
  ['c1', 'p1d2', '2026-06-19', '07:00', 'cancelled', 0, 'Уехал в командировку.'],
  ['c1', 'p1d3', '2026-06-22', '07:00', 'done', 3],
  ['c1', 'p1d1', '2026-06-24', '07:00', 'done', 3, 'Новый рабочий вес в приседе.'],
  ['c1', 'p1d2', '2026-06-27', '07:00', 'planned', 0],
  ['c1', 'p1d3', '2026-06-29', '07:00', 'planned', 0],
  ['c2', 'p2d1', '2026-06-11', '11:00', 'done', 3],
  ['c2', 'p2d2', '2026-06-13', '11:00', 'done', 3],
  ['c2', 'p2d1', '2026-06-18', '11:00', 'done', 2, 'Не выспалась, сократили круг.'],
  ['c2', 'p2d2', '2026-06-20', '11:00', 'done', 3],
  ['c2', 'p2d1', '2026-06-25', '11:00', 'done', 3, 'Все круги без лишних пауз.'],
  ['c2', 'p2d2', '2026-06-27', '11:00', 'planned', 0],
  ['c3', 'p1d1', '2026-06-14', '12:30', 'done', 3],
  ['c3', 'p1d2', '2026-06-21', '12:30', 'done', 3, 'Отработали жим с паузой.'],
  ['c3', 'p1d3', '2026-06-27', '12:30', 'planned', 0],
  ['c4', null, '2026-06-08', '17:00', 'done', 0, 'Лёгкая тренировка перед отпуском.'],
  ['c4', null, '2026-06-27', '17:00', 'cancelled', 0, 'Продлила паузу.'],
  ['c5', null, '2026-05-20', '10:00', 'done', 0, 'Спина не беспокоит.'],
  ['c5', null, '2026-05-27', '10:00', 'done', 0, 'Последнее занятие курса.'],
];

/**
 * Takes the program from the day and not from the client, so a row needs to name the day only:
 * 'p1d1' leads to p1 for c1 and c3 alike.
 */
function toSession(
  [clientId, dayId, date, time, status, completedEntries, comment = '']: SessionRow,
  index: number,
  programs: readonly Program[],
): Session {
  // A null dayId equals no day's id, so program stays undefined, programId becomes null and the
  // list of entries is empty.
  const program = programs.find(({ days }) => days.some(({ id }) => id === dayId));
  const entries = program?.days.find(({ id }) => id === dayId)?.exercises ?? [];
  // The completed ids are those of the day's entries, not of the exercises. The second row has
  // p1d2 with 2 completed, which gives p1d2e1 and p1d2e2 and leaves out p1d2e3. A count above the
  // length of the day would simply take all its entries.
  return {
    id: `se${index + 1}`,
    clientId,
    programId: program?.id ?? null,
    dayId,
    date,
    time,
    status,
    comment,
    sessionType: null,
    completedExerciseIds: entries.slice(0, completedEntries).map(({ id }) => id),
  };
}

/**
 * The due date stands before the date of creation. Both are text, so the compiler would not notice
 * them swapped.
 */
type NoteRow = readonly [
  kind: NoteKind,
  done: boolean,
  clientId: string,
  dueDate: string | null,
  createdAt: string,
  text: string,
];

/**
 * In these rows the tasks have a due date and the plain notes have null. The texts mention clients
 * by name, so they have to be changed together with demoClients.
 */
const NOTES: readonly NoteRow[] = [
  ['task', false, 'c3', '2026-06-29', '2026-06-25', 'Расписать Денису подводку к соревнованиям.'],
  ['task', false, 'c2', '2026-06-27', '2026-06-24', 'Напомнить Ольге о продлении пакета.'],
  ['note', false, 'c1', null, '2026-06-23', 'Игорь бережёт правое плечо в жимах.'],
  ['task', false, 'c4', '2026-06-30', '2026-06-20', 'Узнать у Марии, когда она вернётся к занятиям.'],
  ['note', true, 'c5', null, '2026-06-10', 'Павел получил комплекс для спины на дом.'],
];

/**
 * Numbers the notes from n1 in the order of the rows.
 */
function toNote([kind, done, clientId, dueDate, createdAt, text]: NoteRow, index: number): Note {
  return { id: `n${index + 1}`, kind, text, done, clientId, dueDate, createdAt };
}
