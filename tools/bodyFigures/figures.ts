/*
 * Composes SVG text for a posed figure of either gender and for a man divided into segments. Both
 * take point lists from the outlines, smooth them into a closed path and layer clothes or coloured
 * areas over it, clipped to that path. Horizontal positions are measured from the body's middle at
 * x = 0, so halves can be mirrored and a whole figure moved by one translation. Later elements
 * cover earlier ones, so the order within the templates matters.
 */
import type { PhotoAngle } from '@/model/body/measurementPhotos';
import type { Gender } from '@/model/records/client';
import { MAN, mirrored, pointsOf, smoothOutline, WOMAN } from './outlines';

const SKIN = '#ecc9ad';
const CONTOUR = '#c49a7c';
const CLOTH = '#8ea9dc';
const HAIR = '#4b3a33';

const shape = (d: string, fill: string) => `<path d="${d}" fill="${fill}"/>`;
const skin = (d: string) =>
  `<path d="${d}" fill="${SKIN}" stroke="${CONTOUR}" stroke-width="1.6" stroke-linejoin="round"/>`;
const line = (d: string, colour = CONTOUR, width = 1.5) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round"/>`;
/**
 * Draws the half as given and again with x negated, so a half needs only one side's coordinates.
 */
const bothSides = (half: string) => `${half}<g transform="scale(-1 1)">${half}</g>`;

const HEAD = 'M0 58c20 0 31 15 31 36c0 26-14 46-31 46s-31-20-31-46c0-21 11-36 31-36Z';
const PROFILE = 'M2 58c22 0 33 14 34 32l7 17l-7 3c1 14 0 26-8 28c-10 2-22-3-30-12c-18-4-32-16-32-34c0-20 14-34 36-34Z';
const EAR = 'M29 94c8-5 8 14-1 19Z';

const HAIRDOS = {
  female: {
    front:
      '<circle cy="54" r="15"/><path d="M-32 102c-7-30 6-48 32-48s39 18 32 48c-4-14-12-24-24-28c-12 10-32 12-40 28Z"/>',
    side: '<circle cx="-32" cy="66" r="15"/><path d="M35 82c-4-20-18-28-34-28c-24 0-39 16-38 38c1 14 8 26 20 31c6-8 8-18 12-26c16 0 24-14 40-15Z"/>',
    back: '<circle cy="54" r="15"/><path d="M0 54c24 0 35 18 33 42c-2 20-14 34-33 34s-31-14-33-34c-2-24 9-42 33-42Z"/>',
  },
  male: {
    front: '<path d="M-31 98c-7-28 2-46 31-46s38 18 31 46c-3-8-5-14-7-20c-14-4-34-4-48 0c-2 6-4 12-7 20Z"/>',
    side: '<path d="M36 76c0-18-16-24-35-24c-24 0-39 18-37 40c1 12 6 24 16 30c6-8 9-18 13-27l14 2l5-17c8-2 16-4 24-4Z"/>',
    back: '<path d="M0 52c25 0 35 18 32 44c-2 14-6 24-12 28c-12 4-28 4-40 0c-6-4-10-14-12-28c-3-26 7-44 32-44Z"/>',
  },
} as const;

/**
 * Used for the female figure alone. The shapes may reach past the body, because the clip path
 * trims them.
 */
const TOPS = {
  front: 'M-44 168l11 0c4 24 16 36 33 36s29-12 33-36l11 0c1 22 5 40 11 52l-3 42q-52 10-104 0l-3-42c6-12 10-30 11-52Z',
  side: 'M-18 160l14 0c8 20 24 38 60 50l0 52l-110 0l0-56c24-8 34-26 36-46Z',
  back: 'M-40 166l11 0c6 14 16 22 29 22s23-8 29-22l11 0c-14 30-12 48 15 58l-3 38q-52 6-104 0l-3-38c27-10 29-28 15-58Z',
} as const;

