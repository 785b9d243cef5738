/*
 * Makes the training programs and hands them out to the clients. The templates first become
 * general programs; then the persons are walked in order, and each gets a general program or a
 * copy under his own name. Clients with the app who train alone also get an assignment. The
 * persons come back as new objects with programId filled in, so later steps must use the returned
 * list and not the one passed in.
 */
import { defined } from '@/core/fields';
import { mergeBuiltinExercises } from '@/model/exercises/builtinOverlay';
import type { AppState } from '@/model/records/appState';
import type { Exercise } from '@/model/records/exercise';
import type { Program, ProgramAssignment } from '@/model/records/program';
import type { CardioMetrics } from '@/model/records/setPlan';
import { planOfEqualSets, planSummary } from '@/model/workouts/sets/setPlans';
import { inTurn } from './chance';
import type { Person } from './people';
import { PROGRAM_TEMPLATES, type ProgramTemplate } from './programTable';
import { instantAt, type Scene } from './scene';

interface Library extends Pick<AppState, 'exercises' | 'programs' | 'programAssignments'> {
  /** Each with the program that he trains by. */
  readonly persons: readonly Person[];
}

const SALE = { onSale: true, price: 3900, text: 'Восемь недель для самостоятельных занятий в зале' };

/** Most clients follow one of the general programs; every fifth has a copy of his own. */
export function library(scene: Scene, persons: readonly Person[]): Library {
  const general = PROGRAM_TEMPLATES.map((template, index) => ({
    ...program(scene, template),
    ...(index === 2 && { sale: SALE }),
  }));
  // A separate list, because personal copies are pushed into it. The rotation below runs over
  // general alone, so a copy made for one client can't be handed to another.
  const programs: Program[] = [...general];
  const programAssignments: ProgramAssignment[] = [];

  const enrolled = persons.map((person, index) => {
    const { card } = person;
    const template = inTurn(PROGRAM_TEMPLATES, index);
    const name = `${template.name} — ${card.name}`;
    // Clients 0, 5, 10 and so on. The copy is built anew from the template, so its days and
    // exercises have ids of their own, and name and clientId must follow the spread to replace the
    // general values.
    const own = index % 5 === 0 ? { ...program(scene, template), name, clientId: card.id } : undefined;
    if (own) programs.push(own);
    if (person.usesApp && card.selfWorkouts) {
      const assignedAt = instantAt(card.joinedAt, '10:00');
      // One step further than the program he trains by, so with more than one template he gets a
      // different one to do alone.
      const programId = inTurn(general, index + 1).id;
      programAssignments.push({ id: scene.chance.id('cpa'), clientId: card.id, programId, assignedAt });
    }
    return { ...person, card: { ...card, programId: (own ?? inTurn(general, index)).id } };
  });
  return { persons: enrolled, programs, programAssignments, exercises: mergeBuiltinExercises([ownExercise(scene)]) };
}

/**
 * The load of an entry decides its form: text is taken as reps, with a weight beside it, and
 * anything else as cardio metrics. The first two exercises of a day rest 120 seconds, later ones
 * 75, and the warm-up note goes to the first.
 */
function program({ chance }: Scene, { name, goal, days }: ProgramTemplate): Program {
  return {
    id: chance.id('p'),
    name,
    goal,
    durationWeeks: 8,
    clientId: null,
    days: Object.entries(days).map(([dayName, entries]) => ({
      id: chance.id('d'),
      name: dayName,
      exercises: entries.map(([exerciseId, sets, load, weight], position) =>
        defined({
          id: chance.id('pe'),
          exerciseId,
          ...(typeof load === 'string' ? { sets, reps: load, weight } : cardioLoad(sets, load)),
          restSec: position < 2 ? 120 : 75,
          note: position === 0 ? 'Сначала два разминочных подхода' : '',
        }),
      ),
    })),
  };
}

/**
 * Cardio has no reps to count, so they are zero and the metrics sit in the plan. The summary
 * fields are spread beside the plan and both come from the same sets, so they agree.
 */
function cardioLoad(sets: number, cardio: CardioMetrics) {
  const plan = planOfEqualSets(sets, { reps: 0, cardio });
  return { ...planSummary(plan), plan };
}

function ownExercise({ chance }: Scene): Exercise {
  return {
    id: chance.id('e'),
    name: 'Тяга резинки к поясу стоя',
    muscleGroup: 'Спина',
    equipment: 'Без оборудования',
    difficulty: 'beginner',
    description: 'Для разминки и для дома: локти вдоль корпуса, лопатки сводим в конце движения.',
    source: 'custom',
    isBodyweight: true,
  };
}
