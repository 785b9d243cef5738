/*
 * Checks that computed ids come out exactly, marks of version and variant included.
 */
import { expect, test } from 'vitest';
import { clientExecutionId, clientWorkoutSetId, xorUuids } from './derivedIds';

const A = '11111111-2222-4333-8444-555555555555';
/**
 * The capitals show that letter case is lost: `1` xor `A` gives `b`. For set index 0 the mask is
 * 1, so the last `b` becomes `a`.
 */
const B = 'AAAAAAAA-bbbb-4ccc-9ddd-eeeeeeeeeeee';

test.each([
  [xorUuids(A, A), '00000000-0000-4000-8000-000000000000'],
  [xorUuids('z1', ''), '01000000-0000-4000-8000-000000000000'],
  [clientExecutionId(`se-${A}`, `e-${B}`), 'ee-bbbbbbbb-9999-4fff-9999-bbbbbbbbbbbb'],
  [clientWorkoutSetId(A, B, 0), 'ws-bbbbbbbb-9999-4fff-9999-bbbbbbbbbbba'],
  [clientWorkoutSetId(A, A, 2), 'ws-00000000-0000-4000-8000-000000000003'],
])('%s is %s', (derived, expected) => expect(derived).toBe(expected));
