/*
 * Checks when the coach's checklist counts as finished. The shared state already satisfies the
 * required steps that are read from the document, so each case turns on a server fact or on the
 * client's status.
 */
import { expect, it } from 'vitest';
import { aClient, aContract, aSession, aState, aWorkingRule } from '@/model/testing/samples';
import { allFirstStepsDone, coachFirstSteps } from './firstSteps';

const settled = aState({
  availabilityRules: [aWorkingRule()],
  clients: [aClient()],
  activeContracts: [aContract()],
  sessions: [aSession()],
});

// Null passes where false fails: a step with null is dropped from the list, so it can't hold the
// checklist open.
it.each([
  ['only optional steps are pending', settled, true, true],
  ['the server has not told of a step', settled, null, true],
  ['no client has the application', settled, false, false],
  ['the only client is deleted', { ...settled, clients: [aClient({ status: 'deleted' })] }, true, false],
])('%s', (_case, state, hasClientWithApp, finished) => {
  expect(allFirstStepsDone(coachFirstSteps(state, { hasClientWithApp, telegramOn: true }))).toBe(finished);
});
