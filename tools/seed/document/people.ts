/*
 * Generates the client list, giving each record the facts that later steps work from: kind, payer
 * of his sessions, training period and strength. The loop in people derives the kind from the
 * position in the list and passes the person just added to a partner or ward as owner. From the
 * position person also takes gender, names, goal, tags and app use, while scene.chance supplies
 * ids, phone digits, ages and part of the dates. The order of the kinds therefore matters as much
 * as their names.
 */
import { makeLocalDate, splitLocalDate } from '@/core/dates/localDate';
import { defined } from '@/core/fields';
import { pad2 } from '@/core/text/numbers';
import { AVATAR_PALETTE } from '@/model/clients/avatarColor';
import type { Client, ClientStatus, Gender } from '@/model/records/client';
import { inTurn } from './chance';
import type { Scene } from './scene';

/** A partner follows the owner of their pair package in the list, a ward follows his payer. */
const KINDS = [
  'regular',
  'debtor',
  'pairOwner',
  'partner',
  'payer',
  'ward',
  'ninetyMinutes',
  'paysAhead',
  'paused',
  'twoHours',
  'newcomer',
  'gone',
] as const;
/**
 * Taken from the list, so a kind added there joins the type and also moves the positions of the
 * kinds after it.
 */
export type PersonKind = (typeof KINDS)[number];

/** Of every twenty clients, those after the kinds above are regulars. */
const ROUND = 20;

export interface Person {
  readonly card: Client;
  readonly kind: PersonKind;
  /** Whose packages his sessions are charged to: his own id for most. */
  readonly ownerId: string;
  readonly usesApp: boolean;
  /** His first and last day of training, in days from today. */
  readonly from: number;
  /**
   * Negative for the paused and the gone, whose training ended before today; for others it equals
   * daysAhead.
   */
  readonly until: number;
  /** His working weights against those of the programs. */
  readonly strength: number;
}

/**
 * Splits at single spaces, so a list broken over several literals needs a space at the end of each
 * piece but the last, or two names would fuse.
 */
const words = (text: string) => text.split(' ');

const FIRST_NAMES: Readonly<Record<Gender, readonly string[]>> = {
  female: words(
    'Анна Мария Екатерина Ольга Наталья Дарья Ирина Светлана Юлия Полина Ксения Елена Виктория Алина Татьяна Вера ' +
      'Анастасия Софья Марина',
  ),
  male: words('Дмитрий Сергей Артём Максим Игорь Андрей Павел Никита Роман Константин Михаил Глеб Олег Тимур Кирилл'),
};

/**
 * Masculine forms that turn feminine by adding "а"; a surname declined in another way would come
 * out wrong for women.
 */
const SURNAMES = words(
  'Соколов Волков Морозов Лебедев Кузнецов Новиков Орлов Фёдоров Белов Громов Зайцев Ковалёв Никитин Ершов Тихонов ' +
    'Крылов Беляев Гусев Щербаков Калинин Медведев Романов Сафин Ильин Жуков Виноградов Давыдов Ефимов Рябов Шилов ' +
    'Панин Лазарев Михайлов Чернов Устинов Абрамов Королёв Логинов Наумов Осипов Прохоров Родионов Савельев Титов ' +
    'Фомин Харитонов Цветков Широков Юдин Яковлев Богданов Воронин Галкин Дроздов Елисеев Зуев Исаев Комаров Львов ' +
    'Мельников',
);

const GOALS: Readonly<Record<Gender, readonly string[]>> = {
  female: ['Снизить вес', 'Тонус и осанка', 'Вернуться в форму', 'Подтянуться без помощи', 'Сильные ноги и ягодицы'],
  male: ['Набрать массу', 'Пожать сотню', 'Здоровая спина', 'Убрать живот', 'Подготовка к полумарафону'],
};

const HEALTH_NOTES = [
  'Протрузия L5–S1: без осевой нагрузки в дни обострения',
  'Правое колено после артроскопии, без прыжков',
  'Повышенное давление: следить за дыханием, отдых подольше',
];

const TAGS = [[], ['утро'], [], ['по рекомендации'], ['вечер'], [], ['давно со мной']];

export function people(scene: Scene, nameShift: number): readonly Person[] {
  const persons: Person[] = [];
  for (let index = 0; index < scene.size.clients; index++) {
    // Position 25 gives 5, a ward; position 32 gives 12, past the end of the list, and falls back
    // to a regular.
    const kind = KINDS[index % ROUND] ?? 'regular';
    // The last one of a short list has nobody to train with.
    const isAlone = kind === 'pairOwner' && index === scene.size.clients - 1;
    // The previous person is the right owner only because partner stands directly after pairOwner
    // in the list of kinds, and ward directly after payer.
    const owner = kind === 'partner' || kind === 'ward' ? persons.at(-1) : undefined;
    persons.push(person(scene, index, isAlone ? 'regular' : kind, owner, nameShift));
  }
  return persons;
}

