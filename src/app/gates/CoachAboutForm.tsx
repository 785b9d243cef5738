/*
 * Shows the profile form to a coach and hands the profile on once it is valid. The draft lives
 * here and is validated on each render; the same result feeds the messages at the fields and
 * decides whether submitting calls onSave. An invalid draft makes submitting do nothing.
 */
import { useState } from 'react';
import { useAuthActions } from '@/core/auth/authContext';
import { type Profile, type ProfileForm, validateProfileFields } from '@/model/profile/profileFields';
import { CoachProfileFields } from '@/settings/profile/CoachProfileFields';
import { Card } from '@/ui/controls/Card';
import { Form } from '@/ui/forms/Form';
import { SignOutLink, StepPage } from '@/ui/layout/StepPage';

interface CoachAboutFormProps {
  readonly initial: ProfileForm;
  readonly onSave: (profile: Profile) => Promise<void>;
}

export function CoachAboutForm({ initial, onSave }: CoachAboutFormProps) {
  const { signOut } = useAuthActions();
  // The initial value is taken once, on mounting. A later change of the prop doesn't overwrite
  // what he has typed.
  const [draft, setDraft] = useState(initial);
  // The current year is passed in, so the check itself needn't read the clock.
  const check = validateProfileFields(draft, new Date().getFullYear());
  return (
    <StepPage
      icon="profile"
      title="Расскажите о себе"
      lead="Под этим именем вас увидят клиенты."
      links={<SignOutLink onClick={signOut} />}
    >
      <Form
        inline
        testId="coach-about-form"
        submitLabel="Продолжить"
        submitTestId="coach-about-submit"
        onSubmit={() => check.ok && onSave(check.value)}
      >
        <Card>
          <CoachProfileFields
            draft={draft}
            problems={check.ok ? {} : check.errors}
            idPrefix="coach-about"
            onChange={(patch) => setDraft({ ...draft, ...patch })}
          />
        </Card>
      </Form>
    </StepPage>
  );
}
