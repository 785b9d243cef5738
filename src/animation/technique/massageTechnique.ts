/*
 * Supplies the self-massage exercises done with a roller or a ball, in the same entry layout as
 * the other technique tables: a pose, muscle settings, an optional camera and shots in display
 * order. Advice here is mainly about where to roll, how hard to press and when to stop, so the
 * shots rely on focus joints and phases, and only two of them add an overlay. Shots that describe
 * the rolling path carry `BOTH_ENDS`, which ties them to phases 0 and 1 of the pose, so a pose
 * edit that moves those ends can make the text untrue.
 */
import {
  mfrAdductorsPose,
  mfrCalvesPose,
  mfrChestBallPose,
  mfrFootBallPose,
  mfrGlutesPose,
  mfrHamstringsPose,
  mfrItBandPose,
  mfrLatsPose,
  mfrPiriformisBallPose,
  mfrQuadsPose,
  mfrThoracicPose,
  mfrTrapsBallPose,
} from '@/animation/poses/massagePoses';
import { CAMERA_SIDE_HIGH, CAMERA_SIDE_LYING } from './cameras';
import {
  ARM,
  ARMS,
  BACK_LINE,
  BOTH_ENDS,
  cue,
  FOOT,
  FOOT_DOWN,
  LEG,
  LOWER_BACK,
  NECK,
  on,
  overviewShot,
  REAR_LEG,
  SHIN,
  SHOULDERS,
  SPINE,
  THIGH,
  TRUNK,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * Each massaged muscle takes `P` with 0.3 first and 0.4 to 0.5 second, a much narrower spread than
 * the 0.8 or more of the leg machine table, so values should not be copied across. Two muscles can
 * share that role, as `erector` and `trap` do for the thoracic roll. The side-lying entries, IT
 * band and lats, share one camera constant, while adductors carry their own angles inline, so a
 * change to the constant won't reach them. The safety wording, such as moving the ball when
 * numbness appears, exists only in these texts and must survive edits.
 */
export const MASSAGE_TECHNIQUES = {
  'bi-mfr-calves': {
    pose: mfrCalvesPose,
    muscles: { calf: P(0.3, 0.5), calfRear: P(0.3, 0.4), tri: H(0.2, 0.15), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Ролик разминает икроножные мышцы.'),
      cue('Зона', 'Катайте от пятки почти до колена, не заходя под него.', SHIN, BOTH_ENDS),
      cue('Опора', 'Приподнимите таз на руках, чтобы усилить нажим.', on('shoulderR', 'handR', 'pelvis')),
      cue('Темп', 'Двигайтесь медленно, стопы расслаблены; около минуты.', LEG, BOTH_ENDS),
    ],
  },
  'bi-mfr-hamstrings': {
    pose: mfrHamstringsPose,
    muscles: { ham: P(0.3, 0.5), tri: H(0.2, 0.15), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Ролик разминает заднюю поверхность бёдер.'),
      cue('Зона', 'Катайте от ягодиц, останавливаясь выше колена.', THIGH, BOTH_ENDS),
      cue('Опора', 'Руки за спиной двигают тело, плечи не проваливаются.', ARM, BOTH_ENDS),
      cue('Пауза', 'На плотном месте задержитесь на 20 секунд и дышите.', LEG),
    ],
  },
  'bi-mfr-quads': {
    pose: mfrQuadsPose,
    muscles: { quad: P(0.3, 0.5), abs: H(0.2, 0.2), delt: H(0.2, 0.15) },
    shots: [
      overviewShot('Ролик разминает переднюю поверхность бёдер.'),
      cue('Зона', 'Катайте от таза до колена, не наезжая на чашечку.', THIGH, BOTH_ENDS),
      cue('Корпус', 'Живот подтянут, поясница не провисает.', SPINE, BACK_LINE),
      cue('Темп', 'Двигайтесь на предплечьях медленно, ноги расслаблены.', ARM, BOTH_ENDS),
    ],
  },
  'bi-mfr-adductors': {
    pose: mfrAdductorsPose,
    camera: { psi: -110, phi: 12 },
    muscles: { add: P(0.3, 0.5), delt: H(0.15, 0.15), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Ролик разминает внутреннюю поверхность бедра.'),
      cue('Положение', 'Отведите согнутую ногу вбок, ролик под бедром.', LEG),
      cue('Зона', 'Катайте от колена к паху, не доходя до него.', on('pelvis', 'kneeR'), BOTH_ENDS),
      cue('Нажим', 'Регулируйте нажим предплечьями: резкой боли быть не должно.', ARMS),
    ],
  },
  'bi-mfr-it-band': {
    pose: mfrItBandPose,
    camera: CAMERA_SIDE_LYING,
    muscles: { quad: P(0.3, 0.45), gmed: A(0.2, 0.4), obl: H(0.2, 0.2), delt: H(0.2, 0.15) },
    shots: [
      overviewShot('Ролик разминает наружную поверхность бедра.'),
      cue('Зона', 'Катайте между тазом и коленом, минуя костные выступы.', THIGH, BOTH_ENDS),
      cue('Вторая нога', 'Верхняя нога стоит впереди и забирает часть веса.', REAR_LEG),
      cue('Опора', 'Локоть под плечом, движения медленные.', ARM),
    ],
  },
  'bi-mfr-glutes': {
    pose: mfrGlutesPose,
    muscles: { glute: P(0.3, 0.5), gmed: A(0.2, 0.4), tri: H(0.2, 0.15) },
    shots: [
      overviewShot('Ролик разминает ягодичные мышцы.'),
      cue(
        'Положение',
        'Сядьте на ролик и положите лодыжку на другое колено.',
        on('pelvis', 'kneeR', 'ankleR', 'kneeL'),
      ),
      cue('Зона', 'Сместите вес на ягодицу верхней ноги и катайте коротко.', on('pelvis', 'hipR', 'waist'), BOTH_ENDS),
      cue('Опора', 'Руки за спиной; по минуте на каждую сторону.', ARM),
    ],
  },
  'bi-mfr-thoracic': {
    pose: mfrThoracicPose,
    muscles: { erector: P(0.3, 0.45), trap: P(0.3, 0.45), glute: H(0.2, 0.15), abs: H(0.2, 0.15) },
    shots: [
      overviewShot('Ролик разминает мышцы грудного отдела спины.'),
      cue('Зона', 'Катайте вдоль лопаток, не заходя на поясницу и шею.', LOWER_BACK, BOTH_ENDS),
      cue('Голова', 'Ладони поддерживают голову, шея расслаблена.', on('head', 'elbowR', 'chest')),
      cue('Ноги', 'Таз приподнят, тело двигают ноги.', LEG, FOOT_DOWN),
    ],
  },
  'bi-mfr-lats': {
    pose: mfrLatsPose,
    camera: CAMERA_SIDE_LYING,
    muscles: { lat: P(0.3, 0.5), tri: A(0.15, 0.25), obl: H(0.15, 0.15) },
    shots: [
      overviewShot('Ролик разминает широчайшую мышцу сбоку.'),
      cue('Положение', 'Лягте на бок, нижняя рука вытянута за голову.', ARM),
      cue('Зона', 'Катайте чуть ниже подмышки, не давя на нижние рёбра.', on('shoulderR', 'chest', 'waist'), BOTH_ENDS),
      cue('Дыхание', 'Дышите спокойно; при онемении в руке сместите ролик.', TRUNK),
    ],
  },
  'bi-mfr-chest-ball': {
    pose: mfrChestBallPose,
    camera: CAMERA_SIDE_HIGH,
    muscles: { pec: P(0.3, 0.5), delt: A(0.15, 0.3) },
    shots: [
      overviewShot('Мяч разминает грудную мышцу.'),
      cue('Точка', 'Мяч ниже ключицы, на мышце, а не на кости.', on('chest', 'shoulderR', 'head')),
      cue('Движение', 'Медленно смещайтесь из стороны в сторону.', SHOULDERS, BOTH_ENDS),
      cue('Нажим', 'Нажим задаёт наклон к стене; при онемении остановитесь.', TRUNK),
    ],
  },
  'bi-mfr-foot-ball': {
    pose: mfrFootBallPose,
    muscles: { calf: P(0.3, 0.4), fore: H(0.1, 0.1) },
    shots: [
      overviewShot('Мяч разминает подошву и снимает напряжение с икры.'),
      cue('Зона', 'Медленно катайте мяч от пятки к пальцам.', FOOT, BOTH_ENDS),
      cue('Нажим', 'Давите умеренно, около минуты на каждую стопу.', on('pelvis', 'kneeR', 'ankleR')),
      cue('Опора', 'Вес на второй ноге; при необходимости держитесь за стену.', on('kneeL', 'ankleL')),
    ],
  },
  'bi-mfr-piriformis-ball': {
    pose: mfrPiriformisBallPose,
    muscles: { glute: P(0.3, 0.5), gmed: A(0.2, 0.35), tri: H(0.2, 0.15) },
    shots: [
      overviewShot('Мяч разминает грушевидную мышцу в глубине ягодицы.'),
      cue('Точка', 'Мяч под серединой ягодицы, лодыжка на другом колене.', on('pelvis', 'kneeR', 'ankleR')),
      cue(
        'Движение',
        'Делайте маленькие круги, часть веса держите на руках.',
        on('pelvis', 'shoulderR', 'handR'),
        BOTH_ENDS,
      ),
      cue('Ощущения', 'Если отдаёт в ногу или немеет, сразу сместите мяч.', LEG),
    ],
  },
  'bi-mfr-traps-ball': {
    pose: mfrTrapsBallPose,
    muscles: { trap: P(0.3, 0.5), quad: H(0.15, 0.2) },
    shots: [
      overviewShot('Мяч разминает трапецию между шеей и лопаткой.'),
      cue('Точка', 'Мяч на мышце, в стороне от позвоночника и шеи.', NECK),
      cue('Движение', 'Слегка приседайте, чтобы мяч катился вверх и вниз.', LEG, BOTH_ENDS),
      cue('Пауза', 'Руки расслаблены; на плотном месте задержитесь на 20 секунд.', on('shoulderR', 'handR', 'head')),
    ],
  },
} satisfies Techniques;