function person(scene: Scene, index: number, kind: PersonKind, owner: Person | undefined, nameShift: number): Person {
  const { chance } = scene;
  // Even positions and multiples of seven are women, which makes eight women and six men in every
  // fourteen.
  const gender = index % 2 === 0 || index % 7 === 0 ? 'female' : 'male';
  // Halving the position keeps the alternating genders from skipping every other name. Clients 6
  // and 7 are both women and share a first name, but not a surname.
  const firstName = inTurn(FIRST_NAMES[gender], Math.floor(index / 2) + nameShift);
  // A partner or ward uses the owner's position and so gets the same surname, in the form of his
  // or her own gender.
  const surname = inTurn(SURNAMES, (owner ? index - 1 : index) + nameShift) + (gender === 'female' ? 'а' : '');
  // Starting with the owner keeps a pair's history common from its first day.
  const from = owner?.from ?? firstDay(scene, index, kind);
  // The first six use the application whatever their kind; after them every third client does not,
  // nor does anyone who is gone.
  const usesApp = index < 6 || (index % 3 !== 0 && kind !== 'gone');
  // Gives true or undefined, never false.
  const on = (condition: boolean) => (usesApp && condition) || undefined;

  const card: Client = defined({
    id: chance.id('c'),
    name: `${firstName} ${surname}`,
    initials: firstName.charAt(0) + surname.charAt(0),
    color: inTurn(AVATAR_PALETTE, index),
    goal: inTurn(GOALS[gender], Math.floor(index / 2)),
    status: statusOf(kind, index),
    gender,
    // No operator has the code 000: a tap on a number calls nobody.
    phone: `+7 000 ${chance.between(100, 999)}-${pad2(chance.between(0, 99))}-${pad2(index)}`,
    birthDate: birthDate(scene, index, kind),
    sessionsLeft: 0,
    programId: null,
    payerClientId: kind === 'ward' ? owner?.card.id : undefined,
    guardianView: kind === 'ward' || undefined,
    joinedAt: scene.day(from),
    tags: inTurn(TAGS, index),
    healthNotes: index % 5 === 1 ? inTurn(HEALTH_NOTES, Math.floor(index / 5)) : undefined,
    healthNotesClientChangedAt: index === 1 ? scene.minutesAgo(900) : undefined,
    clientJoinedAt: usesApp && kind === 'newcomer' ? scene.minutesAgo(1500) : undefined,
    selfWorkouts: on(index % 2 === 0),
    clientEditSets: on(index % 4 === 0),
    clientEditExercises: on(index % 8 === 0),
    shopEnabled: on(!owner),
  });
  // A man gets 0.8 to 1.2 and a woman 0.44 to 0.66; workingWeight multiplies the program's weight
  // by it.
  const strength = ((gender === 'male' ? 1 : 0.55) * chance.between(80, 120)) / 100;
  return { card, kind, ownerId: (owner?.card ?? card).id, usesApp, from, until: lastDay(scene, kind), strength };
}

function firstDay({ chance, daysBack }: Scene, index: number, kind: PersonKind): number {
  // The limit keeps a newcomer inside a short history: with daysBack 7, a draw of 15 still gives
  // -7.
  if (kind === 'newcomer') return -Math.min(daysBack, chance.between(5, 20));
  // Three positions in four start with the history itself, the fourth up to a third of it later:
  // with daysBack 300, between -300 and -200.
  return -daysBack + (index % 4 === 3 ? chance.between(0, Math.floor(daysBack / 3)) : 0);
}

function lastDay({ daysBack, daysAhead }: Scene, kind: PersonKind): number {
  // With daysBack 7 the pause began 2 days ago; from 48 upwards it is 12 days.
  if (kind === 'paused') return -Math.ceil(Math.min(12, daysBack / 4));
  return kind === 'gone' ? -Math.ceil(Math.min(60, daysBack / 3)) : daysAhead;
}

function statusOf(kind: PersonKind, index: number): ClientStatus {
  // In the first round the one who left is archived, in later rounds finished, so a longer list
  // shows both states.
  if (kind === 'gone') return index < ROUND ? 'archived' : 'finished';
  return kind === 'paused' ? 'paused' : 'active';
}

/** One birthday is always near. */
function birthDate({ chance, day }: Scene, index: number, kind: PersonKind): string {
  // Picks a day still to come and takes its month and day, so the age below is the one he is about
  // to reach: a ward is 16 today and turns 17 on that day.
  const { year, month, day: dayOfMonth } = splitLocalDate(day(index === 4 ? 2 : chance.between(10, 350)));
  const age = kind === 'ward' ? 17 : chance.between(kind === 'payer' ? 40 : 23, 56);
  // February 29 becomes 28, since the year of birth need not be a leap year.
  return makeLocalDate(year - age, month, month === 2 ? Math.min(dayOfMonth, 28) : dayOfMonth);
}
