/*
 * Supplies technique entries for conditioning work, from ropes, sleds and medicine balls to
 * rowing, running, climbing and cycling machines. Poses come from the cardio and drill modules,
 * and the cue helpers attach captions to the body parts they talk about. Most entries set
 * `cyclic`; the rotational throw and the rowing machine leave it out. The whole table is built as
 * the module loads and holds no changing state, so the order in which entries are read does not
 * matter, while the order of shots inside an entry does: the general sentence comes first and the
 * details follow.
 */
import {
  curvedTreadmillPose,
  ellipticalPose,
  exerciseBikePose,
  rowingMachinePose,
  stairClimberPose,
  treadmillPose,
} from '@/animation/poses/cardioPoses';
import {
  battleRopesPose,
  medballRotationalThrowPose,
  medballSlamPose,
  medballWallThrowPose,
  sledPullPose,
  sledPushPose,
} from '@/animation/poses/drillPoses';
import { CAMERA_FRONT } from './cameras';
import {
  ARM,
  ARMS,
  at,
  BACK_LINE,
  BOTH_ENDS,
  cue,
  FOOT_DOWN,
  HANDS,
  KNEES,
  LEG,
  level,
  on,
  overviewShot,
  SHIN,
  TRUNK,
  TRUNK_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * The two numbers given for a muscle add up to 1 at most, which is worth keeping when values are
 * tuned: abs in the medicine ball slam has 0.2 + 0.8 = 1, already at that limit, while quad on the
 * treadmill has 0.4 + 0.2 = 0.6. The rowing machine's captions depend on their order, legs, then
 * back, then arms, because they teach the stroke in that sequence, and its leg cue carries 0, 0.6,
 * 1, a list reaching 1 in an entry without `cyclic`. A cue uses either such a list or BOTH_ENDS,
 * not both: the rowing back cue takes BOTH_ENDS instead.
 */
export const CONDITIONING_TECHNIQUES = {
  'bi-battle-ropes': {
    pose: battleRopesPose,
    cyclic: true,
    muscles: {
      delt: P(0.3, 0.6),
      fore: A(0.3, 0.45),
      bic: A(0.2, 0.4),
      abs: A(0.3, 0.35),
      quad: H(0.3, 0.15),
      glute: H(0.25, 0.15),
    },
    shots: [
      overviewShot('Волну гонят плечи и руки, ноги и пресс держат стойку.'),
      cue('Стойка', 'Полуприсед, стопы чуть шире плеч.', LEG, FOOT_DOWN),
      cue('Волна', 'Руки работают по очереди, волна доходит до крепления.', ARMS),
      cue('Корпус', 'Спина прямая, корпус не качается вслед за руками.', TRUNK, BACK_LINE),
    ],
  },
  'bi-sled-push': {
    pose: sledPushPose,
    cyclic: true,
    muscles: {
      quad: P(0.35, 0.55),
      glute: P(0.35, 0.55),
      calf: A(0.3, 0.45),
      ham: A(0.2, 0.35),
      delt: H(0.25, 0.2),
      abs: H(0.3, 0.2),
    },
    shots: [
      overviewShot('Сани толкают квадрицепсы, ягодицы и икры.'),
      cue('Наклон', 'Наклонитесь к саням, спина остаётся прямой.', TRUNK, BACK_LINE),
      cue('Руки', 'Руки жёстко упираются в стойки, толкают только ноги.', ARM),
      cue('Шаг', 'Толкайте пол назад носком, шаги частые и мощные.', KNEES),
    ],
  },
  'bi-sled-pull': {
    pose: sledPullPose,
    cyclic: true,
    muscles: {
      quad: P(0.35, 0.55),
      glute: A(0.25, 0.4),
      calf: A(0.2, 0.35),
      fore: H(0.35, 0.25),
      trap: H(0.25, 0.25),
      abs: H(0.25, 0.2),
    },
    shots: [
      overviewShot('При ходьбе назад сани тянут квадрицепсы.'),
      cue('Корпус', 'Отклонитесь назад с прямой спиной, колени согнуты.', TRUNK, BACK_LINE),
      cue('Руки', 'Руки вытянуты, стропы натянуты без рывков.', ARM),
      cue('Шаг', 'Шагайте назад с носка на пятку; путь проверьте заранее.', KNEES),
    ],
  },
  'bi-medball-slam': {
    pose: medballSlamPose,
    cyclic: true,
    muscles: {
      abs: P(0.2, 0.8),
      lat: P(0.15, 0.75),
      delt: A(0.2, 0.4),
      tri: A(0.15, 0.45),
      quad: A(0.15, 0.45),
      glute: A(0.15, 0.4),
    },
    shots: [
      overviewShot('Мяч в пол бросают пресс и широчайшие.'),
      cue('Замах', 'Вытянитесь с мячом вверх, не прогибая поясницу.', on('pelvis', 'head', 'handR')),
      cue('Бросок', 'Бросайте всем корпусом; берите мяч, который не отскакивает.', ARM),
      cue('Подъём', 'Поднимайте мяч из приседа, с прямой спиной.', TRUNK, BACK_LINE),
    ],
  },
  'bi-medball-wall-throw': {
    pose: medballWallThrowPose,
    cyclic: true,
    muscles: { quad: P(0.2, 0.8), glute: P(0.15, 0.8), delt: A(0.2, 0.55), tri: A(0.15, 0.45), abs: H(0.25, 0.25) },
    shots: [
      overviewShot('Мяч вверх отправляют ноги, руки задают направление.'),
      cue('Присед', 'Садитесь до параллели, держа мяч у груди.', LEG, level('kneeR')),
      cue('Бросок', 'Вставая, без паузы вытолкните мяч в цель.', ARM),
      cue('Приём', 'Ловите мяч мягкими руками и сразу уходите в присед.', TRUNK, BACK_LINE),
    ],
  },
  'bi-medball-rotational-throw': {
    pose: medballRotationalThrowPose,
    camera: CAMERA_FRONT,
    muscles: { obl: P(0.2, 0.8), abs: A(0.2, 0.5), delt: A(0.15, 0.4), gmed: A(0.15, 0.45), quad: H(0.2, 0.2) },
    shots: [
      overviewShot('Мяч разгоняет поворот таза и корпуса.'),
      cue('Стойка', 'Боком к стене, ноги шире плеч, колени мягкие.', KNEES),
      cue(
        'Поворот',
        'Начинайте поворот с бедра, плечи идут следом.',
        on('pelvis', 'shoulderR', 'shoulderL'),
        BOTH_ENDS,
      ),
      cue('Бросок', 'Руки лишь провожают мяч; повторите в другую сторону.', HANDS, BOTH_ENDS),
    ],
  },
  'bi-rowing-machine': {
    pose: rowingMachinePose,
    muscles: {
      quad: P(0.3, 0.5),
      lat: P(0.3, 0.5),
      glute: A(0.2, 0.5),
      bic: A(0.1, 0.5),
      trap: A(0.15, 0.45),
      erector: H(0.3, 0.25),
      abs: H(0.25, 0.2),
    },
    shots: [
      overviewShot('Гребок начинают ноги, продолжает спина, заканчивают руки.'),
      cue('Ноги', 'Сначала толчок ногами, руки пока прямые.', LEG, at(0, 0.6, 1)),
      cue('Спина', 'Спина прямая, в конце лёгкий наклон назад.', TRUNK, BACK_LINE, BOTH_ENDS),
      cue('Руки', 'Тяните к нижним рёбрам; возвращайтесь в обратном порядке.', ARM),
    ],
  },
  'bi-treadmill': {
    pose: treadmillPose,
    cyclic: true,
    muscles: { quad: P(0.4, 0.2), glute: P(0.4, 0.2), calf: A(0.3, 0.2), ham: A(0.3, 0.2), abs: H(0.2, 0.1) },
    shots: [
      overviewShot('Ровная нагрузка на ноги, сердце и дыхание.'),
      cue('Шаг', 'Ставьте стопу мягко, близко под собой.', SHIN),
      cue('Корпус', 'Корпус прямой, взгляд вперёд, а не под ноги.', TRUNK, TRUNK_LINE),
      cue('Руки', 'Руки двигаются свободно, на поручнях не висите.', ARM),
    ],
  },
  'bi-curved-treadmill': {
    pose: curvedTreadmillPose,
    cyclic: true,
    muscles: { glute: P(0.4, 0.3), quad: P(0.4, 0.25), ham: A(0.35, 0.35), calf: A(0.35, 0.3), abs: H(0.2, 0.15) },
    shots: [
      overviewShot('Полотно крутят сами ноги: больше работы ягодицам и бёдрам.'),
      cue('Стопа', 'Приземляйтесь на переднюю часть стопы и толкайте назад.', SHIN),
      cue('Скорость', 'Ближе к переднему краю быстрее, к середине медленнее.', LEG),
      cue('Корпус', 'Лёгкий наклон вперёд; начинайте, держась за поручни.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-elliptical': {
    pose: ellipticalPose,
    cyclic: true,
    muscles: {
      quad: P(0.35, 0.25),
      glute: P(0.35, 0.25),
      ham: A(0.25, 0.25),
      calf: A(0.2, 0.2),
      delt: A(0.2, 0.2),
      abs: H(0.2, 0.1),
    },
    shots: [
      overviewShot('Кардио без ударной нагрузки: работают ноги, помогают руки.'),
      cue('Стопы', 'Стопы целиком стоят на педалях.', SHIN),
      cue('Корпус', 'Стойте ровно, не наваливаясь на рукояти.', TRUNK, TRUNK_LINE),
      cue('Руки', 'Толкайте и тяните рукояти в ритме шага.', ARM),
    ],
  },
  'bi-stair-climber': {
    pose: stairClimberPose,
    cyclic: true,
    muscles: { glute: P(0.4, 0.35), quad: P(0.4, 0.35), calf: A(0.3, 0.3), ham: A(0.25, 0.25), abs: H(0.2, 0.1) },
    shots: [
      overviewShot('Подъём по ступеням нагружает ягодицы и квадрицепсы.'),
      cue('Шаг', 'Ставьте на ступень всю стопу и давите пяткой.', SHIN),
      cue('Корпус', 'Лёгкий наклон вперёд, спина не сутулится.', TRUNK, BACK_LINE),
      cue('Поручни', 'Поручни только для равновесия, не переносите на них вес.', ARM),
    ],
  },
  'bi-exercise-bike': {
    pose: exerciseBikePose,
    cyclic: true,
    muscles: { quad: P(0.35, 0.4), glute: A(0.25, 0.35), ham: A(0.2, 0.3), calf: A(0.2, 0.25), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Педали крутят квадрицепсы, суставы почти не нагружены.'),
      cue('Седло', 'В нижней точке колено остаётся чуть согнутым.', LEG),
      cue('Педали', 'Давите подушечкой стопы и крутите ровно, по кругу.', SHIN),
      cue('Корпус', 'Спина ровная, плечи расслаблены, таз не качается.', TRUNK, BACK_LINE),
    ],
  },
} satisfies Techniques;
