/**
 * Buying from the coach's shop. A sheet makes its buyer once, when it opens, and calls it at every press of the button.
 * `listed` is what the client had bought by then: nobody buys one of these again.
 */
import type { AuthSessionRef } from '@/core/auth/authSession';
import { createId } from '@/core/ids/createId';
import { toDbId } from '@/core/ids/dbIds';
import { RestRequestError } from '@/core/rest/restErrors';
import type { RestSession } from '@/core/rest/restRequest';
import type { Row } from '@/core/rest/selectAll';
import { sendOnce } from '@/core/rest/sendOnce';
import type { ProgramOffer } from '@/model/money/shop/programOffers';
import type { PackagePurchase, ProgramPurchase } from '@/model/records/payment';
import type { ServiceVariant } from '@/model/records/service';
import type { Money } from '@/model/records/values';
import { NONE } from '@/model/slices/sliceIndex';
import { insertOrFind } from '@/persistence/coach/insertOrFind';
import { selectRowById } from '@/persistence/coach/tableReads';
import { fromPackagePurchaseRow, fromProgramPurchaseRow } from '@/persistence/rows/paymentRows';
import { deleteUndecidedRow } from './decidedRows';

export interface Buyer {
  readonly auth: AuthSessionRef;
  readonly clientId: string;
  readonly coachId: string;
}

/** With the terms that the buyer is shown: the server sells on no other. */
type PackageItem = Pick<ServiceVariant, 'id' | 'price' | 'sessionsCount' | 'hasExpiry' | 'expiryDays'>;
type ProgramItem = Pick<ProgramOffer, 'programId' | 'name' | 'price'>;

export function createPackagePurchase(
  { auth, clientId, coachId }: Buyer,
  item: PackageItem,
  listed: readonly PackagePurchase[] = NONE,
): () => Promise<PackagePurchase> {
  const terms = {
    price: item.price,
    sessions_count: item.sessionsCount,
    expiry_days: item.hasExpiry ? item.expiryDays : null,
  };
  const insert = (id: string) => insertPackagePurchase(id, clientId, item.id, terms, coachId, auth.current);
  const draft = () => ({ id: createId('pp'), clientId, item: item.id, ...terms });
  return boughtOnce(draft, listed, 'package_purchases', fromPackagePurchaseRow, insert, auth);
}

/** A program that he has bought before fails with a unique violation. */
export function createProgramPurchase(
  { auth, clientId, coachId }: Buyer,
  item: ProgramItem,
  listed: readonly ProgramPurchase[] = NONE,
): () => Promise<ProgramPurchase> {
  const insert = (id: string) => insertProgramPurchase(id, clientId, item, coachId, auth.current);
  const draft = () => ({ id: createId('prp'), clientId, item: item.programId, price: item.price });
  return boughtOnce(draft, listed, 'program_purchases', fromProgramPurchaseRow, insert, auth);
}

/** What the item costs now, when a purchase has failed because the buyer was shown another price; null for other failures. */
export function changedPrice(error: unknown): Money | null {
  return error instanceof RestRequestError && error.message === 'Цена изменилась' ? Number(error.pgDetails) : null;
}

/** Whether a purchase has failed because the buyer was shown another number of sessions or another term. */
export function isPackageChanged(error: unknown): boolean {
  return error instanceof RestRequestError && error.message === 'Пакет изменился';
}

/** Fails when the coach has decided meanwhile. */
export function deletePackagePurchaseRow(purchaseId: string, session: RestSession): Promise<void> {
  return deleteUndecidedRow('package_purchases', purchaseId, session);
}

/** Every attempt goes under the same id, and a later one first looks whether an earlier one has arrived. */
function boughtOnce<T>(
  draft: () => { readonly id: string },
  listed: readonly { readonly id: string }[],
  table: string,
  read: (row: Row) => T,
  insert: (id: string) => Promise<T>,
  auth: AuthSessionRef,
) {
  return () => {
    const purchase = draft();
    return sendOnce([purchase], listed, async ([{ id } = purchase], isRepeat) => {
      const stored = isRepeat && (await selectRowById(table, id, auth.current));
      return stored ? read(stored) : insert(id);
    });
  };
}

/** The server fills in the terms of the package. */
async function insertPackagePurchase(
  id: string,
  clientId: string,
  variantId: string,
  shownTerms: Row,
  coachId: string,
  session: RestSession,
) {
  const row = {
    id: toDbId(id),
    coach_id: coachId,
    client_id: toDbId(clientId),
    variant_id: toDbId(variantId),
    ...shownTerms,
  };
  return fromPackagePurchaseRow(await insertAndReadBack('package_purchases', row, session));
}

async function insertProgramPurchase(
  id: string,
  clientId: string,
  item: ProgramItem,
  coachId: string,
  session: RestSession,
) {
  const row = {
    id: toDbId(id),
    coach_id: coachId,
    client_id: toDbId(clientId),
    program_id: toDbId(item.programId),
    program_name: item.name,
    price: item.price,
  };
  return fromProgramPurchaseRow(await insertAndReadBack('program_purchases', row, session));
}

async function insertAndReadBack(table: string, row: { readonly id: string }, session: RestSession): Promise<Row> {
  const stored = (await insertOrFind(table, [row], session)) ?? (await selectRowById(table, row.id, session));
  if (!stored) throw new Error(`${table}: строка не вернулась`);
  return stored;
}
