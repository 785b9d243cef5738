/*
 * Offers the session types of a service as a select whose callback receives a checked type instead
 * of a DOM event.
 */
import type { ComponentProps } from 'react';
import { isOneOf } from '@/core/narrow';
import { SERVICE_SESSION_TYPES, type ServiceSessionType } from '@/model/records/service';
import { SESSION_TYPE_LABELS } from '@/model/sessions/sessionTypeLabels';
import { Select } from '@/ui/forms/Select';

interface SessionTypeSelectProps extends Omit<ComponentProps<typeof Select>, 'value' | 'onChange'> {
  readonly value: ServiceSessionType;
  readonly onChange: (type: ServiceSessionType) => void;
}

/**
 * The DOM hands over a plain string, so `isOneOf` narrows it first; a string outside the list
 * makes no call. `value` reaches the select within `rest`.
 */
export function SessionTypeSelect({ onChange, ...rest }: SessionTypeSelectProps) {
  return (
    <Select {...rest} onChange={({ target: { value } }) => isOneOf(SERVICE_SESSION_TYPES, value) && onChange(value)}>
      {SERVICE_SESSION_TYPES.map((type) => (
        <option key={type} value={type}>
          {SESSION_TYPE_LABELS[type]}
        </option>
      ))}
    </Select>
  );
}
