/*
 * Defines the voice commands, reads one out of a value of unknown shape, and decides which may run
 * without a confirmation. readVoiceCommand is the way in: it returns a request for clarification,
 * a typed order built by readOrder, or null. shouldAutoExecute then needs only the order's type
 * and the place where it was spoken.
 */
import { isFiniteNumber, isKeyOf, isRecord, textOrNull } from '@/core/narrow';

/**
 * The keys are also the list of accepted query fields, here and in TODAY_QUERY_LABELS. A key added
 * here passes readOrder at once, and clientQueryAnswer would reply to it with the balance until it
 * gets a branch of its own.
 */
export const CLIENT_QUERY_LABELS = {
  sessions_left: 'Остаток занятий',
  balance: 'Баланс',
  last_session: 'Последняя тренировка',
} as const;

export const TODAY_QUERY_LABELS = { schedule: 'Расписание', count: 'Количество', next: 'Следующий клиент' } as const;

export type VoiceOrder =
  | {
      readonly type: 'ADD_WORKOUT_SET';
      readonly exerciseName: string;
      /** Null for the body's own weight. */
      readonly weightKg: number | null;
      readonly reps: number | null;
    }
  | { readonly type: 'NAVIGATE_CLIENT'; readonly clientName: string }
  | {
      readonly type: 'QUERY_CLIENT';
      readonly clientName: string;
      readonly queryField: keyof typeof CLIENT_QUERY_LABELS;
    }
  | { readonly type: 'QUERY_TODAY'; readonly queryField: keyof typeof TODAY_QUERY_LABELS }
  /** Without a name, the day's next session is meant. */
  | { readonly type: 'START_SESSION'; readonly clientName: string }
  | { readonly type: 'CONTINUE_WORKOUT' | 'END_SESSION' }
  | {
      readonly type: 'CREATE_SESSION';
      readonly clientName: string;
      readonly date: string;
      readonly time: string | null;
    };

export type SettledCommand = VoiceOrder & { readonly needsClarification: false; readonly confidence: number };

/** A command that the server could not settle is never carried out. */
export type VoiceCommand =
  SettledCommand | { readonly needsClarification: true; readonly clarificationReason: string | null };

/** What changes the coach's records or starts something waits for his confirmation. */
const VOICE_EXECUTION_POLICIES: Readonly<Record<VoiceOrder['type'], 'auto' | 'confirm'>> = {
  ADD_WORKOUT_SET: 'confirm',
  NAVIGATE_CLIENT: 'auto',
  QUERY_CLIENT: 'auto',
  QUERY_TODAY: 'auto',
  START_SESSION: 'confirm',
  CONTINUE_WORKOUT: 'auto',
  END_SESSION: 'confirm',
  CREATE_SESSION: 'confirm',
};

export function shouldAutoExecute(type: VoiceOrder['type'], context: 'general' | 'workout'): boolean {
  // During a workout the policy table is not consulted: a set is added at once although the table
  // says 'confirm', and NAVIGATE_CLIENT, 'auto' elsewhere, is not.
  return context === 'workout' ? type === 'ADD_WORKOUT_SET' : VOICE_EXECUTION_POLICIES[type] === 'auto';
}

/** Null for what is none of the known commands. */
export function readVoiceCommand(value: unknown): VoiceCommand | null {
  if (!isRecord(value)) return null;
  // Checked before the type is read, so a request for clarification gets through even with an
  // unknown type or none.
  if (value['needsClarification'] === true) {
    return { needsClarification: true, clarificationReason: textOrNull(value['clarificationReason']) };
  }
  const order = readOrder(value);
  // A confidence that is missing or not a finite number counts as 0.
  return order && { ...order, needsClarification: false, confidence: numberOrNull(value['confidence']) ?? 0 };
}

function readOrder(fields: Record<string, unknown>): VoiceOrder | null {
  const { type, queryField } = fields;
  // A missing text becomes '' and does not reject the order, so whoever carries it out must expect
  // empty names.
  const text = (name: string) => textOrNull(fields[name]) ?? '';
  const clientName = text('clientName');
  switch (type) {
    case 'ADD_WORKOUT_SET':
      return {
        type,
        exerciseName: text('exerciseName'),
        weightKg: numberOrNull(fields['weightKg']),
        reps: numberOrNull(fields['reps']),
      };
    case 'NAVIGATE_CLIENT':
    case 'START_SESSION':
      return { type, clientName };
    case 'QUERY_CLIENT':
      // An unknown field rejects the whole command; there is no default question.
      return isKeyOf(CLIENT_QUERY_LABELS, queryField) ? { type, clientName, queryField } : null;
    case 'QUERY_TODAY':
      return isKeyOf(TODAY_QUERY_LABELS, queryField) ? { type, queryField } : null;
    case 'CONTINUE_WORKOUT':
    case 'END_SESSION':
      return { type };
    case 'CREATE_SESSION':
      // An empty time goes back to null, while a missing date stays ''.
      return { type, clientName, date: text('date'), time: text('time') || null };
    default:
      return null;
  }
}

function numberOrNull(value: unknown): number | null {
  return isFiniteNumber(value) ? value : null;
}