const KNEES = { female: 'M20 540q9 8 18 0', male: 'M34 534q10 8 20 0' };

const ANATOMY = {
  female: { front: 'M8 178q14-3 26-1M0 321v5', back: 'M0 268v62' },
  male: { front: 'M8 174q20-4 38 0M5 236q26 14 50-4M0 214v84M0 317v5', back: 'M0 172v156M20 198q-4 34 26 44' },
} as const;

/** The pose in which a progress photo is taken. */
export function referencePose(gender: Gender, angle: PhotoAngle): string {
  const { middle, front, side, sideArm, shorts } = gender === 'female' ? WOMAN : MAN;
  // The profile is already a closed outline, while the front is one half that needs its mirror
  // image. The back view uses the front outline too.
  const body = smoothOutline(angle === 'side' ? pointsOf(side) : mirrored(pointsOf(front)));
  const { top, bottom, halfWidth } = shorts;
  // With top 342, bottom 440 and half width 72, the shorts start at x = -66, dip slightly across
  // to 66, widen to 74 by height 392 and drop to 440 before returning on the left. That is wider
  // than the body on purpose: the clip gives them its exact edge.
  const clothes = [
    shape(
      `M${-halfWidth + 6} ${top}q${halfWidth - 6} 10 ${2 * halfWidth - 12} 0l8 50V${bottom}H${-halfWidth - 2}V${top + 50}Z`,
      CLOTH,
    ),
    line(`M${-halfWidth + 8} ${top + 11}q${halfWidth - 8} 10 ${2 * halfWidth - 16} 0`, '#c3d2ef'),
    gender === 'female' ? shape(TOPS[angle], CLOTH) : '',
  ];
  // The profile has no such lines, and ANATOMY has no entry for it.
  const details = angle === 'side' ? '' : bothSides(line(ANATOMY[gender][angle]) + line(KNEES[gender]));
  // The arm, ears and head come after the clothes and outside their clip, so they are never cut by
  // it. The hair is last, over the head. From behind no head is drawn, as the hair shape fills its
  // place.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 600 800">
    <rect width="600" height="800" fill="#eef1f6"/>
    <g transform="translate(${middle} 0)">
      <clipPath id="body"><path d="${body}"/></clipPath>
      <ellipse cy="751" rx="110" ry="11" fill="#d8dee9"/>
      ${skin(body)}${details}
      <g clip-path="url(#body)">${clothes.join('')}</g>
      ${angle === 'side' ? skin(smoothOutline(pointsOf(sideArm))) + skin(PROFILE) : bothSides(skin(EAR)) + (angle === 'front' ? skin(HEAD) : '')}
      <g fill="${HAIR}">${HAIRDOS[gender][angle]}</g>
    </g>
  </svg>`;
}

/** A figure with its five segments parted by lines, on no ground, for dark and light themes alike. */
export function segmentFigure(): string {
  const body = smoothOutline(mirrored(pointsOf(MAN.front)));
  // These curves repeat the edges of the darker trunk shape below, at 64,228 to 66,170 and 0,424
  // to 62,354. Move both together, or the seams leave the colour border.
  const seams = line('M64 228Q56 196 66 170M0 424Q22 380 62 354', '#dfe8fb', 3);
  const relief = line(`${ANATOMY.male.front}${KNEES.male}M6 272h20M6 296h18`, '#b7c8ee', 2);
  // Starting at -240 with a width of 480 puts x = 0 in the centre without a translation.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-240 45 480 720">
    <clipPath id="body"><path d="${body}"/></clipPath>
    ${shape(body, '#8fa7dd')}
    <g clip-path="url(#body)">
      ${bothSides(shape('M0 110H40L66 170Q56 196 64 228L62 354Q22 380 0 424Z', '#6c8ad4') + seams + relief)}
    </g>
    ${shape(HEAD, '#8fa7dd')}
  </svg>`;
}
