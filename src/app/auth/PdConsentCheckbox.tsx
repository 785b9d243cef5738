/*
 * Asks for consent to the processing of personal data, with links to the two texts it refers to.
 * The tick is held by the parent form, and the links open through ExternalPageLink, so the form
 * stays in place.
 */
import { Checkbox } from '@/ui/forms/Checkbox';
import { ExternalPageLink } from './ExternalPageLink';

interface PdConsentCheckboxProps {
  readonly checked: boolean;
  readonly disabled: boolean;
  readonly onChange: (checked: boolean) => void;
}

export function PdConsentCheckbox({ checked, disabled, onChange }: PdConsentCheckboxProps) {
  return (
    <Checkbox checked={checked} disabled={disabled} testId="auth-consent" onChange={onChange}>
      Даю согласие на обработку персональных данных, включая сведения о здоровье, на условиях{' '}
      <ExternalPageLink page="/consent.html">текста согласия</ExternalPageLink> и{' '}
      <ExternalPageLink page="/privacy.html">политики конфиденциальности</ExternalPageLink>
    </Checkbox>
  );
}
