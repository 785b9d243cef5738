/*
 * Asks a new person whether he is a coach or a client before the sign-up form opens. Each card
 * reports its role through onChoose, and the parent keeps the choice; the link below leads back to
 * signing in.
 */
import type { SignUpRole } from '@/core/auth/authEndpoints';
import { Button } from '@/ui/controls/Button';
import { AuthHeading } from './AuthLayout';
import './RoleChoice.css';

/**
 * The Record type demands a picture for each SignUpRole, so a new role does not compile without
 * one.
 */
const ROLE_ILLUSTRATIONS: Record<SignUpRole, string> = {
  coach: '/roles/coach.svg',
  client: '/roles/client.svg',
};

/**
 * Sets the order of the cards. Unlike the pictures, this list is not checked for completeness: a
 * new role needs its entry added by hand.
 */
const CHOICES = [
  { role: 'coach', label: 'Я тренер' },
  { role: 'client', label: 'Я клиент' },
] as const;

interface RoleChoiceProps {
  readonly onChoose: (role: SignUpRole) => void;
  readonly onSignIn: () => void;
}

export function RoleChoice({ onChoose, onSignIn }: RoleChoiceProps) {
  return (
    <section className="auth-step stack" data-testid="auth-role-screen">
      <AuthHeading title="Кто вы?" subtitle="Выберите, чтобы создать аккаунт" />
      <div className="role-cards">
        {CHOICES.map(({ role, label }) => (
          <button
            key={role}
            type="button"
            className="role-card"
            data-testid={`auth-role-${role}`}
            onClick={() => onChoose(role)}
          >
            <img
              src={ROLE_ILLUSTRATIONS[role]}
              width={480}
              height={480}
              alt=""
              draggable={false}
              data-role-illustration={role}
              // Without a connection the label alone is the button, not a broken picture.
              onError={({ currentTarget }) => {
                // Set on the element itself; React is given no hidden prop here, so a later render
                // does not bring the picture back.
                currentTarget.hidden = true;
              }}
            />
            <span>{label}</span>
          </button>
        ))}
      </div>
      <div className="auth-step__links">
        <Button variant="link" data-testid="auth-toggle-mode" onClick={onSignIn}>
          Уже есть аккаунт? Войти
        </Button>
      </div>
    </section>
  );
}
