import { type FormEvent, useState } from 'react';
import { useAuthActions } from '@/core/auth/authContext';
import {
  type Profile,
  type ProfileErrors,
  type ProfileForm,
  validateProfileFields,
} from '@/model/profile/profileFields';
import { CoachProfileFields } from '@/settings/profile/CoachProfileFields';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { useSaving } from '@/ui/forms/useSaving';
import { SignOutLink, StepPage } from '@/ui/layout/StepPage';
import { Callout } from '@/ui/notices/Callout';

interface CoachAboutFormProps {
  readonly initial: ProfileForm;
  readonly onSave: (profile: Profile) => Promise<void>;
}

export function CoachAboutForm({ initial, onSave }: CoachAboutFormProps) {
  const { signOut } = useAuthActions();
  const [draft, setDraft] = useState(initial);
  const [errors, setErrors] = useState<ProfileErrors>({});
  const { saving, error, setError, save } = useSaving();

  function edit(patch: Partial<ProfileForm>) {
    setDraft((now) => ({ ...now, ...patch }));
    setErrors({});
    setError(null);
  }

  function submit(event: FormEvent) {
    event.preventDefault();
    const check = validateProfileFields(draft, new Date().getFullYear());
    setErrors(check.ok ? {} : check.errors);
    if (check.ok) void save(() => onSave(check.value));
  }

  return (
    <StepPage
      icon="profile"
      title="Расскажите о себе"
      lead="Под этим именем вас увидят клиенты."
      links={<SignOutLink onClick={signOut} />}
    >
      <form className="stack" noValidate data-testid="coach-about-form" onSubmit={submit}>
        <Card>
          <CoachProfileFields draft={draft} errors={errors} disabled={saving} idPrefix="coach-about" onChange={edit} />
        </Card>
        {error && <Callout tone="danger">{error}</Callout>}
        <Button type="submit" size="lg" disabled={saving} data-testid="coach-about-submit">
          {saving ? 'Сохраняю…' : 'Продолжить'}
        </Button>
      </form>
    </StepPage>
  );
}
