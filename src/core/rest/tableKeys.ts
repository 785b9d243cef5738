type KeysByTable = Readonly<Partial<Record<string, readonly string[]>>>;

/** The columns that tell two upserted rows apart, where that is not `id`. */
export const UPSERT_KEYS_BY_TABLE: KeysByTable = {
  attention_snooze: ['coach_id', 'item_id'],
  body_composition_goals: ['key'],
  client_exercise_setups: ['client_id', 'exercise_id'],
  client_policy_overrides: ['coach_id', 'client_id'],
  client_regulation_versions: ['coach_id', 'client_id'],
  coach_month_goals: ['coach_id', 'month'],
  coach_workout_settings: ['coach_id'],
  exercise_goals: ['key'],
  trainer_regulation: ['coach_id'],
};

/** The columns that make the order of a paged read complete, where that is not `id`. */
export const TABLE_PRIMARY_KEYS: KeysByTable = {
  ...UPSERT_KEYS_BY_TABLE,
  client_regulation_versions: ['coach_id', 'client_id', 'version'],
  coach_invites: ['code'],
};
