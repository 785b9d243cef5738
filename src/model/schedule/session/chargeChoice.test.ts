/*
 * Checks which package a session form proposes, when it insists on a choice, and what becomes of
 * the session on saving. Clients and packages are put into a state, an entry is made from a stored
 * session or from nothing, and `chargeChoice` reads both. Its `required` then goes into
 * `sessionEntryErrors`, since the form refuses to save through that function. The last group
 * checks the warning for a session that its package can't fully cover.
 */
import { describe, expect, it } from 'vitest';
import { sessionOverPackageWarning } from '@/model/money/charges/overPackageWarning';
import type { Contract } from '@/model/records/contract';
import type { Session } from '@/model/records/session';
import { aClient, aContract, anEvent, aSession, aState, aVariant } from '@/model/testing/samples';
import { chargeChoice, entryWithClient } from './chargeChoice';
import { sessionEntryErrors, sessionFormInitialValues, sessionFromEntry } from './sessionEntry';

const TODAY = '2026-03-05';
const clients = [aClient(), aClient({ id: 'c2', name: 'Борис Орлов' })];
const books = (...activeContracts: Contract[]) => aState({ clients, activeContracts, serviceVariants: [aVariant()] });
/**
 * A shared variant makes two packages one kind, so one can succeed the other. Two bare
 * `aContract()` count as different kinds, and the coach has to pick between them.
 */
const ofKind = (fields: Partial<Contract>) => aContract({ serviceVariantId: 'sv1', ...fields });
const entryOf = (edited?: Session) => sessionFormInitialValues(edited, { clientId: 'c1' }, TODAY);

