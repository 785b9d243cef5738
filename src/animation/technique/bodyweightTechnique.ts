/*
 * Holds the teaching data for exercises done mostly with body weight: bar work, jumps, crawls and
 * floor drills. Each entry ties a pose imported from the pose modules to a map of working muscles
 * and an ordered list of shots, adding a camera and a cyclic flag where the exercise needs them.
 * Helper calls build the shots and muscle values once, while the module loads, so importers share
 * a single ready object and look entries up by exercise id. Nothing is drawn or animated here: the
 * pose is handed on by reference without being run. The captions are Russian text for the person
 * training.
 */
import { muscleUpPose, toesToBarPose } from '@/animation/poses/barPoses';
import { ropeClimbPose } from '@/animation/poses/drillPoses';
import { boxJumpPose, broadJumpPose, burpeePose, jumpRopePose, skaterJumpPose } from '@/animation/poses/jumpPoses';
import { bearCrawlPose, handstandPushupPose, inchwormPose, mountainClimberPose } from '@/animation/poses/plankPoses';
import { squatJumpPose } from '@/animation/poses/squatPoses';
import { CAMERA_FRONT, CAMERA_THREE_QUARTER } from './cameras';
import {
  ARM,
  ARMS,
  at,
  BACK_LINE,
  BODY_LINE,
  cue,
  FOOT_DOWN,
  HIPS,
  KNEES,
  LEG,
  level,
  on,
  overviewShot,
  plumb,
  SHIN,
  SPINE,
  TRUNK,
  TRUNK_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * `satisfies` checks the entries against Techniques but keeps the exact ids as keys, so a mistyped
 * literal id fails at compile time. It also keeps each entry's own shape: 'bi-burpee' has no
 * camera in its type, so generic code must widen to Techniques and cope with undefined. Numbers
 * passed to at() rise within 0 to 1, and their range goes with `cyclic`: without the flag the
 * lists end on 1, as in muscle-up's 0.2, 0.45, 1, while the cyclic skater jump and inchworm stay
 * at or below 0.5. Inchworm's plank cue sits at 0.5, with the way back still to come, so recheck
 * these numbers whenever the flag changes.
 */
export const BODYWEIGHT_TECHNIQUES = {
  'bi-toes-to-bar': {
    pose: toesToBarPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { abs: P(0.2, 0.8), lat: A(0.15, 0.55), obl: A(0.15, 0.5), quad: A(0.1, 0.45), fore: H(0.35, 0.25) },
    shots: [
      overviewShot('Ноги к перекладине поднимает пресс, помогают широчайшие.'),
      cue('Плечи', 'Давите прямыми руками на перекладину, уводя плечи назад.', ARMS),
      cue(
        'Касание',
        'Подкрутите таз и коснитесь перекладины обеими стопами.',
        on('pelvis', 'toeR', 'handR'),
        level('handR'),
      ),
      cue('Спуск', 'Опускайте ноги под контролем, не срывая хват.', LEG, at(0, 0.5, 1)),
    ],
  },
  'bi-muscle-up': {
    pose: muscleUpPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: {
      lat: P(0.2, 0.8),
      tri: P(0.15, 0.75),
      bic: A(0.2, 0.55),
      pec: A(0.1, 0.55),
      delt: A(0.15, 0.45),
      fore: H(0.35, 0.25),
      abs: H(0.3, 0.25),
    },
    shots: [
      overviewShot('Широчайшие тянут к перекладине, трицепсы выжимают над ней.'),
      cue('Тяга', 'Тяните мощно и высоко, направляя перекладину к низу груди.', ARMS, at(0.2, 0.45, 1)),
      cue(
        'Переход',
        'Переносите плечи вперёд, оба локтя одновременно.',
        on('head', 'elbowR', 'elbowL', 'handR', 'handL'),
        at(0.45, 0.7, 1),
      ),
      cue('Упор', 'Выпрямите руки и опускайтесь без падения в вис.', ARMS, level('handR'), at(1)),
    ],
  },
  'bi-handstand-pushup': {
    pose: handstandPushupPose,
    muscles: { delt: P(0.25, 0.75), tri: P(0.2, 0.75), trap: A(0.2, 0.5), abs: H(0.35, 0.25), glute: H(0.2, 0.15) },
    shots: [
      overviewShot('Вес тела выжимают дельты и трицепсы.'),
      cue('Линия', 'Тело вытянуто, пресс напряжён, стена страхует пятки.', BODY_LINE),
      cue('Руки', 'Ладони чуть шире плеч, локти идут вперёд, не в стороны.', ARM),
      cue('Голова', 'Опускайтесь медленно и не переносите вес на голову.', on('head', 'chest', 'handR')),
    ],
  },
  'bi-rope-climb': {
    pose: ropeClimbPose,
    cyclic: true,
    muscles: {
      lat: P(0.35, 0.5),
      bic: P(0.35, 0.5),
      fore: A(0.4, 0.45),
      quad: A(0.2, 0.35),
      abs: H(0.3, 0.25),
      add: H(0.25, 0.25),
    },
    shots: [
      overviewShot('Тянут широчайшие и бицепсы, ноги толкают от зажатого каната.'),
      cue('Руки', 'Перехватывайте канат по очереди, держа его у груди.', on('shoulderR', 'elbowR', 'handR', 'handL')),
      cue('Замок', 'Подтяните колени, зажмите канат стопами и встаньте.', LEG),
      cue('Спуск', 'Спускайтесь перехватами: не скользите и не спрыгивайте.', on('head', 'handR', 'handL', 'pelvis')),
    ],
  },
  'bi-burpee': {
    pose: burpeePose,
    cyclic: true,
    muscles: {
      quad: P(0.2, 0.7),
      pec: P(0.15, 0.65),
      glute: A(0.15, 0.55),
      tri: A(0.15, 0.5),
      delt: A(0.15, 0.45),
      calf: A(0.1, 0.45),
      abs: H(0.3, 0.25),
    },
    shots: [
      overviewShot('Присед, отжимание и прыжок: работает всё тело.'),
      cue('Упор', 'В упоре лёжа тело прямое, поясница не провисает.', BODY_LINE),
      cue('Ноги', 'Прыжком ставьте стопы к ладоням, на всю ступню.', LEG, FOOT_DOWN),
      cue('Прыжок', 'Выпрыгните с руками вверх и приземлитесь мягко.', on('pelvis', 'head', 'handR')),
    ],
  },
  'bi-box-jump': {
    pose: boxJumpPose,
    cyclic: true,
    muscles: { quad: P(0.15, 0.85), glute: P(0.15, 0.85), calf: A(0.15, 0.6), ham: A(0.1, 0.5), abs: H(0.25, 0.25) },
    shots: [
      overviewShot('Взрывной прыжок: работают квадрицепсы, ягодицы и икры.'),
      cue('Замах', 'Отведите таз и руки назад, затем резко выпрямитесь.', on('pelvis', 'shoulderR', 'handR')),
      cue('Приземление', 'Приземляйтесь тихо, всей стопой, на согнутые колени.', SHIN),
      cue('Спуск', 'Выпрямитесь на тумбе и сходите шагом, не спрыгивая.', KNEES),
    ],
  },
  'bi-squat-jump': {
    pose: squatJumpPose,
    muscles: { quad: P(0.2, 0.8), glute: P(0.15, 0.85), calf: A(0.2, 0.5), ham: A(0.1, 0.45), abs: H(0.25, 0.2) },
    shots: [
      overviewShot('Из приседа вверх выбрасывают квадрицепсы и ягодицы.'),
      cue('Присед', 'Садитесь до параллели с прямой спиной.', HIPS, BACK_LINE),
      cue('Прыжок', 'Выпрямитесь полностью, помогая себе махом рук.', BODY_LINE),
      cue('Приземление', 'Приземляйтесь с носка на всю стопу, колени мягкие.', SHIN, FOOT_DOWN, at(0.2, 0.6, 1)),
    ],
  },
  'bi-broad-jump': {
    pose: broadJumpPose,
    cyclic: true,
    muscles: { glute: P(0.15, 0.85), quad: P(0.15, 0.8), ham: A(0.1, 0.55), calf: A(0.15, 0.6), abs: H(0.25, 0.25) },
    shots: [
      overviewShot('Тело вперёд выталкивают ягодицы и квадрицепсы.'),
      cue('Замах', 'Присядьте с руками назад и махните ими вперёд.', on('pelvis', 'shoulderR', 'handR')),
      cue('Толчок', 'Отталкивайтесь двумя ногами вперёд и вверх.', LEG),
      cue('Приземление', 'Приземляйтесь в полуприсед, колени не сводите.', SHIN, FOOT_DOWN),
    ],
  },
  'bi-skater-jump': {
    pose: skaterJumpPose,
    camera: CAMERA_FRONT,
    cyclic: true,
    muscles: {
      quad: P(0.2, 0.7),
      gmed: P(0.2, 0.7),
      glute: A(0.15, 0.6),
      calf: A(0.15, 0.45),
      add: A(0.15, 0.35),
      abs: H(0.25, 0.2),
    },
    shots: [
      overviewShot('Прыжки вбок нагружают квадрицепсы и средние ягодичные.'),
      cue('Приземление', 'Приземляйтесь на одну согнутую ногу, колено над стопой.', LEG, at(0, 0.46)),
      cue('Толчок', 'Отталкивайтесь в сторону, а не вверх.', KNEES, at(0, 0.25, 0.5)),
      cue('Корпус', 'Корпус наклонён вперёд, руки помогают равновесию.', TRUNK, TRUNK_LINE, at(0, 0.5)),
    ],
  },
  'bi-jump-rope': {
    pose: jumpRopePose,
    cyclic: true,
    muscles: { calf: P(0.35, 0.45), quad: A(0.2, 0.3), fore: A(0.25, 0.3), delt: H(0.2, 0.15), abs: H(0.2, 0.15) },
    shots: [
      overviewShot('Пружинят икры, скакалку вращают кисти.'),
      cue('Прыжок', 'Прыгайте невысоко, на носках, колени мягкие.', SHIN),
      cue('Кисти', 'Вращайте кистями, локти держите у корпуса.', ARM),
      cue('Корпус', 'Спина прямая, взгляд вперёд, ритм ровный.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-mountain-climber': {
    pose: mountainClimberPose,
    cyclic: true,
    muscles: {
      abs: P(0.35, 0.5),
      quad: A(0.25, 0.4),
      delt: A(0.25, 0.35),
      obl: A(0.2, 0.35),
      glute: H(0.2, 0.2),
      tri: H(0.25, 0.15),
    },
    shots: [
      overviewShot('Пресс держит планку, пока ноги бегут.'),
      cue('Руки', 'Ладони под плечами, руки прямые.', ARM, plumb('handR')),
      cue('Колени', 'По очереди ведите колени к груди.', KNEES),
      cue('Таз', 'Таз не подпрыгивает и не провисает.', SPINE, BACK_LINE),
    ],
  },
  'bi-bear-crawl': {
    pose: bearCrawlPose,
    cyclic: true,
    muscles: { abs: P(0.35, 0.45), delt: P(0.3, 0.45), quad: A(0.3, 0.4), obl: A(0.2, 0.35), tri: H(0.25, 0.2) },
    shots: [
      overviewShot('Пресс и плечи держат корпус, пока вы идёте на четырёх опорах.'),
      cue('Спина', 'Спина ровная, как стол, таз не качается.', TRUNK, BACK_LINE),
      cue('Колени', 'Колени согнуты и идут низко над полом.', LEG),
      cue('Шаг', 'Шагайте коротко: рука вместе с противоположной ногой.', on('handR', 'handL', 'ankleR', 'ankleL')),
    ],
  },
  'bi-inchworm': {
    pose: inchwormPose,
    cyclic: true,
    muscles: {
      abs: P(0.25, 0.6),
      delt: P(0.2, 0.55),
      ham: A(0.25, 0.4),
      tri: A(0.15, 0.35),
      pec: H(0.15, 0.25),
      calf: H(0.15, 0.2),
    },
    shots: [
      overviewShot('Работают пресс и плечи, задняя поверхность бедра тянется.'),
      cue(
        'Наклон',
        'Поставьте ладони на пол; колени можно слегка согнуть.',
        on('pelvis', 'kneeR', 'ankleR', 'handR'),
        at(0.22, 0.46),
      ),
      cue('Шаги', 'Идите руками вперёд короткими шагами, стопы на месте.', ARM, at(0.22, 0.36, 0.5)),
      cue('Планка', 'Остановитесь в прямой планке и вернитесь тем же путём.', BODY_LINE, at(0.5)),
    ],
  },
} satisfies Techniques;
