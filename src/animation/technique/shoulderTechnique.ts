/*
 * Describes shoulder exercises as plain data: each id maps to a pose generator, the muscles that
 * glow, and the shots that explain the movement. The code runs once, when the module loads, and
 * the resulting object is spread into TECHNIQUE_SPECS, through which findTechniqueSpec reaches it.
 * From there the timeline functions use the number of shots and the cyclic flag, while muscles.ts
 * turns the role tuples into an order and a brightness. No entry here sets cyclic, so phaseAt runs
 * them all through loadCurve: up, a pause, back down, a rest. Phase 0 is therefore the start of
 * the lift and 1 its far end.
 */
import { frontRaisePose, lateralRaisePose, rearDeltFlyPose, shrugPose } from '@/animation/poses/armPoses';
import { facePullPose } from '@/animation/poses/cablePoses';
import {
  leverShoulderPressPose,
  machineLateralRaisePose,
  machineShoulderPressPose,
} from '@/animation/poses/pressMachinePoses';
import { arnoldPressPose, dbShoulderPressPose, ohpPose, seatedBarbellPressPose } from '@/animation/poses/pressPoses';
import { reverseFlyMachinePose } from '@/animation/poses/pullMachinePoses';
import { CAMERA_FRONT, CAMERA_REAR, CAMERA_THREE_QUARTER } from './cameras';
import {
  ARM,
  ARMS,
  BACK_LINE,
  BOTH_ENDS,
  cue,
  HANDS,
  level,
  NECK,
  on,
  overviewShot,
  plumb,
  SHOULDERS,
  TRUNK,
  TRUNK_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * `satisfies` checks the entries yet keeps their exact keys; annotating with the Partial type
 * would make entries optional, and the full Record in techniqueTable.ts would reject the spread.
 * Muscles are listed P, then A, then H, because the table test demands it and musclesByRole keeps
 * the listed order within a role. P(0.2, 0.8) gives 0.2 at rest, 0.6 at load 0.5 and 1 at full
 * load. An added cue lengthens the loop by 3.4 s: the four shots of 'bi-ohp' take 17 s, the five
 * of 'bi-db-shoulder-press' 20.4 s. 'bi-front-raise' omits the camera and is seen from the side.
 */
export const SHOULDER_TECHNIQUES = {
  'bi-ohp': {
    pose: ohpPose,
    camera: CAMERA_FRONT,
    muscles: {
      delt: P(0.2, 0.8),
      tri: A(0.15, 0.6),
      trap: A(0.15, 0.45),
      abs: H(0.3, 0.3),
      glute: H(0.25, 0.2),
      erector: H(0.3, 0.2),
    },
    shots: [
      overviewShot('Штангу жмут дельты и трицепсы, корпус держит пресс.'),
      cue('Предплечья', 'Хват чуть шире плеч, предплечья вертикальны.', ARMS, plumb('handR')),
      cue(
        'Низ',
        'Опускайте гриф к ключицам, убирая голову назад.',
        on('shoulderR', 'shoulderL', 'handR', 'handL', 'head'),
        level('shoulderR'),
      ),
      cue('Корпус', 'Пресс и ягодицы напряжены, поясница не прогибается.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-db-shoulder-press': {
    pose: dbShoulderPressPose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.2, 0.8), tri: A(0.15, 0.55), trap: A(0.15, 0.4), abs: H(0.25, 0.2), fore: H(0.2, 0.15) },
    shots: [
      overviewShot('Гантели вверх жмут дельты, помогают трицепсы.'),
      cue('Предплечья', 'Кисти над локтями, запястья не заламываются.', ARMS, plumb('elbowR')),
      cue('Низ', 'Опускайте гантели до уровня ушей, локти чуть ниже плеч.', ARMS, level('shoulderR')),
      cue('Верх', 'Выжимайте над головой, не ударяя гантели друг о друга.', ARMS, BOTH_ENDS),
      cue('Корпус', 'Сидите ровно, живот подтянут, стопы на полу.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-seated-barbell-press': {
    pose: seatedBarbellPressPose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.2, 0.8), tri: A(0.15, 0.6), trap: A(0.15, 0.4), abs: H(0.2, 0.2) },
    shots: [
      overviewShot('Жмут дельты и трицепсы, ноги в движении не участвуют.'),
      cue('Хват', 'Хват чуть шире плеч, локти под грифом.', ARMS, plumb('handR')),
      cue(
        'Низ',
        'Опускайте гриф перед лицом до подбородка, не за голову.',
        on('head', 'handR', 'handL', 'elbowR'),
        level('handR'),
      ),
      cue('Спина', 'Спина прижата к спинке, без сильного прогиба.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-arnold-press': {
    pose: arnoldPressPose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.2, 0.8), tri: A(0.15, 0.5), trap: A(0.15, 0.4), abs: H(0.2, 0.2), fore: H(0.2, 0.2) },
    shots: [
      overviewShot('Жим с разворотом нагружает передние и средние дельты.'),
      cue('Старт', 'Гантели перед плечами, ладони к себе.', ARMS),
      cue('Разворот', 'По пути вверх разводите локти и поворачивайте ладони вперёд.', ARMS, BOTH_ENDS),
      cue('Корпус', 'Корпус неподвижен, поясница не прогибается.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-machine-shoulder-press': {
    pose: machineShoulderPressPose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.2, 0.8), tri: A(0.15, 0.55), trap: A(0.1, 0.4), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Рукояти вверх жмут дельты, помогают трицепсы.'),
      cue('Сиденье', 'Настройте сиденье: внизу рукояти чуть выше плеч.', ARMS, level('shoulderR')),
      cue('Верх', 'Жмите почти до прямых рук, плечи не тяните к ушам.', ARMS, BOTH_ENDS),
      cue('Спина', 'Спина и затылок прижаты к спинке.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-lever-shoulder-press': {
    pose: leverShoulderPressPose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.2, 0.8), tri: A(0.15, 0.55), trap: A(0.15, 0.4), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Работают дельты, каждая рука жмёт свой рычаг.'),
      cue('Локти', 'Локти под рукоятями, запястья прямые.', ARMS, plumb('handR')),
      cue('Симметрия', 'Оба рычага поднимаются одновременно и на одну высоту.', HANDS, level('handR'), BOTH_ENDS),
      cue('Корпус', 'Не съезжайте с сиденья и не выгибайте поясницу.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-lateral-raise': {
    pose: lateralRaisePose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.15, 0.85), trap: A(0.1, 0.4), fore: H(0.2, 0.15), abs: H(0.2, 0.1) },
    shots: [
      overviewShot('Руки в стороны поднимают средние дельты.'),
      cue('Высота', 'Поднимайте руки до уровня плеч, не выше.', ARMS, level('shoulderR')),
      cue('Локти', 'Локти чуть согнуты и ведут движение, плечи опущены.', ARM),
      cue('Корпус', 'Не раскачивайтесь: если нужен рывок, вес велик.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-machine-lateral-raise': {
    pose: machineLateralRaisePose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.15, 0.85), trap: A(0.1, 0.35), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Валики в стороны поднимают средние дельты.'),
      cue('Сиденье', 'Плечевые суставы на уровне осей тренажёра.', SHOULDERS),
      cue('Высота', 'Давите локтями, поднимая их до уровня плеч.', ARMS, level('shoulderR')),
      cue('Темп', 'Опускайте руки медленно, не бросая вес.', ARMS, BOTH_ENDS),
    ],
  },
  'bi-front-raise': {
    pose: frontRaisePose,
    muscles: { delt: P(0.15, 0.85), pec: A(0.1, 0.35), trap: A(0.1, 0.3), abs: H(0.25, 0.2), fore: H(0.2, 0.15) },
    shots: [
      overviewShot('Гантели перед собой поднимают передние дельты.'),
      cue('Высота', 'Поднимайте руки до уровня плеч.', ARM, level('shoulderR')),
      cue('Локти', 'Локти слегка согнуты, опускайте гантели медленно.', ARM, BOTH_ENDS),
      cue('Корпус', 'Не отклоняйтесь назад, чтобы забросить вес.', TRUNK, BACK_LINE),
    ],
  },
  'bi-rear-delt-fly': {
    pose: rearDeltFlyPose,
    camera: CAMERA_REAR,
    muscles: { delt: P(0.2, 0.8), trap: A(0.2, 0.55), erector: H(0.3, 0.3), ham: H(0.15, 0.15) },
    shots: [
      overviewShot('Руки в наклоне разводят задние дельты.'),
      cue('Спина', 'Спина прямая, корпус почти параллелен полу.', TRUNK, BACK_LINE),
      cue(
        'Локти',
        'Разводите чуть согнутые руки до линии плеч.',
        on('shoulderR', 'elbowR', 'handR', 'shoulderL', 'handL'),
      ),
      cue('Плечи', 'Плечи не тянутся к ушам, вес лёгкий, без рывка.', on('shoulderR', 'shoulderL', 'chest')),
    ],
  },
  'bi-reverse-fly-machine': {
    pose: reverseFlyMachinePose,
    camera: CAMERA_REAR,
    muscles: { delt: P(0.2, 0.8), trap: A(0.15, 0.55), tri: H(0.15, 0.2) },
    shots: [
      overviewShot('Рукояти назад разводят задние дельты.'),
      cue('Упор', 'Грудь прижата к подушке, корпус не отклоняется.', TRUNK, TRUNK_LINE),
      cue('Руки', 'Руки на высоте плеч, локти мягкие.', ARMS, BOTH_ENDS),
      cue(
        'Амплитуда',
        'Разводите до линии плеч и медленно возвращайте.',
        on('shoulderR', 'shoulderL', 'handR', 'handL'),
      ),
    ],
  },
  'bi-face-pull': {
    pose: facePullPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { delt: P(0.2, 0.8), trap: P(0.2, 0.65), bic: A(0.1, 0.4), abs: H(0.2, 0.15), fore: H(0.2, 0.15) },
    shots: [
      overviewShot('Работают задние дельты и мышцы между лопатками.'),
      cue('Траектория', 'Тяните канат к лицу, разводя его концы к ушам.', on('head', 'handR', 'handL'), BOTH_ENDS),
      cue('Локти', 'Локти идут в стороны, не ниже уровня плеч.', ARMS, level('shoulderR')),
      cue('Корпус', 'Стойте ровно и не тянитесь головой навстречу канату.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-shrug': {
    pose: shrugPose,
    camera: CAMERA_FRONT,
    muscles: { trap: P(0.2, 0.8), fore: H(0.35, 0.2), abs: H(0.2, 0.1) },
    shots: [
      overviewShot('Плечи вверх поднимают трапеции.'),
      cue('Плечи', 'Поднимайте плечи прямо вверх, без вращения.', SHOULDERS, level('shoulderR')),
      cue('Руки', 'Руки прямые: они только держат гантели.', ARMS, plumb('handR')),
      cue('Шея', 'Смотрите вперёд, голову не выдвигайте; вверху пауза.', NECK),
    ],
  },
} satisfies Techniques;
