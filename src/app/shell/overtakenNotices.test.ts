import { expect, test } from 'vitest';
import { aClient, aSession, aSet, aState } from '@/model/testing/samples';
import { overtakenNotices } from './overtakenNotices';

const anna = aClient({ id: 'c1', name: 'Анна' });
const [begun, changed] = ['10:00', '12:00'].map((time) => aSession({ id: time, clientId: anna.id, time }));
const state = aState({
  clients: [anna],
  sessions: [begun, changed].flatMap((session) => session ?? []),
  workoutSets: [aSet({ sessionId: '10:00', recordedBy: 'client' })],
});
const edit = (record = anna as object) => ({ record, deleted: false });
const deletion = (record = anna as object) => ({ record, deleted: true });

test.each([
  [
    'an edit that two steps have sent',
    [edit(), edit()],
    ['Оставлена более поздняя правка с другого устройства · «Анна»'],
  ],
  ['a begun session', [deletion(begun)], ['Клиент уже занимается — тренировка осталась · Анна, 5 марта 10:00']],
  [
    'a series',
    [deletion(changed), deletion(begun)],
    ['Тренировка осталась: в ней есть новые записи · Анна, 5 марта 12:00 и ещё 1'],
  ],
  ['a card with its sessions', [deletion(begun), deletion()], ['Карточка осталась: в ней есть новые записи · «Анна»']],
])('%s', (_, overtaken, texts) => {
  expect(overtakenNotices(overtaken, state)).toEqual(texts);
});
