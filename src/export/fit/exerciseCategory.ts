/**
 * Finds the category number for the name of an exercise, Russian or English, by trying patterns
 * from top to bottom; a name that fits none gets the fallback number.
 */
const UNKNOWN = 0xfffe;

/** The categories of the FIT profile. The first line that fits wins, so the narrower names stand first. */
const CATEGORIES: readonly (readonly [name: RegExp, category: number])[] = [
  [/становая|румынская|м[её]ртвая/i, 8],
  [/присед|squat/i, 28],
  [/выпад|lunge/i, 17],
  [/жим\s+л[её]жа|жим\s+штанги\s+лёжа|bench/i, 0],
  [/жим\s+ног/i, 28],
  [/сгибани.*ног/i, 15],
  [/жим.*(стоя|сидя|над головой|плеч|арнольд)|армейский/i, 24],
  [/разведени|бабочк|flye/i, 9],
  [/махи|lateral/i, 14],
  [/тяга.*(блок|верхн).*груд|подтягиван|pull/i, 21],
  [/тяга|row/i, 23],
  [/отжиман|push/i, 22],
  [/француз|трицепс|разгибани.*рук/i, 30],
  [/сгибани.*рук|бицепс|curl/i, 7],
  [/икр|носк/i, 1],
  [/планк|plank/i, 19],
  [/скручиван|пресс|crunch/i, 6],
  [/ягодичн.*мост|мостик|hip thrust/i, 10],
  [/гиперэкстенз/i, 13],
  [/шраг/i, 26],
];

/**
 * «Румынская тяга» stops at the first line and gives 8; the general line for «тяга» further down
 * would give 23. The patterns have no global flag, so `test` carries no position over to the next
 * call.
 */
export function fitExerciseCategory(exercise: string): number {
  return CATEGORIES.find(([name]) => name.test(exercise))?.[1] ?? UNKNOWN;
}