describe('the package that the session form offers', () => {
  const named = aSession({ contractId: 'ac1' });
  // The columns are the name, the packages, the edited session, the package expected in the field,
  // and whether the form refuses to save. A new session has no edited one. In the row of the
  // paused package beside 'ac2' the field stays empty and is refused: a pause hands nothing over
  // to a successor, unlike completion. The solo row has two packages that would otherwise call for
  // a choice.
  it.each<[string, Contract[], Session | undefined, string, boolean]>([
    ['none: in debt', [], undefined, '', false],
    ['the only one', [aContract()], undefined, 'ac1', false],
    ['two of different kinds', [aContract(), aContract({ id: 'ac2' })], undefined, '', true],
    [
      'of one kind, the one with sessions left',
      [ofKind({ sessionsLeft: 0 }), ofKind({ id: 'ac2' })],
      undefined,
      'ac2',
      false,
    ],
    ['the successor of a completed one', [ofKind({ status: 'completed' }), ofKind({ id: 'ac2' })], named, 'ac2', false],
    ['a completed one without a successor: in debt', [ofKind({ status: 'completed' })], named, '', false],
    ['a paused one is charged later', [ofKind({ status: 'paused' })], named, '', false],
    ['a paused one gives way to nothing', [ofKind({ status: 'paused' }), ofKind({ id: 'ac2' })], named, '', true],
    [
      'a held session keeps its own',
      [ofKind({ status: 'completed' }), ofKind({ id: 'ac2' })],
      { ...named, status: 'done' },
      'ac1',
      false,
    ],
    ['never charged stays so', [aContract()], aSession({ contractId: null }), 'none', false],
    ['a solo session needs none', [aContract(), aContract({ id: 'ac2' })], aSession({ status: 'solo' }), '', false],
  ])('%s', (_, contracts, edited, contractId, refused) => {
    const choice = chargeChoice(entryOf(edited), edited, books(...contracts));
    expect(choice.contractId).toBe(contractId);
    // The proposed package is put into the entry first, as the form would save it. `required`
    // alone is no refusal: the successor of a completed package leaves it true, yet 'ac2' is
    // filled in and passes.
    expect('contractId' in sessionEntryErrors({ ...entryOf(edited), contractId }, choice.required)).toBe(refused);
  });

  // `paused` needs both that nothing is usable now and that a paused package still has sessions.
  // The second row fails on the sessions, the third because 'ac2' is usable.
  it.each([
    ['one on pause: later', [aContract({ status: 'paused' })], true],
    ['a used-up one on pause: in debt', [aContract({ status: 'paused', sessionsLeft: 0 })], false],
    ['one on pause beside another', [aContract({ status: 'paused' }), aContract({ id: 'ac2' })], false],
  ])('%s', (_, contracts, paused) => {
    expect(chargeChoice(entryOf(), undefined, books(...contracts)).paused).toBe(paused);
  });

  // The package ends on 03-01, four days before the session. While the session is planned the
  // package may still be prolonged, so it stays chosen; once held, the session is owed. With 'ac2'
  // at hand the ended one isn't even offered, or two usable packages would make `required` true.
  it.each<[string, Session['status'], Contract[], string]>([
    ['a planned session keeps it', 'planned', [], 'ac1'],
    ['a held one is owed', 'done', [], ''],
    ['the next one is charged', 'planned', [aContract({ id: 'ac2' })], 'ac2'],
  ])('a package that burns before the session: %s', (_, status, others, contractId) => {
    const state = {
      ...books(aContract({ expiryDate: '2026-03-01' }), ...others),
      regulation: { ...aState().regulation, enabledClauses: ['package_expiry_grace'] },
    };
    // The status is set after the client, so the entry of the held row arrives still naming 'ac1',
    // and `chargeChoice` itself has to let go of it.
    const entry = { ...entryWithClient(entryOf(), 'c1', state), status };
    const choice = chargeChoice(entry, undefined, state);
    expect([choice.contractId, choice.required, choice.paused]).toEqual([contractId, false, false]);
    // The held row passes a session that names no package, and the warning about the ended one is
    // expected all the same.
    const warning = sessionOverPackageWarning(aSession(contractId ? { contractId } : {}), state);
    expect(warning).toBe(others.length > 0 ? null : 'Занятие после срока блока «10 занятий» — с него оно не спишется.');
  });

  // Besides the package that ends early, the client has a completed one, a used-up one and a share
  // in a pair package. None of these may push out the package that the planned session names; only
  // a fresh one of the same kind does, and only for the ended or the completed one.
  it.each([
    ['it stays beside a pair package and used-up ones', 'ends', [], 'ends'],
    ['the next of its kind takes its place', 'ends', [ofKind({ id: 'next' })], 'next'],
    ["it takes no used-up one's place", 'used', [], 'used'],
    ['the one after it takes the place of a closed one', 'closed', [ofKind({ id: 'next' })], 'next'],
  ])('a planned session beside a package that burns before it: %s', (_, contractId, others, expected) => {
    const state = {
      ...books(
        ofKind({ id: 'closed', status: 'completed' }),
        ofKind({ id: 'used', sessionsLeft: 0 }),
        ofKind({ id: 'ends', expiryDate: '2026-03-01' }),
        aContract({ id: 'pair', clientId: 'c2', pairClientId: 'c1' }),
        ...others,
      ),
      regulation: { ...aState().regulation, enabledClauses: ['package_expiry_grace'] },
    };
    const edited = aSession({ contractId });
    expect(chargeChoice(entryOf(edited), edited, state).contractId).toBe(expected);
  });

  // The client may use the pair package as his own, so its label names nobody. 'ac2' belongs to
  // the partner alone: it is listed last, with its owner, and counts because the entry names it
  // outright.
  it("names the owner of a pair partner's other package, and keeps it when it is chosen", () => {
    const state = books(
      aContract({ clientId: 'c2', pairClientId: 'c1' }),
      aContract({ id: 'ac2', clientId: 'c2', sessionsLeft: 1.5 }),
    );
    const choice = chargeChoice({ ...entryOf(), contractId: 'ac2' }, undefined, state);
    expect(choice.contractId).toBe('ac2');
    expect(choice.options.map(({ label }) => label)).toEqual([
      '10 занятий · 10 ост.',
      'Пакет Борис Орлов · 10 занятий · 1,5 ост.',
    ]);
  });

  // 'ac2' is completed and belongs to 'c2', who doesn't pay for 'c1'. Were it still taken for the
  // session's package, it would count as closed beside a usable one, and `required` would be true.
  it('is his own when the session names the used-up one of somebody who no longer pays for him', () => {
    const edited = aSession({ contractId: 'ac2' });
    const closed = ofKind({ id: 'ac2', clientId: 'c2', status: 'completed' });
    const state = books(ofKind({}), closed, ofKind({ id: 'ac3', clientId: 'c2' }));
    expect(chargeChoice(entryOf(edited), edited, state)).toMatchObject({ contractId: 'ac1', required: false });
  });

  // Each client has two packages, so the form can't choose for either. A held session is settled
  // for its own client, and on his return 'ac1' comes from the stored session, not from the entry.
  // One from the notebook is settled whoever the client is, which is why the copy isn't asked
  // about even while given to 'c2'.
  it('is asked for again when a held session goes to another client, and stays when it comes back to him', () => {
    const held = aSession({ status: 'done', contractId: 'ac1' });
    const ofBoth = ['c1', 'c2'].map((clientId) => aContract({ id: `${clientId}'s other`, clientId }));
    const state = books(aContract(), aContract({ id: 'ac2', clientId: 'c2' }), ...ofBoth);
    const given = entryWithClient(entryOf(held), 'c2', state);
    expect(chargeChoice(given, held, state)).toMatchObject({ offered: true, required: true, contractId: '' });
    const back = entryWithClient(given, 'c1', state);
    expect(chargeChoice(back, held, state)).toMatchObject({ offered: false, required: false, contractId: 'ac1' });
    const copied = { ...held, fromNotebook: true } as const;
    expect(chargeChoice(given, copied, state)).toMatchObject({ offered: false, required: false });
  });

  // The used-up remainder comes first in the list and has another format, so taking the first
  // package would get both fields wrong. 'c2' has no package: 'ac1' is dropped, while the format
  // stays as it was, since only a package replaces it.
  it("follows the client: the package that he is on and its format, never the previous client's", () => {
    const remainder = aContract({ id: 'ac0', sessionTypeSnapshot: 'other', sessionsLeft: 0 });
    const state = books(remainder, aContract({ sessionTypeSnapshot: 'online' }));
    const first = entryWithClient(entryOf(), 'c1', state);
    expect(first).toMatchObject({ contractId: 'ac1', sessionType: 'online' });
    expect(entryWithClient(first, 'c2', state)).toMatchObject({ contractId: '', sessionType: 'online' });
  });
});

