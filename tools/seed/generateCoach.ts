import { createEmptyAppState } from '@/model/document/emptyState';
import type { AppState } from '@/model/records/appState';
import type { LocalDate, TimeOfDay } from '@/model/records/values';
import { bodyData } from './document/bodyData';
import { createChance } from './document/chance';
import { chats } from './document/chats';
import { type ClientSide, clientSide } from './document/clientSide';
import { coachWorkouts } from './document/coachWorkouts';
import { desk } from './document/desk';
import { library } from './document/library';
import { moneyHistory } from './document/moneyHistory';
import { people } from './document/people';
import { priceList } from './document/priceList';
import { requests } from './document/requests';
import { createScene } from './document/scene';
import { timetable } from './document/timetable';
import { workoutLog } from './document/workoutLog';
import { type CoachSize, completeSize } from './sizes';

export interface CoachOptions extends Partial<CoachSize> {
  readonly today: LocalDate;
  /** Today's sessions that have ended by then are held, the others planned. Half past noon unless given. */
  readonly time?: TimeOfDay;
  /** Another seed gives other ids and another history. */
  readonly seed?: number;
  /** Another one gives the same history under other ids: two coaches in one database need it. */
  readonly idSeed?: number;
  /** His clients' names begin so far down the lists, to differ from another coach's. */
  readonly nameShift?: number;
}

export interface GeneratedCoach {
  readonly state: AppState;
  /** The clients who use the application: only they have sent messages, requests and claims. */
  readonly linkedClientIds: readonly string[];
  /** No part of the coach's document, but of the database. */
  readonly clientSide: ClientSide;
}

/** A believable coach's document. The same options, in the same time zone, give the same document. */
export function generateCoach(options: CoachOptions): GeneratedCoach {
  const size = completeSize(options);
  const chance = createChance(options.seed ?? 1, options.idSeed ?? 0);
  const scene = createScene(options.today, options.time ?? '12:30', size, chance);
  const { persons, ...shelves } = library(scene, people(scene, options.nameShift ?? 0));
  const { sessions, availabilityRules } = timetable(scene, persons, shelves.programs);
  const offer: AppState = { ...createEmptyAppState(), ...shelves, ...priceList(scene), availabilityRules };
  const traded: AppState = { ...offer, ...moneyHistory(scene, persons, sessions, offer) };
  const trained: AppState = { ...traded, ...workoutLog(scene, persons, traded) };
  const linked = persons.filter((person) => person.usesApp).map((person) => person.card);

  return {
    state: {
      ...trained,
      ...requests(scene, linked, trained),
      ...chats(scene, linked, trained),
      ...bodyData(scene, persons),
      ...desk(scene, trained),
      coachWorkouts: coachWorkouts(scene, trained),
    },
    linkedClientIds: linked.map((card) => card.id),
    clientSide: clientSide(scene, linked, trained),
  };
}
