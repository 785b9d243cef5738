/**
 * Two labelled choices, their values kept as literal types.
 */
export const SEX_OPTIONS = [
  { value: 'female', label: 'Женский' },
  { value: 'male', label: 'Мужской' },
] as const;
