/*
 * Tells a newly registered person to follow the link in the letter and then sign in. The page does
 * not watch for the confirmation: it stays until onBack takes the person to the sign-in form.
 */
import { Button } from '@/ui/controls/Button';
import { AuthHeading } from './AuthLayout';

export function ConfirmEmailNotice({ email, onBack }: { readonly email: string; readonly onBack: () => void }) {
  return (
    <section className="auth-step stack stack--loose" data-testid="auth-pending-screen">
      <div className="stack">
        <AuthHeading title="Проверьте почту" />
        <p className="auth-step__text">
          Мы отправили письмо для подтверждения регистрации на <b>{email}</b>. Перейдите по ссылке из письма, затем
          войдите.
        </p>
      </div>
      <Button size="lg" data-testid="auth-back-to-signin" onClick={onBack}>
        Перейти ко входу
      </Button>
    </section>
  );
}
