/*
 * Runs phrases through commandOf with today fixed at 2026-12-31, so that tomorrow and a day
 * already past both cross into the next year. toMatchObject compares just the fields that a row
 * names, so rows can leave out what they do not test.
 */
import { expect, test } from 'vitest';
import { commandOf } from './voiceCommand';

/**
 * Expected both for phrases that fit no form and for impossible dates or hours, which fit one and
 * are turned down afterwards.
 */
const UNCLEAR = { confidence: 0, needsClarification: true };

test.each([
  ['Запиши Анну на завтра в 9.', { type: 'CREATE_SESSION', clientName: 'Анну', date: '2027-01-01', time: '09:00' }],
  ['запиши Анну на 5.01 в 18:30', { date: '2027-01-05', time: '18:30' }],
  ['запиши Анну на 31.12', { date: '2026-12-31', time: undefined }],
  ['запиши Анну на 30.02', UNCLEAR],
  ['запиши Анну на 01.13', UNCLEAR],
  ['запиши Анну на сегодня в 25', UNCLEAR],
  ['Запиши жим лёжа 62,5 на 8', { type: 'ADD_WORKOUT_SET', exerciseName: 'жим лёжа', weightKg: 62.5, reps: 8 }],
  ['добавь отжимания на брусьях 12', { exerciseName: 'отжимания на брусьях', weightKg: null, reps: 12 }],
  ['Сколько занятий у Ивана?', { type: 'QUERY_CLIENT', clientName: 'Ивана', queryField: 'sessions_left' }],
  ['начни тренировку', { type: 'START_SESSION', clientName: undefined, confidence: 1, needsClarification: false }],
  ['какая погода', UNCLEAR],
])('%s', (phrase, command) => {
  expect(commandOf(phrase, '2026-12-31')).toMatchObject(command);
});
