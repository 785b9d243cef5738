/*
 * Ends an auth form with the error of its last request and the submit button. While a request runs
 * the button is disabled and its label gives way to a waiting text; an earlier error stays until
 * the owner clears it.
 */
import { Button } from '@/ui/controls/Button';
import { Icon } from '@/ui/icons/Icon';
import './AuthLayout.css';

interface AuthSubmitProps {
  readonly label: string;
  readonly testId: string;
  readonly pending: boolean;
  /** Why the last request failed. */
  readonly error: string | null;
}

export function AuthSubmit({ label, testId, pending, error }: AuthSubmitProps) {
  return (
    <>
      {error && (
        <p className="auth-note auth-note--error" role="alert" data-testid="auth-error">
          <Icon name="warning" size={20} />
          {error}
        </p>
      )}
      <Button type="submit" size="lg" disabled={pending} data-testid={testId}>
        {pending ? 'Подождите…' : label}
      </Button>
    </>
  );
}
