/*
 * Holds the technique descriptions for back exercises: pulls, rows, deadlifts and back extensions.
 * An entry ties a pose function to its muscles and to an ordered list of captioned shots, and some
 * entries also choose a camera of their own. The poses come from several modules, since a back
 * exercise may use a bar, a cable, a machine or a hip hinge, but the entries share one form and
 * can be read the same way. Pose functions are stored without being called; the helpers that make
 * the muscles and shots run when the module loads.
 */
import { assistedPullupPose, chinupPose, invertedRowPose, pullupPose } from '@/animation/poses/barPoses';
import { latPulldownPose, seatedRowPose } from '@/animation/poses/cablePoses';
import { ghdBackExtPose, hyperextPose, machineBackExtPose } from '@/animation/poses/corePoses';
import { bentRowPose, dbRowPose, deadliftPose, goodMorningPose, sumoDeadliftPose } from '@/animation/poses/hingePoses';
import {
  leverLowRowPose,
  leverPulldownPose,
  leverRowPose,
  machinePulldownPose,
  machineRowPose,
  tBarRowPose,
  upperBackRowPose,
} from '@/animation/poses/pullMachinePoses';
import { CAMERA_REAR_HIGH, CAMERA_THREE_QUARTER } from './cameras';
import {
  ARM,
  ARMS,
  at,
  BACK_LINE,
  BODY_LINE,
  BOTH_ENDS,
  cue,
  FOOT_DOWN,
  FROM_FRONT,
  HANDS,
  HIPS,
  KNEES,
  LEG,
  level,
  on,
  overviewShot,
  plumb,
  SHIN,
  SHOULDERS,
  SPINE,
  TRUNK,
  TRUNK_LINE,
  UPPER_ARM_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * `camera` is optional: five pull-ups and pulldowns take the three-quarter view,
 * 'bi-upper-back-row' the high rear one, and the rest leave it out. A list has three cues after
 * the opening shot, or four in the bent row, dumbbell row, pull-up and chin-up. A guide may stand
 * without body points, as `plumb('bar')` does in the deadlifts. Sides matter in 'bi-db-row': the
 * left knee and hand are the support, the right arm lifts, so its cues must not be swapped. When a
 * muscle's share changes, check the opening sentence too, because it names the muscles that do the
 * work.
 */
export const BACK_TECHNIQUES = {
  'bi-deadlift': {
    pose: deadliftPose,
    muscles: {
      glute: P(0.15, 0.85),
      ham: P(0.15, 0.75),
      erector: P(0.3, 0.6),
      quad: A(0.1, 0.55),
      trap: H(0.25, 0.3),
      lat: H(0.25, 0.25),
      fore: H(0.3, 0.3),
      abs: H(0.3, 0.25),
    },
    shots: [
      overviewShot('Штангу поднимают ягодицы, задняя поверхность бедра и спина.'),
      cue('Траектория', 'Гриф идёт вертикально, вплотную к ногам.', plumb('bar')),
      cue('Спина', 'Спина прямая от старта до верха, живот напряжён.', TRUNK, BACK_LINE),
      cue(
        'Старт',
        'Гриф над серединой стопы; толкайте пол ногами, без рывка.',
        on('kneeR', 'ankleR', 'toeR', 'handR'),
        FOOT_DOWN,
      ),
    ],
  },
  'bi-sumo-deadlift': {
    pose: sumoDeadliftPose,
    muscles: {
      glute: P(0.15, 0.85),
      quad: P(0.15, 0.7),
      add: A(0.15, 0.55),
      ham: A(0.1, 0.5),
      erector: A(0.25, 0.45),
      trap: H(0.2, 0.3),
      fore: H(0.25, 0.3),
    },
    shots: [
      overviewShot('В широкой стойке работают ягодицы, квадрицепсы и приводящие.'),
      cue('Стойка', 'Ноги широко, носки наружу, колени смотрят на носки.', KNEES, FROM_FRONT),
      cue('Траектория', 'Гриф поднимается вертикально, близко к ногам.', plumb('bar')),
      cue('Спина', 'Спина прямая, таз и плечи поднимаются вместе.', TRUNK, BACK_LINE),
    ],
  },
  'bi-good-morning': {
    pose: goodMorningPose,
    muscles: { ham: P(0.2, 0.75), erector: P(0.3, 0.6), glute: A(0.15, 0.6), abs: H(0.25, 0.25) },
    shots: [
      overviewShot('Работают задняя поверхность бедра и разгибатели спины.'),
      cue('Гриф', 'Гриф на трапециях, не на шее; вес берите небольшой.', on('shoulderR', 'handR', 'head')),
      cue('Спина', 'Наклоняйтесь, только пока спина остаётся прямой.', TRUNK, BACK_LINE),
      cue('Таз', 'Таз уходит назад, колени слегка согнуты.', LEG, FOOT_DOWN),
    ],
  },
  'bi-bent-row': {
    pose: bentRowPose,
    muscles: {
      lat: P(0.2, 0.8),
      trap: P(0.15, 0.65),
      bic: A(0.15, 0.55),
      delt: A(0.1, 0.45),
      erector: H(0.4, 0.2),
      ham: H(0.25, 0.1),
      fore: H(0.25, 0.2),
    },
    shots: [
      overviewShot('Тянут широчайшие и середина спины, поясница держит наклон.'),
      cue('Спина', 'Спина прямая, наклон не меняется весь подход.', TRUNK, BACK_LINE),
      cue('Траектория', 'Тяните гриф вдоль бёдер к низу живота.', plumb('bar')),
      cue('Локти', 'Ведите локти назад, вверху сведите лопатки.', ARM),
      cue('Ноги', 'Колени согнуты и не помогают подбрасывать вес.', LEG, FOOT_DOWN),
    ],
  },
  'bi-db-row': {
    pose: dbRowPose,
    muscles: {
      lat: P(0.2, 0.8),
      trap: A(0.15, 0.55),
      bic: A(0.15, 0.55),
      delt: A(0.1, 0.4),
      obl: H(0.2, 0.25),
      fore: H(0.25, 0.2),
    },
    shots: [
      overviewShot('Гантель тянет широчайшая, помогают трапеция и бицепс.'),
      cue('Опора', 'Колено и ладонь стоят на скамье, ладонь под плечом.', on('kneeL', 'handL', 'shoulderL', 'hipL')),
      cue('Спина', 'Спина ровная, почти параллельна полу, без разворота.', TRUNK, BACK_LINE),
      cue('Локоть', 'Ведите локоть назад вдоль корпуса, гантель идёт к поясу.', ARM),
      cue('Низ', 'Внизу выпрямите руку и дайте лопатке растянуться.', ARM, plumb('handR'), BOTH_ENDS),
    ],
  },
  'bi-t-bar-row': {
    pose: tBarRowPose,
    muscles: { lat: P(0.2, 0.8), trap: P(0.15, 0.7), bic: A(0.15, 0.5), delt: A(0.1, 0.45), fore: H(0.25, 0.2) },
    shots: [
      overviewShot('Работают широчайшие и середина спины, поясница разгружена.'),
      cue('Упор', 'Грудь прижата к подушке и не отрывается при тяге.', TRUNK, BACK_LINE),
      cue('Лопатки', 'Тяните локтями назад и сведите лопатки.', ARM),
      cue('Низ', 'Опускайте гриф плавно, до прямых рук.', ARM, BOTH_ENDS),
    ],
  },
  'bi-pullup': {
    pose: pullupPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: {
      lat: P(0.2, 0.8),
      bic: P(0.2, 0.7),
      trap: A(0.15, 0.45),
      delt: A(0.1, 0.3),
      fore: A(0.3, 0.4),
      abs: H(0.3, 0.2),
    },
    shots: [
      overviewShot('Тело поднимают широчайшие и бицепсы.'),
      cue('Верх', 'Подбородок выше перекладины, шею не вытягивайте.', on('head', 'handR'), level('handR')),
      cue('Хват', 'Хват сверху, шире плеч, большой палец обхватывает гриф.', HANDS),
      cue('Локти', 'Сначала опустите лопатки, затем тяните локти вниз.', on('shoulderR', 'elbowR', 'chest')),
      cue('Корпус', 'Тело собрано: без раскачки и рывков ногами.', BODY_LINE),
    ],
  },
  'bi-chinup': {
    pose: chinupPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { lat: P(0.2, 0.75), bic: P(0.2, 0.8), trap: A(0.15, 0.4), fore: A(0.3, 0.4), abs: H(0.3, 0.2) },
    shots: [
      overviewShot('В узком хвате вместе с широчайшими сильно работают бицепсы.'),
      cue('Хват', 'Кисти на ширине плеч, ладони к себе.', HANDS),
      cue('Верх', 'Тянитесь грудью к перекладине, подбородок выше неё.', on('head', 'handR', 'chest'), level('handR')),
      cue('Низ', 'Опускайтесь плавно до прямых рук, не падайте в вис.', ARMS, BOTH_ENDS),
      cue('Корпус', 'Пресс напряжён, ноги вместе и не раскачиваются.', BODY_LINE),
    ],
  },
  'bi-assisted-pullup': {
    pose: assistedPullupPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { lat: P(0.2, 0.75), bic: A(0.2, 0.6), trap: A(0.15, 0.4), fore: H(0.25, 0.25), abs: H(0.2, 0.15) },
    shots: [
      overviewShot('Работают широчайшие; чем больше противовес, тем легче.'),
      cue('Платформа', 'Вставайте на платформу и сходите, держась за рукояти.', LEG, BOTH_ENDS),
      cue(
        'Верх',
        'Тяните локти вниз, пока подбородок не дойдёт до кистей.',
        on('head', 'handR', 'elbowR'),
        level('handR'),
      ),
      cue('Корпус', 'Корпус прямой, коленями от платформы не отталкивайтесь.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-inverted-row': {
    pose: invertedRowPose,
    muscles: {
      lat: P(0.2, 0.7),
      trap: P(0.15, 0.7),
      bic: A(0.15, 0.55),
      delt: A(0.1, 0.45),
      abs: H(0.3, 0.2),
      glute: H(0.25, 0.15),
    },
    shots: [
      overviewShot('Тело к грифу тянут широчайшие и середина спины.'),
      cue('Линия', 'Напрягите ягодицы: тело поднимается одной прямой линией.', BODY_LINE),
      cue('Верх', 'Тянитесь грудью к грифу и сводите лопатки.', on('chest', 'elbowR', 'handR')),
      cue('Опора', 'Упор на пятки; чем ниже гриф, тем тяжелее.', SHIN),
    ],
  },
  'bi-lat-pulldown': {
    pose: latPulldownPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { lat: P(0.2, 0.8), bic: A(0.15, 0.55), trap: A(0.15, 0.45), fore: H(0.25, 0.2), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Гриф вниз тянут широчайшие, помогают бицепсы.'),
      cue('Хват', 'Хват шире плеч; вверху руки полностью выпрямляются.', ARMS, BOTH_ENDS),
      cue(
        'Траектория',
        'Тяните гриф к верху груди, не за голову.',
        on('chest', 'head', 'handR', 'handL'),
        level('shoulderR'),
      ),
      cue('Корпус', 'Лёгкий наклон назад без раскачки, бёдра под валиком.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-machine-pulldown': {
    pose: machinePulldownPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { lat: P(0.2, 0.8), bic: A(0.15, 0.5), trap: A(0.15, 0.4), fore: H(0.2, 0.2) },
    shots: [
      overviewShot('Рукояти сверху тянут широчайшие, помогают бицепсы.'),
      cue('Посадка', 'Прижмите бёдра валиком, стопы стоят на полу.', LEG),
      cue('Локти', 'Ведите локти вниз к бокам, до кистей на уровне плеч.', ARMS, level('shoulderR')),
      cue('Возврат', 'Отпускайте рукояти вверх медленно, до прямых рук.', ARMS, BOTH_ENDS),
    ],
  },
  'bi-lever-pulldown': {
    pose: leverPulldownPose,
    muscles: { lat: P(0.2, 0.8), bic: A(0.15, 0.55), trap: A(0.1, 0.45), fore: H(0.25, 0.2) },
    shots: [
      overviewShot('Работают широчайшие, каждая рука тянет свой рычаг.'),
      cue('Старт', 'Начинайте с опускания лопаток, а не со сгибания рук.', ARM, BOTH_ENDS),
      cue('Низ', 'Доведите рукояти до плеч, локти смотрят вниз.', ARM, level('shoulderR')),
      cue('Корпус', 'Грудь поднята, назад за весом не откидывайтесь.', TRUNK, BACK_LINE),
    ],
  },
  'bi-seated-row': {
    pose: seatedRowPose,
    muscles: {
      lat: P(0.2, 0.8),
      trap: P(0.15, 0.65),
      bic: A(0.15, 0.55),
      delt: A(0.1, 0.4),
      erector: H(0.3, 0.2),
      fore: H(0.25, 0.15),
    },
    shots: [
      overviewShot('Тянут широчайшие и середина спины, помогают бицепсы.'),
      cue('Спина', 'Спина прямая, корпус отклоняется совсем немного.', TRUNK, BACK_LINE, BOTH_ENDS),
      cue('Локти', 'Тяните рукоять к животу, локти идут вдоль корпуса.', ARM),
      cue('Ноги', 'Стопы в упоре, колени остаются согнутыми.', LEG),
    ],
  },
  'bi-machine-row': {
    pose: machineRowPose,
    muscles: { lat: P(0.2, 0.8), trap: A(0.15, 0.6), bic: A(0.15, 0.5), delt: A(0.1, 0.4), fore: H(0.2, 0.2) },
    shots: [
      overviewShot('Работают широчайшие и мышцы между лопатками.'),
      cue('Упор', 'Грудь прижата к подушке весь подход.', TRUNK, BACK_LINE),
      cue('Лопатки', 'Отведите локти назад и сведите лопатки на секунду.', ARM),
      cue('Возврат', 'Плавно выпрямите руки, не опуская плитки до конца.', ARM, BOTH_ENDS),
    ],
  },
  'bi-lever-row': {
    pose: leverRowPose,
    muscles: { lat: P(0.2, 0.75), trap: P(0.15, 0.65), bic: A(0.15, 0.5), delt: A(0.1, 0.45), fore: H(0.25, 0.2) },
    shots: [
      overviewShot('Рычаги тянут широчайшие и середина спины.'),
      cue('Сиденье', 'Настройте упор так, чтобы едва доставать до рукоятей.', ARM, BOTH_ENDS),
      cue('Локти', 'Тяните локтями назад, плечи не поднимайте к ушам.', on('shoulderR', 'elbowR', 'head')),
      cue('Корпус', 'Не отрывайте грудь от упора, чтобы дотянуть вес.', TRUNK, BACK_LINE),
    ],
  },
  'bi-lever-low-row': {
    pose: leverLowRowPose,
    muscles: { lat: P(0.2, 0.8), bic: A(0.15, 0.5), trap: A(0.15, 0.45), fore: H(0.25, 0.2) },
    shots: [
      overviewShot('Тяга к поясу сильнее нагружает широчайшие.'),
      cue('Траектория', 'Ведите рукояти вниз и назад, к поясу.', ARM, BOTH_ENDS),
      cue('Локти', 'Локти проходят вплотную к корпусу.', ARM, UPPER_ARM_LINE),
      cue('Упор', 'Грудь на подушке, поясница спокойна.', SPINE, BACK_LINE),
    ],
  },
  'bi-upper-back-row': {
    pose: upperBackRowPose,
    camera: CAMERA_REAR_HIGH,
    muscles: { trap: P(0.2, 0.8), delt: P(0.15, 0.7), lat: A(0.1, 0.4), bic: A(0.1, 0.4), fore: H(0.2, 0.15) },
    shots: [
      overviewShot('Работают середина трапеций и задние дельты.'),
      cue('Локти', 'Локти широко, чуть ниже уровня плеч.', ARMS),
      cue('Лопатки', 'Сведите лопатки в конце, не поднимая плеч.', SHOULDERS),
      cue('Корпус', 'Грудь лежит на упоре, шея продолжает спину.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-hyperext': {
    pose: hyperextPose,
    muscles: { erector: P(0.25, 0.7), glute: P(0.15, 0.7), ham: A(0.2, 0.55), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Корпус поднимают разгибатели спины и ягодицы.'),
      cue('Упор', 'Край подушки чуть ниже таза, пятки под валиками.', LEG),
      cue('Верх', 'Поднимайтесь до одной линии с ногами, не выше.', BODY_LINE),
      cue('Спина', 'Наклоняйтесь плавно, с ровной спиной и шеей.', TRUNK, BACK_LINE, at(0, 0.5, 1)),
    ],
  },
  'bi-ghd-back-ext': {
    pose: ghdBackExtPose,
    muscles: { erector: P(0.25, 0.75), glute: P(0.15, 0.75), ham: A(0.2, 0.6), calf: H(0.15, 0.15) },
    shots: [
      overviewShot('Работают разгибатели спины и ягодицы, тяжелее всего вверху.'),
      cue('Упор', 'Бёдра на подушке, таз свободен, стопы закреплены.', LEG),
      cue('Верх', 'Поднимайте корпус до горизонтали, без прогиба.', BODY_LINE),
      cue('Темп', 'Опускайтесь медленно и не набирайте ход раскачкой.', TRUNK, BOTH_ENDS),
    ],
  },
  'bi-machine-back-ext': {
    pose: machineBackExtPose,
    muscles: { erector: P(0.2, 0.8), glute: A(0.1, 0.4), abs: H(0.2, 0.15) },
    shots: [
      overviewShot('Валик назад отводят разгибатели спины.'),
      cue('Посадка', 'Бёдра закреплены, валик на уровне лопаток.', HIPS),
      cue('Амплитуда', 'Разгибайтесь до прямого корпуса, без переразгибания.', TRUNK, TRUNK_LINE),
      cue('Темп', 'Возвращайтесь медленно, сохраняя спину ровной.', TRUNK, BACK_LINE, BOTH_ENDS),
    ],
  },
} satisfies Techniques;
