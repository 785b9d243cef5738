/*
 * Describes the arm exercises as data: an entry joins the function that poses the figure, the
 * muscles that work, and the sequence of captioned shots that explain the technique. The pose
 * functions are only referenced here, not called, while the shot and muscle helpers run once, when
 * the module loads. Captions are in Russian and are written for the person who trains. The body
 * points and guides named in a shot have to illustrate its caption, so text and arguments are
 * edited together. Nothing is computed from one entry to the next, which means an exercise can be
 * changed without touching its neighbours.
 */
import {
  barbellCurlPose,
  concentrationCurlPose,
  hammerCurlPose,
  overheadTricepPose,
  preacherCurlPose,
} from '@/animation/poses/armPoses';
import { assistedDipPose, dipTricepPose } from '@/animation/poses/barPoses';
import { cableCurlPose, tricepPushdownPose } from '@/animation/poses/cablePoses';
import { leverDipPose, machineDipPose, machineTricepExtPose } from '@/animation/poses/pressMachinePoses';
import { closeGripBenchPose, skullCrusherPose } from '@/animation/poses/pressPoses';
import { leverCurlPose, machineCurlPose } from '@/animation/poses/pullMachinePoses';
import {
  ARM,
  ARMS,
  at,
  BACK_LINE,
  BOTH_ENDS,
  cue,
  FROM_FRONT,
  LEG,
  level,
  on,
  overviewShot,
  plumb,
  TRUNK,
  TRUNK_LINE,
  UPPER_ARM_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * The keys are exercise ids, and `satisfies` checks the entries against `Techniques` while keeping
 * the exact keys in the type. A shot list opens with one general sentence, then has three cues: a
 * short title, an instruction, what to show. In 'bi-close-grip-bench' the path of the bar is shown
 * with chest, hand and shoulder plus `plumb('bar')`, matching a caption about lowering to the
 * chest. `bic` leads the seven curls and `tri` the other nine entries, in step with their opening
 * sentences. The two numbers given for a muscle add up to at most 1, as in 0.2 and 0.8.
 */
export const ARM_TECHNIQUES = {
  'bi-barbell-curl': {
    pose: barbellCurlPose,
    muscles: { bic: P(0.2, 0.8), fore: A(0.2, 0.45), delt: H(0.1, 0.2), abs: H(0.2, 0.2) },
    shots: [
      overviewShot('Штангу поднимают бицепсы, помогают предплечья.'),
      cue('Локти', 'Локти у корпуса и не уходят вперёд.', ARM, UPPER_ARM_LINE),
      cue('Корпус', 'Стойте ровно, не забрасывайте штангу спиной.', TRUNK, BACK_LINE),
      cue('Низ', 'Опускайте медленно, почти до прямых рук.', ARM, BOTH_ENDS),
    ],
  },
  'bi-hammer-curl': {
    pose: hammerCurlPose,
    muscles: { bic: P(0.2, 0.75), fore: P(0.2, 0.7), delt: H(0.1, 0.15), abs: H(0.2, 0.15) },
    shots: [
      overviewShot('Нейтральный хват нагружает бицепсы и предплечья.'),
      cue('Хват', 'Ладони смотрят друг на друга, запястья прямые.', on('elbowR', 'handR')),
      cue('Локти', 'Локти неподвижны, двигаются только предплечья.', ARM, UPPER_ARM_LINE, BOTH_ENDS),
      cue('Корпус', 'Плечи опущены, корпус не раскачивается.', TRUNK, BACK_LINE),
    ],
  },
  'bi-concentration-curl': {
    pose: concentrationCurlPose,
    muscles: { bic: P(0.2, 0.8), fore: A(0.2, 0.4), erector: H(0.2, 0.1) },
    shots: [
      overviewShot('Бицепс работает изолированно, пик усилия вверху.'),
      cue('Упор', 'Локоть упирается во внутреннюю сторону бедра.', on('shoulderR', 'elbowR', 'kneeR'), UPPER_ARM_LINE),
      cue('Верх', 'Поднимите гантель к плечу и задержитесь на секунду.', ARM),
      cue('Корпус', 'Корпус неподвижен, свободная рука на колене.', TRUNK, BACK_LINE),
    ],
  },
  'bi-cable-curl': {
    pose: cableCurlPose,
    muscles: { bic: P(0.25, 0.75), fore: A(0.2, 0.4), abs: H(0.2, 0.2) },
    shots: [
      overviewShot('Работают бицепсы, трос не даёт им отдохнуть внизу.'),
      cue('Локти', 'Прижмите локти к бокам и не выводите их вперёд.', ARM, UPPER_ARM_LINE),
      cue('Амплитуда', 'Сгибайте до конца и плавно разгибайте руки.', ARM, BOTH_ENDS),
      cue('Стойка', 'Стойте в шаге от блока, не отклоняясь назад.', TRUNK, BACK_LINE),
    ],
  },
  'bi-machine-curl': {
    pose: machineCurlPose,
    muscles: { bic: P(0.2, 0.8), fore: A(0.15, 0.4), abs: H(0.1, 0.1) },
    shots: [
      overviewShot('Рукоять поднимают бицепсы, руки лежат на упоре.'),
      cue('Локти', 'Локти на оси тренажёра и не отрываются от подушки.', ARM, UPPER_ARM_LINE),
      cue('Верх', 'Сожмите бицепсы вверху, запястья не сгибайте.', on('elbowR', 'handR', 'head')),
      cue('Низ', 'Разгибайте руки медленно и не до самого упора.', ARM, BOTH_ENDS),
    ],
  },
  'bi-lever-curl': {
    pose: leverCurlPose,
    muscles: { bic: P(0.2, 0.8), fore: A(0.2, 0.4), abs: H(0.1, 0.15) },
    shots: [
      overviewShot('Бицепсы поднимают рычаг с дисками.'),
      cue('Сиденье', 'Край подушки под мышками, плечи опущены.', on('shoulderR', 'elbowR', 'chest'), UPPER_ARM_LINE),
      cue('Темп', 'Поднимайте без рывка, опускайте за две-три секунды.', ARM, BOTH_ENDS),
      cue('Корпус', 'Не привставайте и не откидывайтесь назад.', TRUNK, BACK_LINE),
    ],
  },
  'bi-preacher-curl': {
    pose: preacherCurlPose,
    muscles: { bic: P(0.25, 0.75), fore: A(0.2, 0.45), delt: H(0.1, 0.1) },
    shots: [
      overviewShot('Скамья исключает раскачку: работают только сгибатели рук.'),
      cue('Упор', 'Руки от подмышек до локтей лежат на подушке.', ARM, UPPER_ARM_LINE),
      cue('Низ', 'Внизу не бросайте штангу и оставляйте локти мягкими.', ARM, BOTH_ENDS),
      cue('Верх', 'Поднимайте почти до вертикали, запястья прямые.', on('elbowR', 'handR', 'shoulderR')),
    ],
  },
  'bi-tricep-pushdown': {
    pose: tricepPushdownPose,
    muscles: { tri: P(0.2, 0.8), fore: H(0.2, 0.2), abs: H(0.2, 0.2) },
    shots: [
      overviewShot('Рукоять вниз давят трицепсы.'),
      cue('Локти', 'Локти прижаты к бокам и остаются на месте.', ARM, UPPER_ARM_LINE, BOTH_ENDS),
      cue('Низ', 'Разогните руки полностью и задержитесь на секунду.', on('elbowR', 'handR', 'hipR')),
      cue('Корпус', 'Лёгкий наклон вперёд; не наваливайтесь на рукоять.', TRUNK, BACK_LINE),
    ],
  },
  'bi-skull-crusher': {
    pose: skullCrusherPose,
    muscles: { tri: P(0.2, 0.8), fore: H(0.25, 0.2), delt: H(0.15, 0.15) },
    shots: [
      overviewShot('Штангу поднимают трицепсы, тяжелее всего внизу.'),
      cue('Плечи', 'Плечи чуть наклонены к голове и неподвижны.', ARM, UPPER_ARM_LINE, BOTH_ENDS),
      cue('Низ', 'Медленно опускайте гриф за макушку, не на лицо.', on('head', 'elbowR', 'handR')),
      cue('Локти', 'Локти смотрят вверх и не расходятся в стороны.', ARM, at(0, 0.5, 1)),
    ],
  },
  'bi-overhead-tricep': {
    pose: overheadTricepPose,
    muscles: { tri: P(0.2, 0.8), delt: H(0.2, 0.2), abs: H(0.25, 0.25), fore: H(0.2, 0.15) },
    shots: [
      overviewShot('Работают трицепсы, за головой они сильно растянуты.'),
      cue('Локти', 'Локти смотрят вверх и держатся близко к голове.', ARM, UPPER_ARM_LINE),
      cue(
        'Гантель',
        'Крепко держите гантель двумя руками, опускайте плавно.',
        on('head', 'elbowR', 'handR'),
        BOTH_ENDS,
      ),
      cue('Корпус', 'Живот подтянут, поясница не прогибается.', TRUNK, BACK_LINE),
    ],
  },
  'bi-close-grip-bench': {
    pose: closeGripBenchPose,
    muscles: { tri: P(0.2, 0.8), pec: A(0.2, 0.6), delt: A(0.15, 0.45), fore: H(0.2, 0.2) },
    shots: [
      overviewShot('Узкий хват переносит основную работу на трицепсы.'),
      cue('Хват', 'Кисти на ширине плеч: более узкий хват вредит запястьям.', ARMS, FROM_FRONT, BOTH_ENDS),
      cue('Локти', 'Локти идут вдоль корпуса, не в стороны.', ARM),
      cue(
        'Траектория',
        'Опускайте гриф к низу груди и жмите до прямых рук.',
        on('chest', 'handR', 'shoulderR'),
        plumb('bar'),
        BOTH_ENDS,
      ),
    ],
  },
  'bi-dip-tricep': {
    pose: dipTricepPose,
    muscles: { tri: P(0.2, 0.8), pec: A(0.15, 0.5), delt: A(0.15, 0.5), abs: H(0.2, 0.2), fore: H(0.25, 0.15) },
    shots: [
      overviewShot('С прямым корпусом основная работа достаётся трицепсам.'),
      cue('Корпус', 'Держите корпус вертикально, взгляд вперёд.', TRUNK, TRUNK_LINE),
      cue('Локти', 'Локти идут назад; плечи не опускайте ниже локтей.', ARM),
      cue('Верх', 'Выжимайте себя до прямых рук, плечи вниз от ушей.', ARM, BOTH_ENDS),
    ],
  },
  'bi-assisted-dip': {
    pose: assistedDipPose,
    muscles: { tri: P(0.2, 0.75), pec: A(0.15, 0.55), delt: A(0.15, 0.45), abs: H(0.2, 0.15) },
    shots: [
      overviewShot('Работают трицепсы и грудные, противовес облегчает подъём.'),
      cue('Платформа', 'Сначала возьмитесь за брусья, затем ставьте колени.', LEG, BOTH_ENDS),
      cue('Глубина', 'Опускайте плечи не ниже локтей и только без боли.', ARM, level('elbowR')),
      cue('Корпус', 'Корпус ровный, плечи не поднимаются к ушам.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-machine-tricep-ext': {
    pose: machineTricepExtPose,
    muscles: { tri: P(0.2, 0.8), fore: H(0.15, 0.2), abs: H(0.1, 0.1) },
    shots: [
      overviewShot('Рукоять вперёд и вниз давят трицепсы.'),
      cue('Локти', 'Локти лежат на подушке, на оси тренажёра.', ARM, UPPER_ARM_LINE),
      cue('Разгибание', 'Разгибайте руки до конца, без удара в локтях.', on('elbowR', 'handR')),
      cue('Возврат', 'Сгибайте руки медленно, не поднимая плеч.', ARM, BOTH_ENDS),
    ],
  },
  'bi-machine-dip': {
    pose: machineDipPose,
    muscles: { tri: P(0.2, 0.8), pec: A(0.15, 0.45), delt: A(0.15, 0.4), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Рукояти вниз давят трицепсы, помогают грудные.'),
      cue('Локти', 'Локти смотрят назад, вверху не поднимаются выше плеч.', ARM),
      cue('Низ', 'Выжимайте рукояти вниз почти до прямых рук.', ARM, BOTH_ENDS),
      cue('Спина', 'Спина прижата к спинке, таз остаётся на сиденье.', TRUNK, BACK_LINE),
    ],
  },
  'bi-lever-dip': {
    pose: leverDipPose,
    muscles: { tri: P(0.2, 0.8), pec: A(0.15, 0.5), delt: A(0.1, 0.4), abs: H(0.15, 0.2) },
    shots: [
      overviewShot('Трицепсы отжимают вниз рычаги с дисками.'),
      cue('Плечи', 'Опустите плечи и не давайте рычагам поднять их.', on('shoulderR', 'head', 'elbowR')),
      cue('Жим', 'Давите основанием ладони, локти близко к корпусу.', ARM, BOTH_ENDS),
      cue('Корпус', 'Не наваливайтесь на рукояти весом тела.', TRUNK, BACK_LINE),
    ],
  },
} satisfies Techniques;
