import { Icon } from '@/ui/icons/Icon';
import { ExternalPageLink } from './ExternalPageLink';
import './PdConsentCheckbox.css';

interface PdConsentCheckboxProps {
  readonly checked: boolean;
  readonly disabled: boolean;
  readonly onChange: (checked: boolean) => void;
}

export function PdConsentCheckbox({ checked, disabled, onChange }: PdConsentCheckboxProps) {
  return (
    <label className="pd-consent">
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        data-testid="auth-consent"
        onChange={(event) => onChange(event.target.checked)}
      />
      {checked && <Icon name="check" size={18} />}
      <span>
        Даю согласие на обработку персональных данных, включая сведения о здоровье, на условиях{' '}
        <ExternalPageLink page="/consent.html">текста согласия</ExternalPageLink> и{' '}
        <ExternalPageLink page="/privacy.html">политики конфиденциальности</ExternalPageLink>
      </span>
    </label>
  );
}
