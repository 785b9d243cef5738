// The street is drawn as SVG text: it goes into an image as easily as into the page. `extra` is raw attribute text.

export type Point = readonly [x: number, y: number];

export interface Box {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

export function box(x: number, y: number, w: number, h: number): Box {
  return { x, y, w, h };
}

export function grown({ x, y, w, h }: Box, by: number): Box {
  return box(x - by, y - by, w + 2 * by, h + 2 * by);
}

export function pointsBounds(points: readonly Point[], pad = 0): Box {
  const xs = points.map(([x]) => x);
  const ys = points.map(([, y]) => y);
  const left = Math.min(...xs);
  const top = Math.min(...ys);
  return grown(box(left, top, Math.max(...xs) - left, Math.max(...ys) - top), pad);
}

export function svgRect(x: number, y: number, width: number, height: number, fill: string, extra = ''): string {
  return `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}" ${extra}/>`;
}

export function svgBox({ x, y, w, h }: Box, fill: string, extra = ''): string {
  return svgRect(x, y, w, h, fill, extra);
}

export function svgCircle(cx: number, cy: number, r: number, fill: string, extra = ''): string {
  return `<circle cx="${cx}" cy="${cy}" r="${r}" fill="${fill}" ${extra}/>`;
}

export function svgEllipse(cx: number, cy: number, rx: number, ry: number, fill: string, extra = ''): string {
  return `<ellipse cx="${cx}" cy="${cy}" rx="${rx}" ry="${ry}" fill="${fill}" ${extra}/>`;
}

export function svgPath(d: string, fill: string, extra = ''): string {
  return `<path d="${d}" fill="${fill}" ${extra}/>`;
}

export function svgPolygon(points: readonly Point[], fill: string, extra = ''): string {
  return `<polygon points="${points.join(' ')}" fill="${fill}" ${extra}/>`;
}

export function svgLine(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  colour: string,
  width: number,
  extra = '',
): string {
  return svgStroke(`M${x1} ${y1}L${x2} ${y2}`, colour, width, extra);
}

/** An unfilled path with round ends. */
export function svgStroke(d: string, colour: string, width: number, extra = ''): string {
  return svgPath(d, 'none', `${outline(colour, width)} stroke-linecap="round" stroke-linejoin="round" ${extra}`);
}

export function svgGroup(attributes: string, content: string): string {
  return `<g ${attributes}>${content}</g>`;
}

/** Centred on x; y is its baseline. */
export function svgLabel(
  text: string | number,
  x: number,
  y: number,
  size: number,
  fill: string,
  weight = 700,
): string {
  return `<text x="${x}" y="${y}" font-family="sans-serif" font-size="${size}" font-weight="${weight}" text-anchor="middle" fill="${fill}">${text}</text>`;
}

/** An opening whose top is a half circle. */
export function svgArchPath(x: number, y: number, w: number, h: number): string {
  return `M${x} ${y + h}V${y + w / 2}A${w / 2} ${w / 2} 0 0 1 ${x + w} ${y + w / 2}V${y + h}Z`;
}

export function boxPath({ x, y, w, h }: Box): string {
  return `M${x} ${y}h${w}v${h}h${-w}Z`;
}

export function outline(colour: string, width: number): string {
  return `stroke="${colour}" stroke-width="${width}"`;
}

export function opacity(share: number): string {
  return `opacity="${share}"`;
}

export function paint(id: string): string {
  return `url(#${id})`;
}

export function shade(x: number, y: number, width: number, height: number, depth = 0.15): string {
  return svgRect(x, y, width, height, '#000', opacity(depth));
}

export function times(count: number, draw: (index: number) => string): string {
  return Array.from({ length: count }, (_, index) => draw(index)).join('');
}

export function each<T>(items: readonly T[], draw: (item: T, index: number) => string): string {
  return items.map(draw).join('');
}
