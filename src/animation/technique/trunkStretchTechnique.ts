/*
 * Describes stretches and mobility exercises for the trunk, shoulders and arms as data of the same
 * shape as the strength tables. It is evaluated once at load and spread into TECHNIQUE_SPECS. The
 * roles and glow values pass through the same functions as for lifts, so here the load stands for
 * how far the figure is into the stretch rather than for a weight. No entry is cyclic: loadCurve
 * takes the figure into the position, pauses there and brings it back. Holding times such as 30
 * seconds occur only in the sentences; a cue's shot still lasts a single repetition of 3.4 s.
 */
import { deadHangPose } from '@/animation/poses/barPoses';
import {
  catCowPose,
  childsPosePose,
  cobraPose,
  latPrayerStretchPose,
  supineTwistPose,
  thoracicRotationPose,
} from '@/animation/poses/floorStretchPoses';
import {
  crossBodyShoulderPose,
  doorwayChestStretchPose,
  overheadTricepsStretchPose,
  standingSideBendPose,
} from '@/animation/poses/uprightStretchPoses';
import { CAMERA_DOORWAY, CAMERA_FRONT, CAMERA_SIDE_HIGH, CAMERA_THREE_QUARTER } from './cameras';
import {
  ARM,
  ARMS,
  at,
  BACK_ARCH,
  BACK_LINE,
  BODY_LINE,
  BOTH_ENDS,
  cue,
  HANDS,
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
  SHOULDERS,
  TRUNK,
  TRUNK_LINE,
  UPPER_ARM_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * In 'bi-cat-cow' the two cues describe opposite ends of one movement, so at(0) and at(1) must
 * match the direction of catCowPose. Phase 1 is held from 0.42 to 0.5 of a repetition, about 1.43
 * s to 1.7 s. The role sets a muscle's colour and place in the list, not its brightness: in
 * 'bi-dead-hang' the holding forearms go from 0.45 to 0.8, above the lats at 0.25 to 0.75. Joints
 * ending in R or L have to follow the side the pose uses, as in 'bi-thoracic-rotation', where the
 * right elbow turns and the left hand supports. Entries without a camera are seen from the side.
 */
export const TRUNK_STRETCH_TECHNIQUES = {
  'bi-cat-cow': {
    pose: catCowPose,
    muscles: { erector: P(0.2, 0.5), abs: A(0.15, 0.45), trap: H(0.1, 0.3) },
    shots: [
      overviewShot('Мягко разминает позвоночник по всей длине.'),
      cue(
        'Корова',
        'На вдохе плавно прогнитесь и посмотрите вперёд.',
        on('pelvis', 'waist', 'chest', 'head'),
        BACK_ARCH,
        at(0),
      ),
      cue(
        'Кошка',
        'На выдохе округлите спину и опустите голову.',
        on('pelvis', 'waist', 'chest', 'head'),
        BACK_ARCH,
        at(1),
      ),
      cue('Опора', 'Ладони под плечами, колени под тазом.', on('shoulderR', 'handR', 'kneeR'), plumb('handR')),
    ],
  },
  'bi-thoracic-rotation': {
    pose: thoracicRotationPose,
    muscles: { obl: P(0.2, 0.55), trap: A(0.15, 0.45), erector: A(0.2, 0.35), delt: H(0.2, 0.2) },
    shots: [
      overviewShot('Развивает вращение в грудном отделе позвоночника.'),
      cue(
        'Разворот',
        'Ладонь за головой; ведите локоть вверх, взгляд за ним.',
        on('shoulderR', 'elbowR', 'head'),
        BOTH_ENDS,
      ),
      cue('Таз', 'Таз над коленями и не поворачивается.', HIPS, plumb('pelvis')),
      cue('Опора', 'Опорная ладонь под плечом и отталкивает пол.', on('shoulderL', 'elbowL', 'handL'), plumb('handL')),
    ],
  },
  'bi-childs-pose': {
    pose: childsPosePose,
    muscles: { lat: P(0.2, 0.5), erector: P(0.2, 0.5), glute: A(0.15, 0.35) },
    shots: [
      overviewShot('Расслабляет поясницу и вытягивает широчайшие.'),
      cue('Таз', 'Опускайте таз к пяткам, насколько позволяют колени.', LEG),
      cue('Руки', 'Тянитесь ладонями вперёд, лоб опущен к полу.', on('shoulderR', 'handR', 'head')),
      cue('Дыхание', 'Дышите медленно, в спину, 30–60 секунд.', TRUNK),
    ],
  },
  'bi-cobra': {
    pose: cobraPose,
    muscles: { abs: P(0.2, 0.6), erector: A(0.15, 0.5), tri: H(0.1, 0.3), glute: H(0.15, 0.2) },
    shots: [
      overviewShot('Растягивает живот и мягко разгибает позвоночник.'),
      cue('Прогиб', 'Поднимайте грудь плавно, без боли в пояснице.', LOWER_BACK, BACK_ARCH),
      cue('Таз', 'Таз и бёдра остаются на полу.', on('pelvis', 'kneeR'), onFloorLine('pelvis', 'kneeR')),
      cue('Плечи', 'Плечи вниз от ушей, голову не запрокидывайте.', on('shoulderR', 'head', 'handR')),
    ],
  },
  'bi-supine-twist': {
    pose: supineTwistPose,
    camera: CAMERA_SIDE_HIGH,
    muscles: { obl: P(0.2, 0.6), gmed: A(0.15, 0.45), erector: A(0.15, 0.4), pec: A(0.15, 0.3) },
    shots: [
      overviewShot('Растягивает косые мышцы и расслабляет поясницу.'),
      cue('Колени', 'На выдохе опустите согнутые колени в сторону.', KNEES, BOTH_ENDS),
      cue('Плечи', 'Руки в стороны, обе лопатки остаются на полу.', ARMS, line('shoulderR', 'shoulderL')),
      cue('Дыхание', 'Не давите на колени; по 30 секунд в каждую сторону.', TRUNK),
    ],
  },
  'bi-standing-side-bend': {
    pose: standingSideBendPose,
    camera: CAMERA_FRONT,
    muscles: { obl: P(0.2, 0.6), lat: A(0.15, 0.5), abs: H(0.15, 0.2) },
    shots: [
      overviewShot('Растягивает боковую поверхность корпуса.'),
      cue(
        'Рука',
        'Сначала вытянитесь рукой вверх, затем в сторону.',
        on('shoulderL', 'elbowL', 'handL', 'head'),
        BOTH_ENDS,
      ),
      cue('Корпус', 'Наклон строго вбок, грудь не поворачивается к полу.', TRUNK),
      cue('Таз', 'Таз на месте, вес поровну на обеих стопах.', on('hipR', 'hipL', 'kneeR', 'kneeL'), level('hipR')),
    ],
  },
  'bi-doorway-chest-stretch': {
    pose: doorwayChestStretchPose,
    camera: CAMERA_DOORWAY,
    muscles: { pec: P(0.25, 0.65), delt: A(0.15, 0.45), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Растягивает грудные мышцы и переднюю часть плеч.'),
      cue('Руки', 'Предплечья на косяках, локти на уровне плеч.', ARMS, level('shoulderR')),
      cue(
        'Шаг',
        'Подайтесь вперёд до натяжения в груди, без боли в плечах.',
        on('chest', 'pelvis', 'kneeR'),
        BOTH_ENDS,
      ),
      cue('Корпус', 'Не прогибайте поясницу; держите 20–30 секунд.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-lat-prayer-stretch': {
    pose: latPrayerStretchPose,
    muscles: { lat: P(0.25, 0.65), tri: A(0.2, 0.45), abs: H(0.15, 0.2) },
    shots: [
      overviewShot('Растягивает широчайшие и трицепсы.'),
      cue('Локти', 'Локти на скамье на ширине плеч, ладони вместе.', ARM),
      cue('Грудь', 'Отводите таз назад и опускайте грудь к полу.', TRUNK, BOTH_ENDS),
      cue('Поясница', 'Живот подтянут, прогиба в пояснице нет; 30 секунд.', LOWER_BACK, BACK_LINE),
    ],
  },
  'bi-overhead-triceps-stretch': {
    pose: overheadTricepsStretchPose,
    camera: CAMERA_FRONT,
    muscles: { tri: P(0.25, 0.65), lat: A(0.15, 0.4), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Растягивает трицепс поднятой руки.'),
      cue('Локоть', 'Локоть смотрит вверх, ладонь уходит между лопаток.', ARM, UPPER_ARM_LINE),
      cue('Нажим', 'Второй рукой мягко направляйте локоть 20–30 секунд.', on('elbowR', 'handL', 'elbowL', 'head')),
      cue('Корпус', 'Стойте ровно, голову вперёд не наклоняйте.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-cross-body-shoulder': {
    pose: crossBodyShoulderPose,
    camera: CAMERA_FRONT,
    muscles: { delt: P(0.25, 0.65), trap: A(0.15, 0.35), tri: A(0.1, 0.3) },
    shots: [
      overviewShot('Растягивает заднюю часть плеча.'),
      cue('Рука', 'Ведите руку поперёк груди, чуть ниже плеча.', ARMS, level('shoulderR')),
      cue('Нажим', 'Прижимайте руку к груди выше локтя, не давя на сустав.', HANDS),
      cue('Плечи', 'Плечо опущено, корпус не повёрнут; по 20–30 секунд.', SHOULDERS),
    ],
  },
  'bi-dead-hang': {
    pose: deadHangPose,
    camera: CAMERA_THREE_QUARTER,
    muscles: { lat: P(0.25, 0.5), delt: A(0.15, 0.3), trap: A(0.15, 0.3), fore: H(0.45, 0.35), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Вытягивает спину и плечи, укрепляет хват.'),
      cue('Хват', 'Обхватите перекладину всей ладонью, руки прямые.', HANDS),
      cue('Плечи', 'Дайте плечам плавно вытянуться и ровно дышите.', SHOULDERS),
      cue('Корпус', 'Висите без раскачки; сходите на опору, не спрыгивая.', BODY_LINE),
    ],
  },
} satisfies Techniques;
