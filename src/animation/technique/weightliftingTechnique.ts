/*
 * Describes explosive and overhead lifts as data that is spread into TECHNIQUE_SPECS. Two kinds of
 * movement are mixed here, and phaseAt tells them apart by the cyclic flag. With it, the phase is
 * the share of the repetition that has passed, so the pose generator has to describe the whole way
 * round, including the return. Without it, loadCurve runs from 0 to 1 and back, and the pose is
 * retraced. The phase numbers given to cues mean different things in the two cases, so setting or
 * dropping the flag calls for new numbers as well as a suitable pose.
 */
import { sumoHighPullPose } from '@/animation/poses/hingePoses';
import { dbSnatchPose } from '@/animation/poses/kettlebellPoses';
import { devilPressPose, powerCleanPose, powerSnatchPose, pushPressPose } from '@/animation/poses/olympicPoses';
import { overheadSquatPose, thrusterPose } from '@/animation/poses/squatPoses';
import {
  ARM,
  ARMS,
  at,
  BACK_LINE,
  BODY_LINE,
  BOTH_ENDS,
  cue,
  FOOT,
  FOOT_DOWN,
  FROM_FRONT,
  HIPS,
  LEG,
  level,
  on,
  overviewShot,
  plumb,
  TRUNK,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * In a cyclic entry, at(0.45) is 0.45 of 3.4 s, or 1.53 s into the repetition, and phase 1 is not
 * reached because the time wraps to 0. In 'bi-db-snatch', which is not cyclic, at(0.4, 0.7, 1) are
 * points on loadCurve: 1 is the pause at the top, and 0.4 is passed both going up and coming down.
 * PEAK_SECONDS falls at phase 0.46 in a cyclic entry but at 1 in the others. Cues with
 * plumb('bar') need a pose whose gear includes a barbell at phase 0. No entry sets a camera, so
 * the side view applies except where a cue has FROM_FRONT.
 */
export const WEIGHTLIFTING_TECHNIQUES = {
  'bi-power-clean': {
    pose: powerCleanPose,
    cyclic: true,
    muscles: {
      glute: P(0.15, 0.85),
      quad: P(0.15, 0.75),
      ham: A(0.1, 0.55),
      trap: A(0.15, 0.6),
      erector: A(0.25, 0.45),
      delt: H(0.15, 0.3),
      calf: H(0.1, 0.3),
    },
    shots: [
      overviewShot('Взрывное движение: штангу разгоняют ноги и ягодицы.'),
      cue(
        'Старт',
        'Спина прямая, плечи над грифом, руки не согнуты.',
        on('pelvis', 'chest', 'shoulderR', 'handR'),
        BACK_LINE,
        at(0),
      ),
      cue(
        'Подрыв',
        'Выше колен резко разогните таз и колени.',
        on('pelvis', 'hipR', 'kneeR', 'ankleR'),
        at(0.22, 0.32),
      ),
      cue('Приём', 'Примите гриф на плечи в полуприседе, локти вперёд.', on('elbowR', 'handR', 'kneeR'), at(0.45)),
    ],
  },
  'bi-power-snatch': {
    pose: powerSnatchPose,
    cyclic: true,
    muscles: {
      glute: P(0.15, 0.85),
      quad: P(0.15, 0.75),
      trap: A(0.15, 0.6),
      ham: A(0.1, 0.55),
      delt: A(0.15, 0.55),
      erector: A(0.25, 0.45),
      tri: H(0.1, 0.35),
      abs: H(0.25, 0.25),
    },
    shots: [
      overviewShot('Ноги и спина одним движением отправляют штангу над головой.'),
      cue('Хват', 'Хват широкий; осваивайте рывок с тренером и пустым грифом.', ARMS, FROM_FRONT, at(0, 0.46)),
      cue(
        'Подрыв',
        'Гриф идёт близко к телу, таз разгибается резко и до конца.',
        plumb('bar'),
        at(0.16, 0.22, 0.32, 0.46),
      ),
      cue(
        'Приём',
        'Поймайте штангу на прямые руки над серединой стопы.',
        on('handR', 'shoulderR', 'pelvis', 'kneeR'),
        at(0.45, 0.62),
      ),
    ],
  },
  'bi-thruster': {
    pose: thrusterPose,
    muscles: {
      quad: P(0.2, 0.8),
      glute: P(0.15, 0.8),
      delt: P(0.25, 0.6),
      tri: A(0.2, 0.45),
      abs: H(0.3, 0.3),
      erector: H(0.3, 0.25),
    },
    shots: [
      overviewShot('Присед и жим одним движением: ноги разгоняют, плечи дожимают.'),
      cue('Присед', 'Садитесь до параллели, гриф лежит на плечах.', LEG, level('kneeR')),
      cue('Корпус', 'Грудь поднята, спина прямая.', TRUNK, BACK_LINE),
      cue('Жим', 'Вставая, без паузы выжмите штангу над головой.', plumb('bar')),
      cue('Стопы', 'Пятки на полу, пока ноги не выпрямятся.', FOOT, FOOT_DOWN),
    ],
  },
  'bi-push-press': {
    pose: pushPressPose,
    muscles: {
      delt: P(0.25, 0.7),
      quad: A(0.1, 0.6),
      tri: A(0.2, 0.55),
      glute: A(0.1, 0.5),
      trap: A(0.15, 0.4),
      abs: H(0.3, 0.25),
    },
    shots: [
      overviewShot('Ноги задают штанге скорость, дельты и трицепсы дожимают.'),
      cue('Подсед', 'Подсед короткий, корпус остаётся вертикальным.', HIPS, BACK_LINE),
      cue('Толчок', 'Резко выпрямите ноги и лишь потом включайте руки.', LEG, FOOT_DOWN),
      cue('Фиксация', 'Вверху руки прямые, гриф над серединой стопы.', plumb('bar')),
    ],
  },
  'bi-overhead-squat': {
    pose: overheadSquatPose,
    muscles: {
      quad: P(0.2, 0.8),
      glute: P(0.15, 0.8),
      delt: A(0.35, 0.35),
      trap: A(0.3, 0.35),
      erector: H(0.35, 0.35),
      abs: H(0.3, 0.35),
      tri: H(0.25, 0.15),
    },
    shots: [
      overviewShot('Приседают ноги, плечи и корпус держат штангу над головой.'),
      cue('Хват', 'Хват широкий, локти прямые, давите в гриф вверх.', ARMS, FROM_FRONT),
      cue('Гриф', 'Гриф всё время над серединой стопы.', plumb('bar')),
      cue('Глубина', 'Садитесь, пока спина ровная и пятки на полу.', LEG, level('kneeR')),
    ],
  },
  'bi-sumo-high-pull': {
    pose: sumoHighPullPose,
    muscles: {
      glute: P(0.15, 0.8),
      trap: P(0.15, 0.75),
      quad: A(0.15, 0.6),
      delt: A(0.15, 0.55),
      ham: A(0.1, 0.45),
      erector: H(0.3, 0.3),
      fore: H(0.25, 0.2),
    },
    shots: [
      overviewShot('Штангу разгоняют ноги и таз, заканчивают трапеции и дельты.'),
      cue(
        'Стойка',
        'Ноги широко, хват узкий, колени по линии носков.',
        on('kneeR', 'kneeL', 'ankleR', 'ankleL', 'handR', 'handL'),
        FROM_FRONT,
      ),
      cue('Спина', 'Спина прямая; руки сгибаются только после разгибания таза.', TRUNK, BACK_LINE),
      cue('Локти', 'Локти выше кистей; тяните лишь до высоты без боли в плечах.', ARM, BOTH_ENDS),
    ],
  },
  'bi-db-snatch': {
    pose: dbSnatchPose,
    muscles: {
      glute: P(0.15, 0.85),
      ham: P(0.15, 0.65),
      delt: A(0.2, 0.55),
      trap: A(0.15, 0.55),
      quad: A(0.1, 0.45),
      erector: H(0.3, 0.3),
      abs: H(0.25, 0.25),
    },
    shots: [
      overviewShot('Гантель вверх выбрасывает резкое разгибание таза.'),
      cue('Старт', 'Таз назад, спина прямая, гантель между ног.', TRUNK, BACK_LINE),
      cue(
        'Разгон',
        'Разгоняйте гантель ногами, рука лишь направляет её.',
        on('pelvis', 'kneeR', 'shoulderR', 'handR'),
        at(0.4, 0.7, 1),
      ),
      cue('Фиксация', 'Вверху рука прямая, гантель точно над плечом.', ARM, plumb('handR'), BOTH_ENDS),
    ],
  },
  'bi-devil-press': {
    pose: devilPressPose,
    cyclic: true,
    muscles: {
      glute: P(0.15, 0.75),
      delt: P(0.2, 0.7),
      pec: A(0.15, 0.55),
      quad: A(0.15, 0.55),
      ham: A(0.1, 0.5),
      tri: A(0.15, 0.45),
      abs: H(0.3, 0.25),
      erector: H(0.25, 0.3),
    },
    shots: [
      overviewShot('Бёрпи на гантелях и мах над головой: работает всё тело.'),
      cue('Упор', 'В упоре на гантелях тело прямое, запястья ровные.', BODY_LINE, at(0.3, 0.42)),
      cue('Подъём', 'Поднимайте гантели с пола с прямой спиной.', TRUNK, BACK_LINE, at(0.46, 0.68, 0.76)),
      cue('Мах', 'Разогните таз и одним махом выведите гантели над головой.', ARM, at(0.46, 0.76, 0.86)),
    ],
  },
} satisfies Techniques;
