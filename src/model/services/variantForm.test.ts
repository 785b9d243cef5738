/*
 * Checks which typed values of a package form get an error, and what terms a draft is turned into.
 * Each case lays a few typed fields over one valid draft, so nothing else can cause the result.
 */
import { describe, expect, it } from 'vitest';
import { variantDraftErrors, variantDraftOf, variantTermsOf } from './variantForm';

/**
 * The draft of no variant brings 10 sessions, no expiry and price 0; the spaces around the name
 * must be gone in the saved terms.
 */
const draft = { ...variantDraftOf(undefined), name: ' Блок ' };
const NO_PRICE = 'Укажите цену — без неё клиент не сможет купить';

describe('a typed package', () => {
  // The price is judged as rounded: '0.4' becomes 0 and counts as missing for one client, while
  // '0.5' becomes 1 and passes.
  it.each([
    [{ price: '' }, false, {}],
    [
      { name: '  ', sessions: '' },
      false,
      { name: 'Укажите название варианта', sessions: 'Введите число занятий от 1' },
    ],
    [{ sessions: '1.5', price: 'дорого' }, false, { sessions: 'Введите число занятий от 1', price: 'Введите число' }],
    [{ price: '-1' }, true, { price: 'Цена не может быть отрицательной' }],
    [{ price: '' }, true, { price: NO_PRICE }],
    [{ price: '0.4' }, true, { price: NO_PRICE }],
    [{ price: '0.5' }, true, {}],
  ])('%o, for one client %s, has the errors %o', (typed, forOneClient, errors) => {
    expect(variantDraftErrors({ ...draft, ...typed }, forOneClient)).toEqual(errors);
  });

  it.each([
    [{}, { name: 'Блок', sessionsCount: 10, hasExpiry: false, expiryDays: null, price: 0 }],
    [{ price: '2499.5' }, { price: 2500 }],
    [{ hasExpiry: true, expiryDays: '45' }, { expiryDays: 45 }],
    [{ hasExpiry: true, expiryDays: '' }, { expiryDays: 60 }],
    [{ hasExpiry: true, expiryDays: '-5' }, { expiryDays: 60 }],
  ])('%o is saved as %o', (typed, terms) => {
    expect(variantTermsOf({ ...draft, ...typed })).toMatchObject(terms);
  });
});
