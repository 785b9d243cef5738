/*
 * Describes how to perform and watch chest exercises: barbell, dumbbell and machine presses,
 * flies, a pullover, push-ups and dips. An entry joins the imported pose to its muscle map and to
 * shots that open with a general sentence and then go through single points of form. The muscle
 * map and the captions tell the same story in two forms, so they have to change together: the
 * bench press sentence names the chest first, then triceps and front delts as helpers, and its map
 * lists pec, tri and delt in that order. Most views come from leaving `camera` out; the flies and
 * the crossover set their own.
 */
import { dipPose } from '@/animation/poses/barPoses';
import { cableCrossoverPose } from '@/animation/poses/cablePoses';
import { clapPushupPose, pushupPose } from '@/animation/poses/plankPoses';
import {
  leverChestPressPose,
  leverLyingPressPose,
  machineChestPressPose,
  pecDeckPose,
} from '@/animation/poses/pressMachinePoses';
import {
  benchPressPose,
  dbBenchPressPose,
  dbPulloverPose,
  dumbbellFlyPose,
  inclineBenchPose,
  inclineDbPressPose,
  smithBenchPressPose,
} from '@/animation/poses/pressPoses';
import { CAMERA_FRONT } from './cameras';
import {
  ARM,
  ARMS,
  BACK_ARCH,
  BACK_LINE,
  BODY_LINE,
  BOTH_ENDS,
  cue,
  FOOT_DOWN,
  HANDS,
  LOWER_BACK,
  level,
  on,
  onFloorLine,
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
 * A cue takes a title, a caption and a body target, then optional guides, with BOTH_ENDS last when
 * present. The vertical guide follows the equipment: plumb('bar') goes with the barbell and Smith
 * presses, while the dumbbell presses use plumb('handR') because each hand moves its own weight.
 * The dumbbell fly writes its camera inline, psi -40 and phi 0, which is 5 degrees further round
 * than CAMERA_THREE_QUARTER at -35, so editing that constant leaves the fly alone. CAMERA_FRONT is
 * one object shared with entries in other tables, so changing it here for the pec deck would also
 * move the skater jump and the woodchop.
 */
export const CHEST_TECHNIQUES = {
  'bi-bench-press': {
    pose: benchPressPose,
    muscles: { pec: P(0.2, 0.8), tri: A(0.15, 0.6), delt: A(0.15, 0.5), fore: H(0.2, 0.2), abs: H(0.2, 0.1) },
    shots: [
      overviewShot('Жмут грудные, помогают трицепсы и передние дельты.'),
      cue(
        'Траектория',
        'Опускайте гриф к низу груди и касайтесь её без отбива.',
        on('chest', 'handR', 'shoulderR'),
        plumb('bar'),
      ),
      cue('Локти', 'Локти под грифом, примерно под 45–70° к корпусу.', ARM),
      cue(
        'Прогиб',
        'Лопатки сведены, прогиб небольшой, таз на скамье.',
        on('pelvis', 'waist', 'chest', 'hipR'),
        BACK_ARCH,
      ),
      cue('Стопы', 'Стопы упираются в пол весь подход.', SHIN, FOOT_DOWN),
    ],
  },
  'bi-incline-bench': {
    pose: inclineBenchPose,
    muscles: { pec: P(0.2, 0.8), delt: A(0.2, 0.6), tri: A(0.15, 0.55), fore: H(0.2, 0.2) },
    shots: [
      overviewShot('Работает верх груди, помогают передние дельты и трицепсы.'),
      cue(
        'Траектория',
        'Гриф опускается к верху груди, чуть ниже ключиц.',
        on('chest', 'handR', 'shoulderR'),
        plumb('bar'),
      ),
      cue('Локти', 'Внизу предплечья вертикальны, запястья прямые.', ARM, plumb('elbowR')),
      cue('Спина', 'Лопатки сведены и прижаты к спинке скамьи.', SPINE, BACK_LINE),
      cue('Стопы', 'Стопы стоят на полу, таз не отрывается от сиденья.', SHIN, FOOT_DOWN),
    ],
  },
  'bi-db-bench-press': {
    pose: dbBenchPressPose,
    muscles: { pec: P(0.2, 0.8), tri: A(0.15, 0.5), delt: A(0.15, 0.5), fore: H(0.25, 0.2) },
    shots: [
      overviewShot('Гантели выжимают грудные, помогают трицепсы и дельты.'),
      cue('Низ', 'Опускайте гантели до уровня груди, локти под кистями.', ARM),
      cue('Верх', 'Выжимайте над плечами, не ударяя гантели друг о друга.', ARM, plumb('handR'), BOTH_ENDS),
      cue('Опора', 'Лопатки прижаты к скамье, стопы упираются в пол.', SHIN, FOOT_DOWN),
    ],
  },
  'bi-incline-db-press': {
    pose: inclineDbPressPose,
    muscles: { pec: P(0.2, 0.8), delt: A(0.2, 0.55), tri: A(0.15, 0.5), fore: H(0.25, 0.2) },
    shots: [
      overviewShot('Работает верх груди; наклон скамьи около 30–40°.'),
      cue('Низ', 'Гантели приходят к верху груди, локти чуть ниже плеч.', ARM),
      cue('Траектория', 'Жмите вертикально вверх, обеими руками одинаково.', ARM, plumb('handR'), BOTH_ENDS),
      cue('Спина', 'Лопатки сведены, спина лежит на спинке.', SPINE, BACK_LINE),
    ],
  },
  'bi-smith-bench-press': {
    pose: smithBenchPressPose,
    muscles: { pec: P(0.2, 0.8), tri: A(0.15, 0.55), delt: A(0.15, 0.45), fore: H(0.15, 0.15) },
    shots: [
      overviewShot('Грудные жмут гриф по направляющим, трицепсы помогают.'),
      cue('Скамья', 'Лягте так, чтобы гриф приходил на низ груди.', on('chest', 'handR', 'shoulderR'), plumb('bar')),
      cue('Локти', 'Локти под грифом, не разводите их до линии плеч.', ARM),
      cue('Страховка', 'Выставьте упоры; после подхода поверните гриф на крюки.', ARM, BOTH_ENDS),
    ],
  },
  'bi-lever-lying-press': {
    pose: leverLyingPressPose,
    muscles: { pec: P(0.2, 0.8), tri: A(0.15, 0.55), delt: A(0.15, 0.45), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Грудные выжимают рычаги, трицепсы помогают в конце.'),
      cue('Рукояти', 'Внизу рукояти на уровне середины груди.', on('chest', 'elbowR', 'handR')),
      cue('Верх', 'Выжимайте оба рычага вместе, локти не защёлкивайте.', ARM, BOTH_ENDS),
      cue('Спина', 'Лопатки и таз прижаты к скамье.', SPINE, BACK_LINE),
    ],
  },
  'bi-machine-chest-press': {
    pose: machineChestPressPose,
    muscles: { pec: P(0.2, 0.8), tri: A(0.15, 0.55), delt: A(0.15, 0.45), abs: H(0.15, 0.1) },
    shots: [
      overviewShot('Рукояти толкают грудные, помогают трицепсы и дельты.'),
      cue(
        'Сиденье',
        'Настройте сиденье: рукояти на уровне середины груди.',
        on('chest', 'elbowR', 'handR'),
        level('handR'),
      ),
      cue('Локти', 'Локти ниже плеч и не уходят далеко за спину.', ARM),
      cue('Спина', 'Лопатки прижаты, плечи не тянутся за рукоятями.', TRUNK, BACK_LINE),
    ],
  },
  'bi-lever-chest-press': {
    pose: leverChestPressPose,
    muscles: { pec: P(0.2, 0.8), tri: A(0.15, 0.5), delt: A(0.15, 0.5), abs: H(0.15, 0.15) },
    shots: [
      overviewShot('Работают грудные, каждая рука жмёт свой рычаг.'),
      cue('Спина', 'Грудь вперёд, лопатки сведены и лежат на спинке.', TRUNK, BACK_LINE),
      cue('Жим', 'Жмите на выдохе, оставляя локти чуть согнутыми.', ARM, BOTH_ENDS),
      cue('Возврат', 'Возвращайте рукояти к груди медленно, не бросая диски.', ARM, BOTH_ENDS),
    ],
  },
  'bi-dumbbell-fly': {
    pose: dumbbellFlyPose,
    camera: { psi: -40, phi: 0 },
    muscles: { pec: P(0.2, 0.8), delt: A(0.15, 0.45), bic: H(0.2, 0.25), fore: H(0.2, 0.15) },
    shots: [
      overviewShot('Руки сводят грудные, сильнее всего они растянуты внизу.'),
      cue('Локти', 'Локти слегка согнуты, и этот угол не меняется.', ARMS),
      cue('Глубина', 'Разводите руки до уровня груди, не ниже.', ARMS, level('shoulderR')),
      cue('Верх', 'Сводите гантели по дуге над грудью, как при объятии.', ARMS, BOTH_ENDS),
    ],
  },
  'bi-pec-deck': {
    pose: pecDeckPose,
    camera: CAMERA_FRONT,
    muscles: { pec: P(0.2, 0.8), delt: A(0.15, 0.4), bic: H(0.15, 0.15) },
    shots: [
      overviewShot('Руки сводят грудные, пик усилия перед собой.'),
      cue('Локти', 'Локти чуть согнуты, кисти немного ниже плеч.', ARMS, level('shoulderR'), BOTH_ENDS),
      cue('Сведение', 'Сведите рукояти и на секунду сожмите грудь.', HANDS),
      cue('Спина', 'Спина прижата, плечи опущены и не идут вперёд.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-cable-crossover': {
    pose: cableCrossoverPose,
    camera: CAMERA_FRONT,
    muscles: { pec: P(0.2, 0.8), delt: A(0.15, 0.45), abs: H(0.25, 0.2), bic: H(0.15, 0.2) },
    shots: [
      overviewShot('Грудные сводят руки сверху вниз перед корпусом.'),
      cue('Локти', 'Локти мягкие: движение идёт только в плечах.', ARMS, BOTH_ENDS),
      cue('Сведение', 'Сведите кисти перед животом и задержитесь.', HANDS),
      cue('Корпус', 'Лёгкий наклон вперёд, корпус не раскачивается.', TRUNK, TRUNK_LINE),
    ],
  },
  'bi-db-pullover': {
    pose: dbPulloverPose,
    muscles: { pec: P(0.2, 0.7), lat: P(0.2, 0.7), tri: A(0.15, 0.4), abs: H(0.25, 0.3) },
    shots: [
      overviewShot('Гантель из-за головы возвращают грудные и широчайшие.'),
      cue('Хват', 'Надёжно держите гантель обеими ладонями над грудью.', ARM, BOTH_ENDS),
      cue('Амплитуда', 'Опускайте за голову до линии корпуса, локти мягкие.', ARM, level('shoulderR')),
      cue('Поясница', 'Рёбра не поднимаются, поясница не отрывается от скамьи.', LOWER_BACK, BACK_LINE),
    ],
  },
  'bi-pushup': {
    pose: pushupPose,
    muscles: {
      pec: P(0.2, 0.8),
      tri: A(0.15, 0.6),
      delt: A(0.15, 0.5),
      abs: H(0.35, 0.25),
      glute: H(0.2, 0.15),
      quad: H(0.2, 0.1),
    },
    shots: [
      overviewShot('Работают грудные и трицепсы, пресс держит тело прямым.'),
      cue('Линия', 'Тело прямое от пяток до плеч, таз не провисает.', BODY_LINE),
      cue('Локти', 'Локти идут назад под углом около 45° к корпусу.', ARM),
      cue(
        'Глубина',
        'Опускайтесь, пока грудь почти не коснётся пола.',
        on('chest', 'handR', 'head'),
        onFloorLine('chest', 'handR'),
      ),
    ],
  },
  'bi-clap-pushup': {
    pose: clapPushupPose,
    muscles: { pec: P(0.2, 0.8), tri: P(0.2, 0.7), delt: A(0.15, 0.55), abs: H(0.35, 0.3), glute: H(0.2, 0.2) },
    shots: [
      overviewShot('Взрывное отжимание: грудные и трицепсы выбрасывают тело вверх.'),
      cue('Толчок', 'Оттолкнитесь резко, чтобы успеть хлопнуть и вернуть руки.', ARM, BOTH_ENDS),
      cue('Линия', 'В полёте тело остаётся прямым, таз не задирается.', BODY_LINE),
      cue(
        'Приземление',
        'Приземляйтесь на мягкие локти и сразу уходите вниз.',
        on('chest', 'elbowR', 'handR'),
        onFloorLine('chest', 'handR'),
      ),
    ],
  },
  'bi-dip': {
    pose: dipPose,
    muscles: { pec: P(0.2, 0.8), tri: P(0.2, 0.7), delt: A(0.15, 0.55), abs: H(0.2, 0.2), fore: H(0.25, 0.15) },
    shots: [
      overviewShot('С наклоном вперёд работают низ груди и трицепсы.'),
      cue('Наклон', 'Наклоните корпус вперёд и сохраняйте этот наклон.', TRUNK, TRUNK_LINE),
      cue('Глубина', 'Опускайтесь, пока плечо не станет параллельно полу.', ARM, level('elbowR')),
      cue('Плечи', 'Плечи опущены: не проваливайтесь между брусьями.', on('shoulderR', 'head', 'handR'), BOTH_ENDS),
    ],
  },
} satisfies Techniques;
