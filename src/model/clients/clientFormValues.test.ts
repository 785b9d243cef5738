import { expect, test } from 'vitest';
import { patched } from '@/core/fields';
import type { Client } from '@/model/records/client';
import { aClient } from '@/model/testing/samples';
import { type ClientFormValues, clientFormFields, clientFormInitialValues, payerChoices } from './clientFormValues';

const edited = (stored: Client, values: Partial<ClientFormValues>) =>
  patched(stored, clientFormFields({ ...clientFormInitialValues(stored), ...values }, stored));

test('an edit changes only what the form shows, and never takes a client out of the archive', () => {
  const birthDate = '1990-01-01';
  const stored = aClient({
    status: 'archived',
    color: '#123456',
    mergedIds: ['c-2'],
    healthNotes: 'колено',
    birthDate,
  });
  const { birthDate: _, ...kept } = stored;
  expect(edited(stored, { name: ' яна белова ', status: 'active', birthDate: '' })).toStrictEqual({
    ...kept,
    name: 'яна белова',
    initials: 'ЯБ',
  });
});

test('the guardian view goes with the payer', () => {
  const ward = aClient({ payerClientId: 'c-payer', guardianView: true });
  expect(edited(ward, {})).toBe(ward);
  expect(edited(ward, { payerClientId: '' })).not.toHaveProperty('guardianView');
});

test('an archived payer is offered only while he is the chosen one', () => {
  const clients = [aClient({ id: 'c-ward' }), aClient({ id: 'c-old', status: 'archived' })];
  expect(payerChoices(clients, 'c-ward', '')).toEqual([]);
  expect(payerChoices(clients, 'c-ward', 'c-old')).toEqual([clients[1]]);
});
