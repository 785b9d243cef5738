import { expect, test } from 'vitest';
import { aClient } from '@/model/testing/samples';
import { clientFormInitialValues, clientFromForm, payerChoices } from './clientFormValues';

test('an edit changes only what the form shows, and never takes a client out of the archive', () => {
  const stored = aClient({ status: 'archived', color: '#123456', sessionsLeft: 3, programId: 'p-1', tags: ['утро'] });
  const values = { ...clientFormInitialValues(stored), name: ' яна белова ', status: 'active' } as const;
  expect(clientFromForm(values, stored)).toEqual({ ...stored, name: 'яна белова', initials: 'ЯБ' });
});

test('the guardian view goes with the payer', () => {
  const ward = aClient({ payerClientId: 'c-payer', guardianView: true });
  const values = clientFormInitialValues(ward);
  expect(clientFromForm(values, ward)).toEqual(expect.objectContaining({ guardianView: true }));
  expect(clientFromForm({ ...values, payerClientId: '' }, ward)).not.toHaveProperty('guardianView');
});

test('an archived payer is offered only while he is the chosen one', () => {
  const clients = [aClient({ id: 'c-ward' }), aClient({ id: 'c-old', status: 'archived' })];
  expect(payerChoices(clients, 'c-ward', '')).toEqual([]);
  expect(payerChoices(clients, 'c-ward', 'c-old')).toEqual([clients[1]]);
});
