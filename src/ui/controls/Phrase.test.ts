/*
 * Renders phrases to static markup and collects the text of each bond span, so the expected lists
 * hold just the parts kept together.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { phrase } from './Phrase';

test.each([
  ['11 кг × 10 до 5 марта', ['11 кг × 10', '5 марта']],
  ['осталось 2,5 занятия', ['2,5 занятия']],
  ['Бот напишет, когда клиент запишется, отменит', []],
])('%s: only numbers hold on to the next word', (text, bonds) => {
  const markup = renderToStaticMarkup(phrase(text));
  expect([...markup.matchAll(/"phrase__bond">(.*?)</g)].map(([, bond]) => bond)).toEqual(bonds);
});
