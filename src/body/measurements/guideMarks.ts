/*
 * Holds the places where a tape is drawn over the body pictures, and builds the path of the
 * picture itself. The coordinates belong to the pictures: replacing one with another pose or size
 * means measuring its numbers again. Female and male figures differ, so a mark carries a place for
 * both.
 */
import type { PhotoAngle } from '@/model/body/measurementPhotos';
import type { Gender } from '@/model/records/client';

/** Where the tape goes on the front picture, which is 600 by 800: a height, and from where to where each limb reaches. */
interface TapePlace {
  readonly y: number;
  /**
   * One pair for the trunk or neck, two for paired limbs: the female «Бедро» at height 458 spans
   * 242 to 297 on one leg and 303 to 358 on the other.
   */
  readonly segments: readonly (readonly [from: number, to: number])[];
}

interface GuideMark extends Readonly<Record<Gender, TapePlace>> {
  readonly label: string;
  readonly side: 'left' | 'right';
}

const at = (y: number, ...segments: TapePlace['segments']): TapePlace => ({ y, segments });

export const MEASUREMENT_GUIDE_MARKS: readonly GuideMark[] = [
  { label: 'Шея', side: 'left', female: at(152, [287, 317]), male: at(146, [279, 323]) },
  { label: 'Грудь', side: 'left', female: at(222, [250, 354]), male: at(230, [238, 362]) },
  { label: 'Талия', side: 'left', female: at(298, [267, 337]), male: at(296, [250, 350]) },
  { label: 'Живот', side: 'left', female: at(324, [262, 341]), male: at(320, [246, 354]) },
  { label: 'Ягодицы', side: 'left', female: at(396, [236, 373]), male: at(390, [239, 369]) },
  { label: 'Бедро', side: 'left', female: at(458, [242, 297], [303, 358]), male: at(490, [231, 287], [312, 368]) },
  { label: 'Икра', side: 'left', female: at(600, [250, 290], [312, 352]), male: at(585, [230, 275], [323, 368]) },
  { label: 'Рука', side: 'right', female: at(250, [211, 237], [363, 390]), male: at(250, [199, 234], [364, 401]) },
  {
    label: 'Предплечье',
    side: 'right',
    female: at(352, [205, 230], [371, 397]),
    male: at(346, [189, 220], [378, 407]),
  },
];

/**
 * Without a gender there is no figure to choose, so the result is undefined and the caller has to
 * do without a picture.
 */
export function measurementGuidePicture(gender: Gender | null | undefined, angle: PhotoAngle): string | undefined {
  return gender ? `/measurements/${gender}-${angle}.jpg` : undefined;
}
