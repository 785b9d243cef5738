import { each, opacity, outline, shade, svgCircle, svgPath, svgRect } from './svgText';

function pattern(id: string, width: number, height: number, ground: string, ...motif: string[]): string {
  const tile = svgRect(0, 0, width, height, ground) + motif.join('');
  return `<pattern id="${id}" width="${width}" height="${height}" patternUnits="userSpaceOnUse">${tile}</pattern>`;
}

function gradient(id: string, from: string, to: string, direction = 'x2="0" y2="1"'): string {
  return `<linearGradient id="${id}" ${direction}><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>`;
}

/** Sky and grass reach far beyond any view, so their colours change over the part that is seen. */
function between(top: number, bottom: number): string {
  return `gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="${top}" y2="${bottom}"`;
}

function brick(x: number, y: number, colour: string): string {
  return (
    svgRect(x, y, 28, 14, colour, 'rx="1"') + svgRect(x, y, 28, 2, '#fff', opacity(0.14)) + shade(x, y + 12, 28, 2)
  );
}

export const STREET_SVG_DEFS = [
  pattern(
    'pBrick',
    90,
    32,
    '#e3d4c0',
    each(['#c4603f', '#b5533a', '#d07550'], (colour, k) => brick(1 + 30 * k, 1, colour)),
    each(['#c96a48', '#bb5a3c', '#c4603f', '#c96a48'], (colour, k) => brick(30 * k - 14, 17, colour)),
  ),
  pattern(
    'pSlate',
    44,
    18,
    '#3f4c5c',
    each(['#566679', '#4e5d70'], (colour, k) => svgRect(0.6 + 22 * k, 0, 20.8, 8, colour, 'rx="1.5"')),
    each(['#4b5a6c', '#5b6b7f', '#4b5a6c'], (colour, k) => svgRect(22 * k - 10.4, 9, 20.8, 8, colour, 'rx="1.5"')),
  ),
  pattern(
    'pStone',
    60,
    30,
    '#8f8a82',
    each([1, 31], (x) => svgRect(x, 1, 28, 13, '#b3ada3', 'rx="3"')),
    each([-14, 16, 46], (x) => svgRect(x, 16, 28, 13, '#b3ada3', 'rx="3"')),
  ),
  pattern(
    'pStucco',
    40,
    40,
    '#f6efe3',
    svgCircle(8, 10, 0.9, '#e6dac4'),
    svgCircle(28, 18, 0.7, '#e6dac4'),
    svgCircle(16, 32, 0.8, '#e6dac4'),
  ),
  pattern(
    'pTerracotta',
    18,
    16,
    '#a9492a',
    each(
      [0.5, 9.5],
      (x) => svgRect(x, 0, 8, 15, '#dc7a45', 'rx="3.5"') + svgRect(x + 1.6, 2, 2, 10, '#f0a070', 'rx="1"'),
    ),
  ),
  pattern('pMetal', 14, 40, '#2a2f36', svgRect(0, 0, 1.6, 40, '#4b535e')),
  pattern('pDeck', 40, 8, '#b98a5e', svgRect(0, 7, 40, 1, '#8d6440'), svgRect(39, 0, 1, 8, '#8d6440')),
  pattern(
    'pKawara',
    12,
    14,
    '#3b4048',
    svgRect(1.5, 0, 9, 13, '#5d6570', 'rx="4"'),
    svgRect(3.5, 2, 1.6, 8, '#7c8591', 'rx="0.8"'),
  ),
  pattern('pShoji', 18, 18, '#fbf6ea', svgPath('M0 9H18M9 0V18', 'none', outline('#8a6644', 1))),
  pattern('pPlaster', 40, 40, '#f3efe6', svgCircle(10, 12, 0.8, '#e0d9ca'), svgCircle(28, 30, 0.8, '#e0d9ca')),
  pattern(
    'pConcrete',
    80,
    40,
    '#dddbd5',
    svgPath('M0 0.4H80M0.4 0V40', 'none', outline('#bebbb3', 0.8)),
    each([20, 60], (x) => svgCircle(x, 10, 1.3, '#a9a69e') + svgCircle(x, 30, 1.3, '#a9a69e')),
  ),
  pattern('pCladding', 60, 9, '#9a6a42', svgRect(0, 0, 60, 1.4, '#b38255'), svgRect(0, 8, 60, 1, '#6f4a2c')),
  gradient('gGlass', '#dff1fc', '#86b7da', 'x2="1" y2="1"'),
  gradient('gWarm', '#ffe7a8', '#f3b860'),
  gradient('gSea', '#3d9fd6', '#7fcbe9'),
  gradient('gSky', '#7fc1ee', '#e2f2fc', between(0, 380)),
  gradient('gSkyCold', '#b9c6d3', '#e9eef3', between(0, 380)),
  gradient('gGrass', '#9ccf6c', '#6aa84a', between(380, 402)),
  `<filter id="fOutline" x="-2%" y="-5%" width="104%" height="110%" color-interpolation-filters="sRGB">
    <feMorphology in="SourceAlpha" operator="dilate" radius="1.4" result="grown"/>
    <feFlood flood-color="#262a31" flood-opacity="0.6"/>
    <feComposite in2="grown" operator="in"/>
    <feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge>
  </filter>`,
  `<clipPath id="plotClip">${svgRect(0, -3000, 600, 3400, '#000')}</clipPath>`,
].join('');
