/*
 * Describes leg machine exercises as static data, keyed by exercise id. Each entry ties an
 * imported pose to muscle settings and to an ordered list of shots, opening with a general one and
 * followed by three pieces of advice. The shots are assembled by `cue` while the module loads,
 * from shared focus and overlay presets or from marks built on the spot. The pose is only
 * referenced here, so the joints and phases named in the shots have to be kept in step with it by
 * hand.
 */
import {
  calfRaisePose,
  gluteKickbackPose,
  hipAbductionPose,
  hipAdductionPose,
  legCurlPose,
  legExtPose,
  leverGluteKickbackPose,
  leverLegExtPose,
  seatedLegCurlPose,
  standingLegCurlPose,
} from '@/animation/poses/legMachinePoses';
import { CAMERA_FRONT_HIGH } from './cameras';
import {
  BACK_LINE,
  BODY_LINE,
  BOTH_ENDS,
  cue,
  FOOT,
  HIPS,
  KNEES,
  LEG,
  level,
  line,
  on,
  onFloorLine,
  overviewShot,
  REAR_LEG,
  SHIN,
  SPINE,
  THIGH,
  TRUNK,
  TRUNK_LINE,
} from './cues';
import { A, H, P } from './muscles';
import type { Techniques } from './techniqueSpec';

/**
 * `satisfies` checks the entries against `Techniques` yet keeps the literal ids in the exported
 * type, so a mistyped id in a typed lookup fails to compile. Adduction and abduction set a
 * `camera` because their cues concern knees moving apart and together, which shows from the front.
 * In the kickback, `LEG` marks the pushing right leg while `REAR_LEG` with a floor line from
 * ankleL to toeL marks the support; `FOOT_DOWN` would underline the moving foot. Number pairs need
 * not rise: calf raise `abs` is `H(0.2, 0.1)`, so don't reorder them.
 */
