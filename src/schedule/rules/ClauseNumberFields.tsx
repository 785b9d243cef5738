import { useState } from 'react';
import type { Regulation } from '@/model/records/regulation';
import type { ClauseCode } from '@/model/regulation/clauseCodes';
import { parseWholeNumberInput } from '@/model/regulation/clauseEditing';
import { NumberField } from '@/ui/forms/NumberField';
import { NUMBER_KINDS } from '@/ui/forms/numberText';

type ClauseNumber = 'clientPauseMaxDays' | 'clientPauseMaxTimesPerPackage' | 'packageExpiryGraceDays';

const FIELDS: Partial<Record<ClauseCode, readonly { field: ClauseNumber; label: string; testId: string }[]>> = {
  client_pause: [
    { field: 'clientPauseMaxDays', label: 'Дней паузы, не больше', testId: 'clause-client-pause-max-days' },
    {
      field: 'clientPauseMaxTimesPerPackage',
      label: 'Раз за пакет, не больше',
      testId: 'clause-client-pause-max-times',
    },
  ],
  package_expiry_grace: [
    { field: 'packageExpiryGraceDays', label: 'Дней после срока', testId: 'clause-package-expiry-grace-days' },
  ],
};

/** The numbers of a clause, for the coach's template and for one client; null for a clause that has none. */
export function clauseNumberFields(
  code: ClauseCode,
  values: Pick<Regulation, ClauseNumber>,
  onChange: (field: ClauseNumber, value: number | null) => void,
) {
  const fields = FIELDS[code];
  if (!fields) return null;
  return (
    <div className="form-row">
      {fields.map(({ field, ...marks }) => (
        <WholeNumberField key={field} {...marks} value={values[field]} onChange={(value) => onChange(field, value)} />
      ))}
    </div>
  );
}

interface WholeNumberFieldProps {
  readonly label: string;
  readonly testId: string;
  readonly value: number | null;
  readonly onChange: (value: number | null) => void;
}

/** Reports every edit at once. What was typed stands until the field is left; then it shows what counts. */
function WholeNumberField({ value, onChange, ...marks }: WholeNumberFieldProps) {
  const [typed, setTyped] = useState<string | null>(null);
  return (
    <NumberField
      {...marks}
      kind="count"
      size="sm"
      value={typed ?? String(value ?? '')}
      error={tooLargeText(typed ?? '')}
      onChange={(text) => {
        setTyped(text);
        if (!tooLargeText(text)) onChange(parseWholeNumberInput(text));
      }}
      onBlur={() => setTyped(null)}
    />
  );
}

/** The rules are saved with every key, so a number that the server would refuse must not get into them. */
export function tooLargeText(text: string): string | null {
  const { max } = NUMBER_KINDS.count;
  return (parseWholeNumberInput(text) ?? 0) > max ? `Не больше ${max}` : null;
}
