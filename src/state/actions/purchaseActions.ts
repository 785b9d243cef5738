import { nowInstant } from '@/core/dates/instant';
import { createId } from '@/core/ids/createId';
import { httpStatusOf } from '@/core/rest/failureKinds';
import {
  checkPackagePurchase,
  isOpenPackagePurchase,
  purchaseToContractTerms,
} from '@/model/money/shop/packagePurchases';
import type { PackagePurchase } from '@/model/records/payment';
import { findById } from '@/model/slices/listEdits';
import { type ActionContext, refreshWith } from './actionContext';
import { issueContract } from './issueContract';

/** What clients buy in their own application. */
export function purchaseActions(context: ActionContext) {
  const { dispatch, getState } = context;
  const { packagePurchases, programPurchases } = context.dataStore;
  /** By purchase, the id that the server was given for its package, until that package is issued. */
  const sentContractIds = new Map<string, string>();

  function findOpen(purchaseId: string): PackagePurchase | undefined {
    const purchase = findById(getState().packagePurchases, purchaseId);
    return purchase && isOpenPackagePurchase(purchase, getState().activeContracts) ? purchase : undefined;
  }

  const isConfirmedAsSent = ({ id, status, contractId }: PackagePurchase) =>
    status === 'confirmed' && contractId === sentContractIds.get(id);

  async function confirmOnServer(purchaseId: string, contractId: string): Promise<void> {
    try {
      await packagePurchases?.confirm(purchaseId, contractId);
    } catch (error) {
      if (httpStatusOf(error) !== undefined) throw error;
      // Only the answer may have been lost. When the list fails too, the first failure is the one to show.
      const listed = findById((await packagePurchases?.listAll().catch(() => null)) ?? [], purchaseId);
      if (listed?.status !== 'confirmed' || listed.contractId !== contractId) throw error;
    }
  }

  /** Once, whether the confirmation, a second tap or a refresh gets here first. */
  function issuePurchased(purchase: PackagePurchase): void {
    const contractId = sentContractIds.get(purchase.id);
    if (!contractId) return;
    sentContractIds.delete(purchase.id);
    const terms = purchaseToContractTerms(purchase, getState(), contractId);
    issueContract(context, purchase.clientId, terms, { useDiscount: false, usePairBonus: false });
    dispatch({
      type: 'CONFIRM_PACKAGE_PURCHASE',
      payload: { purchaseId: purchase.id, contractId, resolvedAt: nowInstant() },
    });
  }

  return {
    /** Fails with a text for the coach when the client's money does not cover the price. */
    async confirmPackagePurchase(purchaseId: string): Promise<void> {
      // The device that has confirmed it may have issued its package since.
      if (findOpen(purchaseId)?.status === 'confirmed') await context.refresh();
      const purchase = findOpen(purchaseId);
      if (!purchase) return;
      const problem = checkPackagePurchase(getState(), purchase);
      if (problem) throw new Error(problem);
      const contractId = purchase.contractId ?? sentContractIds.get(purchaseId) ?? createId('ac');
      sentContractIds.set(purchaseId, contractId);
      await confirmOnServer(purchaseId, contractId);
      issuePurchased(purchase);
    },

    async rejectPackagePurchase(purchaseId: string): Promise<void> {
      await packagePurchases?.reject(purchaseId, findOpen(purchaseId)?.contractId ?? null);
      dispatch({ type: 'REJECT_PACKAGE_PURCHASE', payload: { purchaseId, resolvedAt: nowInstant() } });
    },

    async refreshPackagePurchases(): Promise<void> {
      const purchases = await packagePurchases?.listAll();
      if (!purchases) return;
      // A confirmation that seemed to fail: the coach need not try again.
      for (const purchase of purchases.filter(isConfirmedAsSent)) issuePurchased(purchase);
      dispatch({ type: 'MERGE_PACKAGE_PURCHASES', payload: purchases });
    },

    async refundProgramPurchase(purchaseId: string): Promise<void> {
      const purchase = findById(getState().programPurchases, purchaseId);
      if (purchase?.status !== 'active') return;
      const stored = await programPurchases?.refund(purchaseId);
      const payload = stored ?? { ...purchase, status: 'refunded', refundedAt: nowInstant() };
      dispatch({ type: 'PROGRAM_PURCHASE_REFUNDED', payload });
    },

    refreshProgramPurchases: refreshWith(context, programPurchases, (payload) => ({
      type: 'MERGE_PROGRAM_PURCHASES',
      payload,
    })),
  };
}
