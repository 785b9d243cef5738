/*
 * Carries a package into the fields of a form and back. `variantDraftOf` fills the draft,
 * `variantDraftErrors` judges it and `variantTermsOf` makes the terms to save. The last one takes
 * name and sessions as they are, so it must follow a check that found no errors.
 */
import { defined } from '@/core/fields';
import { isBlank } from '@/core/text/isBlank';
import type { ServiceVariant } from '@/model/records/service';
import type { Money } from '@/model/records/values';

/** A package as it is typed. */
interface VariantDraft {
  readonly name: string;
  readonly sessions: string;
  readonly hasExpiry: boolean;
  /**
   * Kept while `hasExpiry` is off too, but then saved as null.
   */
  readonly expiryDays: string;
  readonly price: string;
}

type VariantErrors = Readonly<Partial<Record<'name' | 'sessions' | 'price', string>>>;

export type VariantTerms = Pick<ServiceVariant, 'name' | 'sessionsCount' | 'hasExpiry' | 'expiryDays' | 'price'>;

const USUAL_SESSIONS = 10;
const USUAL_EXPIRY_DAYS = 60;

export function variantDraftOf(variant: VariantTerms | undefined): VariantDraft {
  // Numbers become text for the fields. A variant whose `expiryDays` is null gets '60', ready for
  // when the expiry is switched on.
  return {
    name: variant?.name ?? '',
    sessions: String(variant?.sessionsCount ?? USUAL_SESSIONS),
    hasExpiry: variant?.hasExpiry ?? false,
    expiryDays: String(variant?.expiryDays ?? USUAL_EXPIRY_DAYS),
    price: String(variant?.price ?? 0),
  };
}

export function variantDraftErrors(draft: VariantDraft, forOneClient: boolean): VariantErrors {
  // `Number('')` is 0, so an empty field fails the test for at least 1, and '1.5' fails the one
  // for an integer.
  const sessions = Number(draft.sessions);
  return defined({
    name: isBlank(draft.name) ? 'Укажите название варианта' : undefined,
    sessions: Number.isInteger(sessions) && sessions >= 1 ? undefined : 'Введите число занятий от 1',
    price: priceError(draft.price, forOneClient),
  });
}

/** Of a draft without errors. */
export function variantTermsOf(draft: VariantDraft): VariantTerms {
  const days = Math.round(Number(draft.expiryDays));
  // A wrong term gets no error but falls back to 60 days: '' gives 0 and '-5' gives -5, both below
  // 1, while '45' stays 45.
  const term = Number.isFinite(days) && days >= 1 ? days : USUAL_EXPIRY_DAYS;
  return {
    name: draft.name.trim(),
    sessionsCount: Number(draft.sessions),
    hasExpiry: draft.hasExpiry,
    expiryDays: draft.hasExpiry ? term : null,
    price: parsePrice(draft.price),
  };
}

/** Whole roubles; 0 for whatever is no price. */
function parsePrice(text: string): Money {
  const price = Number(text);
  return Number.isFinite(price) && price > 0 ? Math.round(price) : 0;
}

function priceError(text: string, forOneClient: boolean): string | undefined {
  // This has to come first: NaN is not below 0, and `parsePrice` turns it into 0, so 'дорого'
  // would otherwise pass as a free package.
  if (!Number.isFinite(Number(text))) return 'Введите число';
  if (Number(text) < 0) return 'Цена не может быть отрицательной';
  // The shop leaves out what has no price, and the shop is all that such a package is made for.
  return forOneClient && parsePrice(text) === 0 ? 'Укажите цену — без неё клиент не сможет купить' : undefined;
}
