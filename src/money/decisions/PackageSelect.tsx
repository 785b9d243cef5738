/*
 * A controlled select of packages, each shown with its remaining sessions and the name of the
 * client it belongs to. The caller owns the value and gets the new one through onChange, whether
 * it is a package id or the value of an extra option passed as children.
 */
import type { ReactNode } from 'react';
import { formatDecimalComma } from '@/core/text/numbers';
import type { Client } from '@/model/records/client';
import type { Contract } from '@/model/records/contract';
import { byId } from '@/model/slices/sliceIndex';
import { FormField } from '@/ui/forms/FormField';
import { Select } from '@/ui/forms/Select';

interface PackageSelectProps {
  /** Empty until something is chosen. */
  readonly value: string;
  readonly contracts: readonly Contract[];
  readonly clients: readonly Client[];
  readonly testId: string;
  readonly onChange: (value: string) => void;
  /** What he may choose besides a package. */
  readonly children?: ReactNode;
}

/** The package that held sessions are charged to, where the rules can't tell. */
export function PackageSelect({ value, contracts, clients, testId, onChange, children }: PackageSelectProps) {
  // The placeholder exists only while the value is empty and is disabled, so once something is
  // chosen the coach can switch but can't go back to nothing. Extra options stand before the
  // packages.
  return (
    <FormField label="Списать с">
      <Select fullWidth data-testid={testId} value={value} onChange={(event) => onChange(event.target.value)}>
        {!value && (
          <option value="" disabled>
            Выберите услугу
          </option>
        )}
        {children}
        {contracts.map(({ id, variantName, sessionsLeft, clientId }) => (
          <option key={id} value={id}>
            {variantName} · {formatDecimalComma(sessionsLeft)} ост. · {byId(clients).get(clientId)?.name}
          </option>
        ))}
      </Select>
    </FormField>
  );
}
