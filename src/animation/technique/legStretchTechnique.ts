/*
 * Holds the data for leg and hip stretches, each entry joining a floor or upright pose to its
 * muscle settings and four ordered shots. Most of these poses are asymmetric, so the side of each
 * joint matters: the cues use right joints for the front, raised or swinging leg and left joints
 * for the rear or supporting one. The presets cover the common cases, and `on`, `line`, `plumb`
 * and `onFloorLine` build marks for the rest. Like the other tables, it is evaluated once at load
 * and shares preset objects between shots.
 */
import {
  butterflyStretchPose,
  downwardDogPose,
  frogStretchPose,
  hamstringStretchPose,
  hip9090Pose,
  pigeonPosePose,
  seatedForwardFoldPose,
  supineHamstringStrapPose,
  worldsGreatestStretchPose,
} from '@/animation/poses/floorStretchPoses';
import {
  calfWallStretchPose,
  deepSquatHoldPose,
  hipFlexorStretchPose,
  kneelingHipFlexorPose,
  legSwingsPose,
  standingQuadStretchPose,
} from '@/animation/poses/uprightStretchPoses';
import { CAMERA_FRONT } from './cameras';
import {
  BACK_LINE,
  BOTH_ENDS,
  cue,
  FOOT_DOWN,
  FROM_FRONT,
  HIPS,
  KNEES,
  LEG,
  line,
  on,
  onFloorLine,
  overviewShot,
  plumb,
  REAR_LEG,
  SHIN,
  THIGH,
  TRUNK,
  TRUNK_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * Rear-leg stretches use `quadRear` or `calfRear` where the two legs differ, so replacing them
 * with `quad` or `calf` would change which key is set. The same care applies to overlays: the wall
 * stretch draws ankleL to shoulderR because its text concerns the rear leg, whereas `BODY_LINE`
 * starts at ankleR. Viewpoint is set at two levels: hip 90/90 and frog give a `camera` for the
 * entry, while butterfly puts `FROM_FRONT` on its knee shot alone. Several muscles may take `P`,
 * as `ham` and `calf` do in downward dog.
 */
export const LEG_STRETCH_TECHNIQUES = {
  'bi-worlds-greatest-stretch': {
    pose: worldsGreatestStretchPose,
    muscles: {
      quadRear: P(0.25, 0.55),
      glute: P(0.2, 0.5),
      obl: A(0.15, 0.45),
      ham: A(0.2, 0.35),
      add: A(0.15, 0.35),
      delt: H(0.2, 0.2),
    },
    shots: [
      overviewShot('Раскрывает тазобедренные суставы и грудной отдел.'),
      cue('Выпад', 'Шаг длинный, переднее колено над стопой.', SHIN, FOOT_DOWN),
      cue('Задняя нога', 'Тянитесь пяткой назад, таз опускается к полу.', REAR_LEG),
      cue(
        'Разворот',
        'На выдохе раскройте грудь и тянитесь рукой вверх.',
        on('handL', 'shoulderR', 'handR', 'head'),
        plumb('handR'),
      ),
    ],
  },
  'bi-leg-swings': {
    pose: legSwingsPose,
    muscles: { ham: P(0.2, 0.6), quad: A(0.2, 0.4), glute: A(0.15, 0.4), abs: H(0.2, 0.2) },
    shots: [
      overviewShot('Разминает тазобедренный сустав и заднюю поверхность бедра.'),
      cue('Мах', 'Нога идёт свободно, размах растёт постепенно.', LEG, BOTH_ENDS),
      cue('Корпус', 'Корпус прямой, поясница не прогибается за ногой.', TRUNK, TRUNK_LINE),
      cue('Опора', 'Держитесь за опору; по 10–15 махов каждой ногой.', REAR_LEG, onFloorLine('ankleL', 'toeL')),
    ],
  },
  'bi-hip-90-90': {
    pose: hip9090Pose,
    camera: CAMERA_FRONT,
    muscles: { gmed: P(0.2, 0.6), glute: A(0.2, 0.5), add: A(0.2, 0.45), obl: H(0.15, 0.25) },
    shots: [
      overviewShot('Развивает вращение в тазобедренных суставах.'),
      cue('Колени', 'Плавно перекладывайте оба колена с боку на бок.', KNEES, BOTH_ENDS),
      cue('Стопы', 'Стопы стоят широко и остаются на месте.', on('ankleR', 'ankleL', 'toeR', 'toeL')),
      cue('Корпус', 'Опирайтесь на руки, грудь раскрыта; без боли в коленях.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-deep-squat-hold': {
    pose: deepSquatHoldPose,
    muscles: { glute: P(0.25, 0.55), add: A(0.25, 0.5), calf: A(0.2, 0.4), quad: A(0.2, 0.35), erector: H(0.25, 0.2) },
    shots: [
      overviewShot('Развивает подвижность таза и голеностопа, тянет приводящие.'),
      cue('Стопы', 'Пятки на полу, носки слегка развёрнуты.', SHIN, FOOT_DOWN),
      cue('Колени', 'Локтями мягко разводите колени в стороны.', on('kneeR', 'elbowR', 'hipR')),
      cue('Спина', 'Тянитесь макушкой вверх и спокойно дышите 30–60 секунд.', TRUNK, BACK_LINE),
    ],
  },
  'bi-kneeling-hip-flexor': {
    pose: kneelingHipFlexorPose,
    muscles: { quadRear: P(0.25, 0.65), glute: A(0.2, 0.4), abs: H(0.2, 0.25) },
    shots: [
      overviewShot('Растягивает сгибатели бедра задней ноги.'),
      cue('Таз', 'Подкрутите таз, сожмите ягодицу и подайтесь вперёд.', on('pelvis', 'kneeL', 'waist')),
      cue('Корпус', 'Корпус вертикален, поясница не прогибается.', TRUNK, TRUNK_LINE),
      cue('Колено', 'Подложите под колено коврик; по 30 секунд на сторону.', REAR_LEG, onFloorLine('kneeL', 'ankleL')),
    ],
  },
  'bi-hip-flexor-stretch': {
    pose: hipFlexorStretchPose,
    muscles: { quadRear: P(0.25, 0.65), glute: A(0.15, 0.35), abs: H(0.2, 0.2) },
    shots: [
      overviewShot('Растягивает переднюю поверхность бедра ноги на подушке.'),
      cue('Опора', 'Колено и голень на подушке, руки держат рукоять.', REAR_LEG),
      cue('Таз', 'Плавно ведите таз вперёд до натяжения, без боли.', on('pelvis', 'kneeL', 'kneeR'), BOTH_ENDS),
      cue('Корпус', 'Спина прямая; задержитесь на 20–30 секунд.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-standing-quad-stretch': {
    pose: standingQuadStretchPose,
    muscles: { quad: P(0.3, 0.6), glute: A(0.15, 0.3), abs: H(0.2, 0.2) },
    shots: [
      overviewShot('Растягивает переднюю поверхность бедра.'),
      cue('Колено', 'Колено смотрит в пол и не уходит в сторону.', THIGH, plumb('kneeR')),
      cue('Пятка', 'Мягко тяните пятку к ягодице 20–30 секунд.', on('hipR', 'ankleR', 'handR')),
      cue('Корпус', 'Стойте ровно, таз подкручен; можно держаться за стену.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-hamstring-stretch': {
    pose: hamstringStretchPose,
    muscles: { ham: P(0.25, 0.65), calf: A(0.15, 0.4), glute: A(0.1, 0.3) },
    shots: [
      overviewShot('Растягивает заднюю поверхность бедра поднятой ноги.'),
      cue('Нога', 'Колено прямое, носок на себя.', LEG, line('hipR', 'ankleR')),
      cue('Таз', 'Таз и вторая нога прижаты к скамье.', on('pelvis', 'chest', 'kneeL')),
      cue('Натяжение', 'Поднимайте до натяжения без боли и держите 20–30 секунд.', LEG, BOTH_ENDS),
    ],
  },
  'bi-seated-forward-fold': {
    pose: seatedForwardFoldPose,
    muscles: { ham: P(0.25, 0.65), erector: A(0.15, 0.45), calf: A(0.15, 0.4) },
    shots: [
      overviewShot('Растягивает заднюю поверхность бёдер и спину.'),
      cue('Спина', 'Наклоняйтесь от таза, вытягивая спину вперёд.', TRUNK, BACK_LINE),
      cue('Ноги', 'Носки на себя; колени можно слегка согнуть.', LEG, onFloorLine('pelvis', 'ankleR')),
      cue('Дыхание', 'Углубляйте наклон на выдохе, без рывков и пружин.', on('head', 'handR', 'toeR')),
    ],
  },
  'bi-supine-hamstring-strap': {
    pose: supineHamstringStrapPose,
    muscles: { ham: P(0.25, 0.65), calf: A(0.2, 0.45), fore: H(0.15, 0.15) },
    shots: [
      overviewShot('Растягивает заднюю поверхность бедра, не нагружая поясницу.'),
      cue('Ремень', 'Ремень на стопе; тяните прямую ногу плавно.', on('handR', 'kneeR', 'ankleR', 'toeR')),
      cue(
        'Таз',
        'Таз и вторая нога остаются на полу.',
        on('pelvis', 'kneeL', 'ankleL'),
        onFloorLine('pelvis', 'ankleL'),
      ),
      cue('Плечи', 'Шея и плечи расслаблены; по 30 секунд на ногу.', on('head', 'shoulderR', 'handR')),
    ],
  },
  'bi-pigeon-pose': {
    pose: pigeonPosePose,
    muscles: { glute: P(0.25, 0.65), quadRear: A(0.2, 0.4), gmed: A(0.2, 0.45), erector: H(0.15, 0.15) },
    shots: [
      overviewShot('Растягивает ягодицу передней ноги и сгибатели бедра задней.'),
      cue('Колено', 'Голень лежит перед тазом; при боли в колене выйдите из позы.', LEG),
      cue('Таз', 'Таз ровный, задняя нога вытянута прямо назад.', REAR_LEG, onFloorLine('pelvis', 'ankleL')),
      cue('Наклон', 'На выдохе уходите руками вперёд и держите 30–60 секунд.', on('pelvis', 'head', 'handR')),
    ],
  },
  'bi-butterfly-stretch': {
    pose: butterflyStretchPose,
    muscles: { add: P(0.25, 0.65), glute: A(0.1, 0.3), erector: H(0.2, 0.2) },
    shots: [
      overviewShot('Растягивает внутреннюю поверхность бёдер.'),
      cue('Колени', 'Стопы вместе, колени опускаются сами, не давите на них.', KNEES, FROM_FRONT),
      cue('Спина', 'Наклоняйтесь от таза с прямой спиной.', TRUNK, BACK_LINE),
      cue('Дыхание', 'Держитесь за стопы и ровно дышите 30–60 секунд.', on('head', 'handR', 'ankleR')),
    ],
  },
  'bi-frog-stretch': {
    pose: frogStretchPose,
    camera: { psi: 180, phi: 25 },
    muscles: { add: P(0.3, 0.65), glute: A(0.1, 0.3), delt: H(0.15, 0.15), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Глубоко растягивает приводящие мышцы бёдер.'),
      cue('Колени', 'Разводите колени на мягком коврике, только до натяжения.', KNEES),
      cue('Таз', 'Медленно отводите таз назад, без пружинящих движений.', on('pelvis', 'kneeR', 'kneeL'), BOTH_ENDS),
      cue('Спина', 'Опора на предплечья, поясница не проваливается.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-calf-wall-stretch': {
    pose: calfWallStretchPose,
    muscles: { calfRear: P(0.25, 0.65), quad: H(0.15, 0.2), delt: H(0.1, 0.15) },
    shots: [
      overviewShot('Растягивает икроножную мышцу задней ноги.'),
      cue(
        'Пятка',
        'Задняя пятка прижата, носок смотрит на стену.',
        on('kneeL', 'ankleL', 'toeL'),
        onFloorLine('ankleL', 'toeL'),
      ),
      cue('Линия', 'Задняя нога прямая и продолжает линию корпуса.', line('ankleL', 'shoulderR')),
      cue('Наклон', 'Подайте таз к стене и держите 30 секунд на каждую ногу.', HIPS, BOTH_ENDS),
    ],
  },
  'bi-downward-dog': {
    pose: downwardDogPose,
    muscles: { ham: P(0.25, 0.55), calf: P(0.25, 0.55), lat: A(0.2, 0.4), delt: H(0.25, 0.25), tri: H(0.2, 0.15) },
    shots: [
      overviewShot('Вытягивает заднюю поверхность ног, спину и плечи.'),
      cue('Спина', 'Тянитесь тазом вверх, спина длинная и прямая.', TRUNK, BACK_LINE),
      cue('Пятки', 'Пятки стремятся к полу; колени можно согнуть.', SHIN, FOOT_DOWN),
      cue('Руки', 'Отталкивайте пол всей ладонью, шея расслаблена.', on('shoulderR', 'handR', 'head')),
    ],
  },
} satisfies Techniques;
