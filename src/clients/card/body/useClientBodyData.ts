/*
 * Picks one client's analyses, measurements and goals out of the shared store slices. The result
 * is memoized, so its arrays keep their identity until a slice or the client changes and can serve
 * as dependencies in the callers' hooks.
 */
import { useMemo } from 'react';
import { clientBodyAnalyses } from '@/model/body/bodyRecords';
import { useAppSlices } from '@/state/store/storeHooks';

const BODY_SLICES = ['bodyCompositionAnalyses', 'bodyMeasurements', 'bodyCompositionGoals'] as const;

/** One client's share of the body data; the records are sorted, oldest first. */
export function useClientBodyData(clientId: string) {
  const slices = useAppSlices(BODY_SLICES);
  return useMemo(
    () => ({
      analyses: clientBodyAnalyses(slices.bodyCompositionAnalyses, clientId),
      measurements: clientBodyAnalyses(slices.bodyMeasurements, clientId),
      goals: slices.bodyCompositionGoals.filter((goal) => goal.clientId === clientId),
    }),
    [slices, clientId],
  );
}
