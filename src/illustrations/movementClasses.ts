/**
 * Fixes, for every class of movement, the side from which it is shown, together with a Russian
 * label and the reason for that choice. The table's keys define the Movement type, and
 * `movementView` reads the view back; illustrationLookup stores it beside each exercise's art. The
 * view does not shape any strokes: the drawings have their own coordinates, so changing a view
 * here means redrawing the exercises of that class as well.
 */
type View = 'front' | 'side';

/** The class of a movement says from which side it is drawn, and why. */
const MOVEMENT_CLASSES = {
  'horizontal-press-lying': {
    view: 'side',
    label: 'Горизонтальные жимы лёжа',
    why: 'Видны скамья и вертикальная траектория снаряда.',
  },
  'vertical-press': {
    view: 'front',
    label: 'Вертикальные жимы (стоя, сидя)',
    why: 'Симметрия хвата и положение снаряда над головой.',
  },
  'raise-fly': {
    view: 'front',
    label: 'Разведения и подъёмы рук',
    why: 'Амплитуда рук существует только во фронтальной плоскости.',
  },
  'arm-isolation-free-weight': {
    view: 'front',
    label: 'Изоляция рук со свободным весом',
    why: 'Обе руки работают симметрично, локти видны по бокам корпуса.',
  },
  'loaded-squat': {
    view: 'front',
    label: 'Приседания и снаряд на плечах',
    why: 'Читаются стойка, ширина ног и положение грифа.',
  },
  'hip-hinge': {
    view: 'side',
    label: 'Тазобедренный шарнир и наклоны',
    why: 'Наклон корпуса — суть движения, фронтально он исчезает.',
  },
  floor: { view: 'side', label: 'Упражнения на полу', why: 'Линия корпуса относительно пола — главный признак.' },
  hang: { view: 'front', label: 'Висы на перекладине', why: 'Симметрия хвата и отсутствие опоры под ногами.' },
  'frame-machine': {
    view: 'side',
    label: 'Тренажёры с рамой',
    why: 'Геометрия рамы и угол работы читаются только сбоку.',
  },
  'cable-stack': {
    view: 'side',
    label: 'Тросовые блоки',
    why: 'Вертикаль троса от стойки к рукояти — главный признак блока.',
  },
  conditioning: { view: 'side', label: 'Кардио и всё тело', why: 'Траектория перемещения тела важнее симметрии.' },
  'split-stance': {
    view: 'side',
    label: 'Выпады и сплит-стойка',
    why: 'Разножка спереди складывается в одну ногу — видна только сбоку.',
  },
  'support-dip': {
    view: 'side',
    label: 'Упоры на брусьях',
    why: 'Сгибание локтей и наклон корпуса спереди не читаются.',
  },
  'hang-core': { view: 'side', label: 'Кор в висе', why: 'Подъём ног спереди направлен на зрителя и исчезает.' },
  'sagittal-arm': {
    view: 'side',
    label: 'Движения рук вперёд/назад',
    why: 'Амплитуда идёт вдоль сагиттальной плоскости и спереди схлопывается.',
  },
  'upright-symmetric-lift': {
    view: 'front',
    label: 'Симметричные подъёмы стоя без сгибания рук',
    why: 'Работают оба плеча одновременно — важна симметрия, а не профиль.',
  },
  'leg-frontal-machine': {
    view: 'front',
    label: 'Сведение и разведение ног в тренажёре',
    why: 'Ноги расходятся и сходятся во фронтальной плоскости — сбоку они сливаются в одну.',
  },
} as const satisfies Record<string, { view: View; label: string; why: string }>;

/**
 * Derived from the table, so a new class is added in one place. This works because `as const
 * satisfies` checks the shape of each entry yet keeps the literal keys; a plain Record annotation
 * would widen this type to string.
 */
export type Movement = keyof typeof MOVEMENT_CLASSES;

/**
 * Needs no default, since each Movement is a key of the table. Motion across the body is shown
 * from the front and motion along it from the side: 'raise-fly' gives 'front', while
 * 'sagittal-arm' gives 'side', because from the front that arm path would collapse.
 */
export function movementView(movement: Movement): View {
  return MOVEMENT_CLASSES[movement].view;
}
