import { withoutReloadGuard } from '@/core/config/staleBuildGuard';
import type { ActionContext } from './actionContext';

/** No answer has to be followed up before the first poll. */
const loadRule = () => withoutReloadGuard(() => import('@/model/document/missingOutcomes'));

/** The package of a purchase is saved a moment after the answer, so one load may come too early. */
const MOST_LOADS = 2;

export function answersElsewhere({ getState, isSettled, reload }: ActionContext) {
  /** By what another device has granted, the loads that were to bring what came of it. */
  const loads = new Map<string, number>();
  return {
    /** The lists tell that a request has been granted elsewhere, but only a load brings its session or its payment. */
    async takeOverAnswers<T>(refreshLists: () => Promise<T>): Promise<T> {
      const rule = await loadRule().catch(() => null);
      if (!rule) return refreshLists();
      const { missingOutcomes } = rule;
      const before = missingOutcomes(getState());
      const result = await refreshLists();
      const missing = missingOutcomes(getState());
      for (const id of loads.keys()) if (!missing.has(id)) loads.delete(id);
      for (const id of missing) if (!before.has(id)) loads.set(id, 0);
      const due = [...loads].filter(([id, count]) => missing.has(id) && count < MOST_LOADS);
      if (due.length > 0 && isSettled()) {
        for (const [id, count] of due) loads.set(id, count + 1);
        reload();
      }
      return result;
    },
  };
}
