/** Analysers' sheets as real PDF files, printed by the browser. */
import type { Page } from 'playwright-core';

/**
 * Cells go into the markup unescaped, so their text must not hold characters that HTML reads as
 * its own.
 */
const row = (...cells: string[]) => `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`;
const table = (heading: string, ...rows: string[]) => `<div><h3>${heading}</h3><table>${rows.join('')}</table></div>`;
/**
 * Blocks stand side by side through the two-column grid that printed sets for a section, so lines
 * of two tables share a height on the paper.
 */
const columns = (...blocks: string[]) => `<section>${blocks.join('')}</section>`;

/**
 * Holds look-alikes that a reader has to tell apart: a birth date before the date of the analysis,
 * an ideal weight and a weight control beside the weight, and the same limbs in both segment
 * tables, where the right arm is 2,41 kg lean and 1,4 kg fat.
 */
export const RUSSIAN_SHEET = `<h2>InBody770</h2><p>Дата рождения 14.05.2006</p><p>Дата анализа 03.02.2026 09:40</p>
  ${columns(
    table(
      'Состав тела',
      row('Вес', '68,4 кг'),
      row('Масса скелетной мускулатуры', '26,1 кг'),
      row('Процент жира', '29,6 %'),
      row('Общее количество воды', '35,2 л'),
    ),
    table(
      'Рекомендации',
      row('Идеальный вес', '60,0 кг'),
      row('Контроль веса', '-8,4 кг'),
      row('Индекс массы тела', '24,2'),
      row('Основной обмен', '1410 ккал'),
    ),
  )}
  ${columns(
    table(
      'Анализ тощей массы по сегментам',
      row('Правая рука', '2,41 кг', '98,2 %'),
      row('Левая рука', '2,36 кг', '96,0 %'),
      row('Туловище', '21,3 кг', '99,1 %'),
    ),
    table(
      'Анализ жира по сегментам',
      row('Правая рука', '1,4 кг', '140 %'),
      row('Левая рука', '1,5 кг', '144 %'),
      row('Туловище', '10,2 кг', '180 %'),
    ),
  )}`;

/**
 * Differs from the Russian sheet in more than language: the month comes first in the date,
 * decimals have a point, and water is a percentage instead of litres.
 */
export const ENGLISH_SHEET = `<h2>Tanita MC-780MA</h2><p>Date 02/24/2026</p>
  ${columns(
    table(
      'Composition',
      row('Weight', '66.9 kg'),
      row('Body Fat Mass', '18.3 kg'),
      row('Skeletal Muscle Mass', '26.4 kg'),
      row('PBF', '27.4 %'),
    ),
    table(
      'Indices',
      row('BMI', '23.7'),
      row('Visceral Fat Level', '6'),
      row('BMR', '1420 kcal'),
      row('Total Body Water', '53.1 %'),
    ),
  )}`;

/** A picture of a sheet, without a text layer. */
export const SCAN = '<svg width="400" height="300"><path d="M20 20h300v20H20zM20 70h200v20H20z"/></svg>';

/** Only the first pages are read: the weight of the last one must not be found. */
export const LONG_REPORT = Array.from({ length: 200 }, (_, page) => {
  // Index 0 and index 199 carry values, on pages 1 and 200; index 1 falls through to "Page 2".
  const line = { 0: 'BMI 22.5', 199: 'Weight 99 kg' }[page] ?? `Page ${page + 1}`;
  return `<p style="break-after: page">${line}</p>`;
}).join('');

export function pdfFile(buffer: Buffer, name = 'анализ.pdf') {
  return { name, mimeType: 'application/pdf', buffer };
}

/**
 * Prints in a second page of the same context, so the page under test keeps its content.
 */
export async function printed(page: Page, html: string): Promise<Buffer> {
  const printer = await page.context().newPage();
  await printer.setContent(`<meta charset="utf-8"><style>
    body { font: 12px sans-serif } td { padding-right: 14px }
    section { display: grid; grid-template-columns: 1fr 1fr }
  </style>${html}`);
  const pdf = await printer.pdf({ format: 'A4' });
  await printer.close();
  return pdf;
}

/** Names an encryption that the empty password does not open. */
export function locked(pdf: Buffer): Buffer {
  const key = `<${'5a'.repeat(32)}>`;
  // Goes right after the opening of the trailer, which follows the objects, so their byte offsets
  // in the cross-reference table stay true.
  const lock = `/Encrypt << /Filter /Standard /V 1 /R 2 /P -4 /O ${key} /U ${key} >> `;
  // Latin-1 maps each byte to one character and back, which keeps binary streams whole; UTF-8
  // would spoil them.
  return Buffer.from(pdf.toString('latin1').replace(/trailer\s*<</, `$&${lock}`), 'latin1');
}