export const LEG_MACHINE_TECHNIQUES = {
  'bi-leg-curl': {
    pose: legCurlPose,
    muscles: { ham: P(0.2, 0.8), calf: A(0.1, 0.4), glute: H(0.15, 0.2) },
    shots: [
      overviewShot('Ноги сгибает задняя поверхность бедра.'),
      cue('Валик', 'Валик чуть выше пяток, колени на оси тренажёра.', SHIN, BOTH_ENDS),
      cue('Таз', 'Таз прижат к скамье, поясница не прогибается.', HIPS, level('pelvis')),
      cue('Темп', 'Сгибайте без рывка и медленно возвращайте вес.', LEG, BOTH_ENDS),
    ],
  },
  'bi-seated-leg-curl': {
    pose: seatedLegCurlPose,
    muscles: { ham: P(0.2, 0.8), calf: A(0.1, 0.35), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Задняя поверхность бедра тянет валик вниз под сиденье.'),
      cue('Фиксатор', 'Фиксатор плотно прижимает бёдра чуть выше колен.', THIGH),
      cue('Амплитуда', 'Сгибайте до прямого угла и дальше, носки на себя.', SHIN, BOTH_ENDS),
      cue('Спина', 'Спина прижата к спинке, таз не съезжает вперёд.', SPINE, BACK_LINE),
    ],
  },
  'bi-standing-leg-curl': {
    pose: standingLegCurlPose,
    muscles: { ham: P(0.2, 0.8), calf: A(0.1, 0.35), glute: H(0.15, 0.2), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Задняя поверхность бедра сгибает одну ногу.'),
      cue('Бедро', 'Бедро прижато к упору и не двигается.', THIGH, line('hipR', 'kneeR')),
      cue('Амплитуда', 'Тяните пятку к ягодице, опускайте плавно.', LEG, BOTH_ENDS),
      cue('Корпус', 'Держитесь за рукояти и не раскачивайте корпус.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-leg-ext': {
    pose: legExtPose,
    muscles: { quad: P(0.2, 0.85), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Работают только квадрицепсы, пик усилия вверху.'),
      cue('Колени', 'Колени на оси тренажёра, бёдра лежат на сиденье.', THIGH),
      cue('Верх', 'Разгибайте ноги без рывка и задержитесь на секунду.', SHIN),
      cue('Спина', 'Спина прижата к спинке, руки держат рукояти.', SPINE, BACK_LINE),
    ],
  },
  'bi-lever-leg-ext': {
    pose: leverLegExtPose,
    muscles: { quad: P(0.2, 0.85), abs: H(0.15, 0.15), fore: H(0.1, 0.15) },
    shots: [
      overviewShot('Квадрицепсы поднимают рычаг с дисками.'),
      cue('Валик', 'Валик лежит на нижней части голени, не на стопе.', SHIN, BOTH_ENDS),
      cue('Темп', 'Не подбрасывайте рычаг; опускайте его за две секунды.', LEG, BOTH_ENDS),
      cue('Таз', 'Держитесь за рукояти, чтобы таз не отрывался.', HIPS, BACK_LINE),
    ],
  },
  'bi-calf-raise': {
    pose: calfRaisePose,
    muscles: { calf: P(0.2, 0.8), quad: H(0.15, 0.1), abs: H(0.2, 0.1) },
    shots: [
      overviewShot('На носки поднимают икроножные мышцы.'),
      cue('Низ', 'Плавно опускайте пятки ниже края ступени.', FOOT, level('toeR'), BOTH_ENDS),
      cue('Верх', 'Поднимайтесь как можно выше и задержитесь на секунду.', SHIN),
      cue('Корпус', 'Тело вытянуто в линию, коленями не пружиньте.', BODY_LINE),
    ],
  },
  'bi-hip-adduction': {
    pose: hipAdductionPose,
    camera: CAMERA_FRONT_HIGH,
    muscles: { add: P(0.2, 0.8) },
    shots: [
      overviewShot('Колени сводят приводящие мышцы бедра.'),
      cue('Сведение', 'Сводите колени до конца и задержитесь на секунду.', on('kneeR', 'kneeL', 'pelvis')),
      cue(
        'Амплитуда',
        'Разводите плавно, до лёгкого натяжения, без боли.',
        on('kneeR', 'kneeL', 'hipR', 'hipL'),
        BOTH_ENDS,
      ),
      cue('Корпус', 'Спина прижата к спинке, таз неподвижен.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-hip-abduction': {
    pose: hipAbductionPose,
    camera: CAMERA_FRONT_HIGH,
    muscles: { gmed: P(0.2, 0.8) },
    shots: [
      overviewShot('Колени разводят средние ягодичные мышцы.'),
      cue('Разведение', 'Давите на упоры коленями, а не стопами.', KNEES),
      cue(
        'Возврат',
        'Сводите ноги медленно, не давая плиткам стукнуть.',
        on('kneeR', 'kneeL', 'hipR', 'hipL'),
        BOTH_ENDS,
      ),
      cue('Корпус', 'Сидите ровно и не помогайте себе раскачкой.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-glute-kickback': {
    pose: gluteKickbackPose,
    muscles: { glute: P(0.15, 0.85), ham: A(0.1, 0.5), erector: H(0.2, 0.2), abs: H(0.25, 0.2) },
    shots: [
      overviewShot('Ногу назад отводит большая ягодичная мышца.'),
      cue('Толчок', 'Ведите пятку назад и сожмите ягодицу в конце.', LEG),
      cue('Поясница', 'Живот подтянут, поясница не прогибается вслед за ногой.', SPINE, BACK_LINE),
      cue('Опора', 'Опорное колено мягкое, таз не разворачивается.', REAR_LEG, onFloorLine('ankleL', 'toeL')),
    ],
  },
  'bi-lever-glute-kickback': {
    pose: leverGluteKickbackPose,
    muscles: { glute: P(0.15, 0.85), ham: A(0.1, 0.45), abs: H(0.25, 0.25), erector: H(0.2, 0.2) },
    shots: [
      overviewShot('Ягодица толкает рычаг с диском назад.'),
      cue('Корпус', 'Обопритесь на рукояти и зафиксируйте наклон.', TRUNK, BACK_LINE),
      cue('Амплитуда', 'Отводите ногу не дальше линии корпуса.', HIPS),
      cue('Темп', 'Без маха: возвращайте рычаг медленнее, чем толкали.', LEG, BOTH_ENDS),
    ],
  },
} satisfies Techniques;
