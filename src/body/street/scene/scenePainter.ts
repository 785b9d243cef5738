/*
 * Keeps one SVG group for each part of the picture and fills it with markup made elsewhere. Each
 * group remembers the subject it shows, so a piece is drawn once and then moved by its transform
 * alone.
 */
import { streetParts } from '@/body/street/renderStreet';
import { drawStreetPiece, streetPieceCrack } from './pieceEffects';
import type { SceneFrame } from './sceneFrame';

/** Paints frames into the SVG element past React, and touches only what differs from the frame before. */
export function createScenePainter(svg: SVGSVGElement, frozen: boolean, bonus: readonly number[]) {
  // Only the number of parts matters here. The groups start empty, and the first frame fills them
  // because no count has been painted yet.
  const street = streetParts(0, { frozen }).map(() => createLayer(String));
  const crack = createLayer(streetPieceCrack);
  const falling = createLayer((piece: number) => drawStreetPiece(piece, bonus.includes(piece)));
  const effects = createLayer(String);
  // The order is the order of painting: the falling piece covers the street and the crack, and the
  // effects cover both. Whatever an earlier painter left in the element goes.
  svg.replaceChildren(...[...street, crack, falling, effects].map(({ group }) => group));
  let standing: number | null = null;

  return function paintFrame(frame: SceneFrame): void {
    if (frame.standing !== standing) {
      standing = frame.standing;
      for (const [index, part] of streetParts(standing, { frozen }).entries()) street[index]?.show(part);
    }
    crack.show(frame.crack ?? null);
    falling.show(frame.falling?.piece ?? null);
    effects.show(frame.effects ?? null);
    update(crack.group, 'opacity', String(frame.crackOpacity ?? 1));
    update(falling.group, 'transform', frame.falling?.transform ?? '');
    update(svg, 'viewBox', frame.view.join(' '));
  };
}

function createLayer<Subject>(draw: (subject: Subject) => string) {
  // SVG elements need their namespace; a plain createElement would give a g that draws nothing.
  const group = document.createElementNS('http://www.w3.org/2000/svg', 'g');
  let shown: Subject | null = null;
  function show(subject: Subject | null) {
    if (subject !== shown) group.innerHTML = subject === null ? '' : draw(subject);
    shown = subject;
  }
  return { group, show };
}

function update(element: Element, attribute: string, value: string): void {
  if (element.getAttribute(attribute) !== value) element.setAttribute(attribute, value);
}
