/** A phone that slept, or had no line, sends in the evening what was typed on it in the morning. */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { createId } from '@/core/ids/createId';
import type { AppState } from '@/model/records/appState';
import {
  aBookingRequest,
  aClient,
  aContract,
  anEntry,
  anEvent,
  aPayment,
  aProgram,
  aSession,
  aState,
} from '@/model/testing/samples';
import { insertBookingRequests } from '@/persistence/client/myBookings';
import { setUpApplication } from '../persistence/application';
import { coachWith, newDevice, onServer } from './devices';
import { AT, BUILTIN_EXERCISE } from './everySlice';
import { launch, type Running } from './launch';

const app = setUpApplication();

function hoursAgo(hours: number, type: () => void): void {
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - hours * 3_600_000);
  onTestFinished(() => clock.mockRestore());
  type();
  clock.mockRestore();
}

function gym(): AppState {
  const [clientId, contractId] = [createId('c'), createId('ac')];
  const exercises = [1, 2].map(() => anEntry({ id: createId('pe'), exerciseId: BUILTIN_EXERCISE, reps: '8' }));
  return aState({
    clients: [aClient({ id: clientId })],
    activeContracts: [aContract({ id: contractId, clientId, serviceVariantId: null, expiryDate: '2999-01-01' })],
    contractEvents: [anEvent({ id: createId('ce'), contractId, type: 'contract_activated', createdAt: AT })],
    payments: [aPayment({ id: createId('pay'), clientId, contractId: null, amount: 100 })],
    sessions: [aSession({ id: createId('se'), clientId, time: '10:00' })],
    programs: [aProgram({ id: createId('p'), days: [{ id: createId('d'), name: 'День 1', exercises }] })],
  });
}

type Deed = (device: Running) => void;
const writes =
  (fields: object): Deed =>
  ({ state, updateClient }) =>
    updateClient(aClient({ ...state().clients[0], ...fields }));
const takes =
  (amount: number): Deed =>
  ({ state, updatePayment }) =>
    updatePayment(aPayment({ ...state().payments[0], amount }));
const moves =
  (time: string): Deed =>
  ({ state, updateSession }) =>
    updateSession(aSession({ ...state().sessions[0], time }));
const marks =
  (status: 'done' | 'no_show' | 'planned'): Deed =>
  ({ state, mark }) =>
    mark(state().sessions[0]?.id ?? '', status);
/** Of the two exercises; null leaves one as it is. */
const plans =
  (...reps: (string | null)[]): Deed =>
  ({ state, updateProgram }) => {
    const program = aProgram(state().programs[0]);
    const days = program.days.map((day) => ({
      ...day,
      exercises: day.exercises.map((entry, at) => ({ ...entry, reps: reps[at] ?? entry.reps })),
    }));
    updateProgram({ ...program, days });
  };

const planned = (first: string, second: string) => ({
  programs: [{ days: [{ exercises: [{ reps: first }, { reps: second }] }] }],
});
const held = (status: string, sessionsLeft: number) => ({
  sessions: [{ status }],
  activeContracts: [{ sessionsLeft }],
});

describe.each(['stays open', 'starts anew'])('a phone that %s', (phoneDoes) => {
  test.each<[string, Deed, Deed, object]>([
    ['a text', writes({ goal: 'утро' }), writes({ goal: 'день' }), { clients: [{ goal: 'день' }] }],
    ['two fields', writes({ goal: 'утро' }), writes({ phone: '1' }), { clients: [{ goal: 'утро', phone: '1' }] }],
    ['a payment', takes(200), takes(300), { payments: [{ amount: 300 }] }],
    ['an hour', moves('09:00'), moves('15:00'), { sessions: [{ time: '15:00' }] }],
    ['the plan of one exercise', plans('1', '1'), plans(null, '2'), planned('1', '2')],
    ['missed, then held', marks('no_show'), marks('done'), held('done', 9)],
    [
      'held, then moved: it was then',
      marks('done'),
      moves('15:00'),
      { ...held('done', 9), sessions: [{ time: '10:00' }] },
    ],
  ])('does not undo what the laptop wrote at noon: %s', async (_, inTheMorning, atNoon, expected) => {
    const { coach, device } = await coachWith(app.backend(), gym());
    const phone = await launch(device, { offline: true });
    const laptop = await launch(newDevice(coach));
    hoursAgo(9, () => inTheMorning(phone));
    hoursAgo(3, () => atNoon(laptop));
    await laptop.saved();
    if (phoneDoes === 'starts anew') phone.close();
    const awake = phoneDoes === 'starts anew' ? await launch(device) : phone;
    await awake.saved();
    expect(awake.state()).toMatchObject(expected);
    expect(await onServer(coach)).toMatchObject(expected);
  });
});

test('it does not undo the hour that the coach has agreed on with a client at noon', async () => {
  const { coach, client, clientId } = await app.people();
  const session = aSession({ id: createId('se'), clientId, date: '2999-01-05', time: '10:00' });
  const device = newDevice(coach);
  const page = device.open();
  await page.save({ ...(await page.load()), sessions: [session] });
  const phone = await launch(device, { offline: true });
  hoursAgo(9, () => moves('09:00')(phone));

  const wish = {
    kind: 'reschedule',
    targetSessionId: session.id,
    date: session.date,
    time: '15:00',
  } as const;
  const request = aBookingRequest({ id: createId('br'), clientId, ...wish });
  await insertBookingRequests([request], coach.id, client);
  const laptop = await launch(newDevice(coach));
  await laptop.confirmBookingRequest(request.id);
  await laptop.saved();
  await phone.saved();
  expect((await onServer(coach)).sessions).toMatchObject([{ time: '15:00' }]);
});
