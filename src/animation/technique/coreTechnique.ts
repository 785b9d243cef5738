/*
 * Collects technique data for trunk exercises: planks, crunches, leg raises, twists, and drills
 * where the trunk must stay still while the limbs move. The entries share one structure, so a
 * reader can treat them alike: pose reference, optional camera, muscle map, then shots from the
 * general sentence down to single corrections. Abs appear in each map, but they do not always
 * lead: the twists, side plank and Pallof press put obl first, and bird dog starts with erector
 * and glute. The camera matters more here than in upright work, since several bodies lie on their
 * side or turn about their long axis.
 */
import { captainsChairRaisePose, hangingLegRaisePose } from '@/animation/poses/barPoses';
import { cableCrunchPose, cableWoodchopPose, pallofPressPose } from '@/animation/poses/cablePoses';
import {
  abWheelPose,
  birdDogPose,
  crunchPose,
  deadBugPose,
  declineCrunchPose,
  hollowHoldPose,
  machineCrunchPose,
  russianTwistPose,
} from '@/animation/poses/corePoses';
import { copenhagenPlankPose, plankPose, shoulderTapPlankPose, sidePlankPose } from '@/animation/poses/plankPoses';
import { CAMERA_FRONT, CAMERA_SIDE_LYING, CAMERA_THREE_QUARTER } from './cameras';
import {
  ARM,
  ARMS,
  BACK_LINE,
  BODY_LINE,
  BOTH_ENDS,
  cue,
  HIPS,
  KNEES,
  LEG,
  LOWER_BACK,
  level,
  line,
  on,
  onFloorLine,
  overviewShot,
  plumb,
  REAR_LEG,
  SHOULDERS,
  SPINE,
  TRUNK,
  TRUNK_LINE,
  UPPER_ARM_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * CAMERA_SIDE_LYING looks at the figure head-on and level, then rolls the picture by -90 degrees,
 * which suits the two side planks; on an upright pose it would tip the figure over. Russian twist
 * needs its own inline view, phi 58, higher than the 45 of CAMERA_FRONT_HIGH, because shoulder
 * rotation shows best from above. Lower-back guides depend on support: crunch, dead bug and hollow
 * hold use onFloorLine('pelvis', 'waist') since the back presses into the floor, while ab wheel,
 * with the trunk in the air, uses BACK_LINE. Copenhagen plank draws its line between left-side
 * joints, ankleL to shoulderL, so swapping in the usual right-side names would mark the other
 * side.
 */
export const CORE_TECHNIQUES = {
  'bi-plank': {
    pose: plankPose,
    muscles: {
      abs: P(0.3, 0.6),
      obl: A(0.2, 0.4),
      glute: A(0.2, 0.35),
      quad: H(0.2, 0.2),
      delt: H(0.25, 0.2),
      erector: H(0.2, 0.15),
    },
    shots: [
      overviewShot('Тело прямым держит пресс, помогают косые и ягодицы.'),
      cue('Линия', 'От пяток до плеч одна прямая; дышите ровно.', BODY_LINE),
      cue('Локти', 'Локти строго под плечами, предплечья давят в пол.', ARM, plumb('elbowR')),
      cue('Таз', 'Сожмите ягодицы: таз не провисает и не задирается.', HIPS, line('kneeR', 'chest')),
    ],
  },
  'bi-side-plank': {
    pose: sidePlankPose,
    camera: CAMERA_SIDE_LYING,
    muscles: { obl: P(0.3, 0.6), abs: A(0.25, 0.4), glute: A(0.2, 0.35), delt: H(0.25, 0.2), add: H(0.15, 0.2) },
    shots: [
      overviewShot('Тело на боку держат косые мышцы живота.'),
      cue('Линия', 'Стопы, таз и плечи на одной прямой.', BODY_LINE),
      cue('Локоть', 'Локоть под плечом, отталкивайтесь предплечьем от пола.', ARM, plumb('elbowR')),
      cue('Таз', 'Таз поднят и не уходит назад; повторите на другой бок.', on('pelvis', 'hipR', 'kneeR', 'chest')),
    ],
  },
  'bi-copenhagen-plank': {
    pose: copenhagenPlankPose,
    camera: CAMERA_SIDE_LYING,
    muscles: { add: P(0.3, 0.65), obl: P(0.3, 0.55), abs: A(0.2, 0.4), delt: H(0.25, 0.2) },
    shots: [
      overviewShot('Тело держат приводящие верхней ноги и косые мышцы живота.'),
      cue('Опора', 'Верхняя нога на скамье; для начала опирайтесь коленом.', REAR_LEG),
      cue('Линия', 'Тело прямое, таз не опускается к полу.', line('ankleL', 'shoulderL')),
      cue('Локоть', 'Локоть под плечом, шея продолжает линию спины.', ARM),
    ],
  },
  'bi-shoulder-tap-plank': {
    pose: shoulderTapPlankPose,
    muscles: { abs: P(0.3, 0.6), obl: P(0.25, 0.6), delt: A(0.25, 0.45), tri: H(0.25, 0.2), glute: H(0.2, 0.2) },
    shots: [
      overviewShot('Пресс и косые не дают корпусу повернуться вслед за рукой.'),
      cue('Линия', 'Тело прямое, стопы шире таза для устойчивости.', BODY_LINE),
      cue('Касание', 'Спокойно коснитесь противоположного плеча, затем смените руку.', ARM, BOTH_ENDS),
      cue('Таз', 'Таз неподвижен и не качается из стороны в сторону.', HIPS, level('pelvis')),
    ],
  },
  'bi-crunch': {
    pose: crunchPose,
    muscles: { abs: P(0.2, 0.8), obl: A(0.1, 0.45) },
    shots: [
      overviewShot('Лопатки от пола отрывает прямая мышца живота.'),
      cue('Скручивание', 'На выдохе тяните рёбра к тазу, отрывая только лопатки.', TRUNK),
      cue('Поясница', 'Поясница всё время прижата к полу.', LOWER_BACK, onFloorLine('pelvis', 'waist')),
      cue('Шея', 'Руки лишь касаются головы и не тянут её вперёд.', on('head', 'chest', 'elbowR')),
    ],
  },
  'bi-decline-crunch': {
    pose: declineCrunchPose,
    muscles: { abs: P(0.2, 0.8), obl: A(0.15, 0.45), quad: H(0.2, 0.2) },
    shots: [
      overviewShot('Работает пресс; чем круче наклон скамьи, тем тяжелее.'),
      cue('Ноги', 'Закрепите стопы под валиками, колени согнуты.', LEG),
      cue('Скручивание', 'Округляйте спину, поднимаясь на выдохе без рывка.', TRUNK),
      cue('Возврат', 'Опускайтесь медленно, не падая на скамью.', TRUNK, BOTH_ENDS),
    ],
  },
  'bi-cable-crunch': {
    pose: cableCrunchPose,
    muscles: { abs: P(0.2, 0.8), obl: A(0.15, 0.5), fore: H(0.2, 0.15) },
    shots: [
      overviewShot('Корпус вниз скручивает пресс, а не руки.'),
      cue('Руки', 'Держите канат у головы и не тяните его руками.', on('head', 'elbowR', 'handR')),
      cue('Скручивание', 'Округляйте спину, направляя локти к бёдрам.', TRUNK),
      cue('Таз', 'Таз остаётся над коленями, на пятки не садитесь.', LEG, plumb('pelvis')),
    ],
  },
  'bi-machine-crunch': {
    pose: machineCrunchPose,
    muscles: { abs: P(0.2, 0.8), obl: A(0.15, 0.45), fore: H(0.1, 0.15) },
    shots: [
      overviewShot('Пресс скручивает корпус против веса тренажёра.'),
      cue('Посадка', 'Таз прижат к сиденью, стопы под валиком.', LEG),
      cue('Скручивание', 'На выдохе тяните грудь к тазу; руки только держат рукояти.', TRUNK),
      cue('Возврат', 'Выпрямляйтесь медленно, сохраняя напряжение живота.', TRUNK, BOTH_ENDS),
    ],
  },
  'bi-russian-twist': {
    pose: russianTwistPose,
    camera: { psi: -15, phi: 58 },
    muscles: { obl: P(0.2, 0.8), abs: A(0.3, 0.4), erector: H(0.2, 0.2), quad: H(0.2, 0.2) },
    shots: [
      overviewShot('Корпус поворачивают косые мышцы живота.'),
      cue('Корпус', 'Отклонитесь назад с прямой спиной, грудь раскрыта.', TRUNK, TRUNK_LINE),
      cue('Поворот', 'Поворачивайте плечи целиком, а не только руки.', on('shoulderR', 'shoulderL', 'handR', 'handL')),
      cue('Ноги', 'Колени неподвижны; если тяжело, поставьте пятки на пол.', on('kneeR', 'ankleR', 'kneeL', 'ankleL')),
    ],
  },
  'bi-hanging-leg-raise': {
    pose: hangingLegRaisePose,
    muscles: { abs: P(0.2, 0.8), obl: A(0.15, 0.45), quad: A(0.1, 0.45), fore: H(0.35, 0.2), lat: H(0.2, 0.2) },
    shots: [
      overviewShot('Ноги поднимают пресс и сгибатели бедра.'),
      cue('Высота', 'Поднимайте ноги до горизонтали, подкручивая таз.', LEG, level('hipR')),
      cue('Корпус', 'Не раскачивайтесь: опускайте ноги медленно.', TRUNK, TRUNK_LINE),
      cue('Вис', 'Руки прямые, лопатки слегка опущены.', ARM),
    ],
  },
  'bi-captains-chair-raise': {
    pose: captainsChairRaisePose,
    muscles: { abs: P(0.2, 0.8), obl: A(0.15, 0.4), quad: A(0.1, 0.35), delt: H(0.25, 0.15) },
    shots: [
      overviewShot('Колени к груди поднимают пресс и сгибатели бедра.'),
      cue('Упор', 'Давите предплечьями в подушки, плечи не проваливаются.', ARM, UPPER_ARM_LINE),
      cue('Высота', 'Поднимайте колени выше таза и слегка подкручивайте его.', LEG, level('hipR')),
      cue('Спина', 'Поясница у спинки, ноги опускаются без маха.', SPINE, BACK_LINE),
    ],
  },
  'bi-ab-wheel': {
    pose: abWheelPose,
    muscles: {
      abs: P(0.25, 0.75),
      lat: A(0.15, 0.55),
      obl: A(0.15, 0.45),
      tri: H(0.2, 0.25),
      delt: H(0.2, 0.25),
      glute: H(0.2, 0.2),
    },
    shots: [
      overviewShot('Пресс не даёт пояснице прогнуться, пока ролик уходит вперёд.'),
      cue('Поясница', 'Катитесь вперёд, только пока поясница не провисает.', LOWER_BACK, BACK_LINE),
      cue('Руки', 'Руки прямые, запястья не заламываются.', ARM),
      cue('Возврат', 'Возвращайтесь силой живота, а не отводя таз назад.', HIPS, BOTH_ENDS),
    ],
  },
  'bi-dead-bug': {
    pose: deadBugPose,
    muscles: { abs: P(0.25, 0.65), obl: A(0.2, 0.45), quad: H(0.2, 0.2), delt: H(0.15, 0.15) },
    shots: [
      overviewShot('Пресс держит поясницу на полу, пока двигаются рука и нога.'),
      cue('Поясница', 'Поясница прижата к полу всё время.', LOWER_BACK, onFloorLine('pelvis', 'waist')),
      cue('Нога', 'Выпрямляйте ногу над полом, не касаясь его.', LEG, BOTH_ENDS),
      cue(
        'Рука',
        'Противоположная рука уходит за голову; чередуйте стороны.',
        on('shoulderL', 'handL', 'handR', 'head'),
        BOTH_ENDS,
      ),
    ],
  },
  'bi-bird-dog': {
    pose: birdDogPose,
    muscles: { erector: P(0.25, 0.6), glute: P(0.15, 0.7), abs: A(0.25, 0.4), delt: A(0.1, 0.45), ham: A(0.1, 0.35) },
    shots: [
      overviewShot('Спина и ягодица держат вытянутые руку и ногу.'),
      cue('Линия', 'Рука и противоположная нога продолжают линию корпуса.', BODY_LINE),
      cue('Поясница', 'Не поднимайте ногу выше таза и не прогибайтесь.', HIPS, BACK_LINE),
      cue('Опора', 'Ладонь под плечом, колено под тазом.', ARM, plumb('handR')),
    ],
  },
  'bi-hollow-hold': {
    pose: hollowHoldPose,
    muscles: { abs: P(0.35, 0.6), obl: A(0.2, 0.4), quad: A(0.2, 0.35), delt: H(0.2, 0.15) },
    shots: [
      overviewShot('Пресс удерживает тело в форме лодочки.'),
      cue(
        'Поясница',
        'Поясница прижата; если отрывается, поднимите ноги выше.',
        LOWER_BACK,
        onFloorLine('pelvis', 'waist'),
      ),
      cue('Ноги', 'Ноги прямые и вместе, носки вытянуты.', LEG, line('hipR', 'ankleR')),
      cue('Плечи', 'Лопатки над полом, руки у ушей, дыхание ровное.', on('chest', 'head', 'handR')),
    ],
  },
  'bi-pallof-press': {
    pose: pallofPressPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { obl: P(0.25, 0.7), abs: A(0.25, 0.45), delt: A(0.1, 0.4), gmed: H(0.2, 0.2) },
    shots: [
      overviewShot('Косые мышцы не дают тросу развернуть корпус.'),
      cue('Стойка', 'Встаньте боком к блоку, колени слегка согнуты.', KNEES),
      cue('Жим', 'Выжмите рукоять прямо от груди и задержитесь.', ARMS, BOTH_ENDS),
      cue('Корпус', 'Плечи и таз смотрят вперёд и не поворачиваются.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-cable-woodchop': {
    pose: cableWoodchopPose,
    camera: CAMERA_FRONT,
    muscles: { obl: P(0.2, 0.8), abs: A(0.2, 0.5), delt: A(0.15, 0.35), quad: H(0.15, 0.25), gmed: H(0.15, 0.2) },
    shots: [
      overviewShot('Рукоять по диагонали ведут косые мышцы живота.'),
      cue('Траектория', 'Ведите рукоять сверху к противоположному бедру.', on('handR', 'handL', 'chest'), BOTH_ENDS),
      cue('Поворот', 'Поворачивайтесь грудью, руки лишь передают усилие.', SHOULDERS, BOTH_ENDS),
      cue('Ноги', 'Стойка широкая, колени мягкие и не заваливаются внутрь.', KNEES),
    ],
  },
} satisfies Techniques;