it('an edit keeps what the form does not show, and removes an automatic package and the usual hour', () => {
  const kept = { recurrenceGroupId: 'rg1', planName: 'Ноги', completedExerciseIds: ['e1'] };
  const stored = aSession({ ...kept, contractId: 'ac1', durationHours: 2 });
  const entry = { ...entryOf(stored), time: '12:00', contractId: '', durationHours: 1 } as const;
  // `toStrictEqual` also tells a missing key from one set to undefined, so the package and the
  // duration have to be gone from the saved session, not merely emptied.
  expect(sessionFromEntry(entry, stored.id, undefined, stored)).toStrictEqual(aSession({ ...kept, time: '12:00' }));
});

// `seriesFromHere` goes by the group alone, so a group left in place would draw the other client's
// hour into changes meant for the series.
it('an hour that goes to another client leaves the series', () => {
  const stored = aSession({ recurrenceGroupId: 'rg1' });
  const given = sessionFromEntry({ ...entryOf(stored), clientId: 'c2' }, stored.id, undefined, stored);
  expect(given).not.toHaveProperty('recurrenceGroupId');
});

describe('the warning of a session beyond its package', () => {
  const long = aSession({ durationHours: 2 });

  it('names the price of what is over, and leaves it out for a package without one', () => {
    // Two hours take two sessions and one is left, so one is over: 20000 for ten makes 2000. The
    // pattern uses \s because number formatting may put a non-breaking space there.
    const text = (priceSnapshot: number) =>
      sessionOverPackageWarning(long, books(aContract({ sessionsLeft: 1, priceSnapshot })));
    expect(text(20000)).toMatch(
      /^Занятие пройдёт сверх блока «10 занятий» · 2\s000\s₽\. Платит Анна Смирнова\. При нехватке/,
    );
    expect(text(0)).toMatch(/^Занятие пройдёт сверх блока «10 занятий»\. Платит/);
  });

  it('is silent when the session fits, is never charged, or its pair has paid for the slot', () => {
    const pair = books(aContract({ sessionsLeft: 0, pairClientId: 'c2' }));
    const sessions = [aSession({ id: 'se2', clientId: 'c2', contractId: 'ac1', status: 'done' })];
    expect(sessionOverPackageWarning(long, books(aContract({ sessionsLeft: 2 })))).toBeNull();
    expect(sessionOverPackageWarning({ ...long, contractId: null }, pair)).toBeNull();
    // The partner's session being done isn't enough to silence the warning; it takes the charge
    // recorded for 'se2', which the next check adds.
    expect(sessionOverPackageWarning(long, { ...pair, sessions })).not.toBeNull();
    expect(
      sessionOverPackageWarning(long, { ...pair, sessions, contractEvents: [anEvent({ sessionId: 'se2' })] }),
    ).toBeNull();
  });
});
