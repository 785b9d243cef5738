/*
 * Shows the coach's profile as an editable form and saves it through the card passed in. Server
 * values are not copied into state: the fields are rebuilt on each render from the card, with the
 * coach's typing laid on top. Validation and contact normalisation run on those merged values in
 * the same render, so the messages and the saved data have one source. Saving waits for the card,
 * then shows a toast and closes the editor.
 */
import { useState } from 'react';
import { useAuthSession } from '@/core/auth/authContext';
import { ABOUT_HEADLINE_MAX, ABOUT_MOTTO_MAX, normalizeAbout } from '@/model/profile/about';
import { formatPhone, normalizePhone, normalizeTelegramUsername } from '@/model/profile/contacts';
import { type ProfileErrors, type ProfileForm, validateProfileFields } from '@/model/profile/profileFields';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { useToast } from '@/ui/notices/ToastProvider';
import { CoachProfileFields } from './CoachProfileFields';
import type { CoachCard } from './useCoachCard';
import './ProfileHero.css';

/**
 * The lowest layer of the merged fields. While card.form is undefined these keys would otherwise
 * be missing and the inputs would have no text to show.
 */
const EMPTY_FORM: ProfileForm = {
  firstName: '',
  lastName: '',
  birthYear: '',
  gender: '',
  birthMonth: '',
  birthDay: '',
};

/**
 * Everything is kept as text, the way an input holds it. The four added fields are outside
 * ProfileForm because they are saved as contacts and about, not as part of the profile.
 */
type Fields = ProfileForm & { readonly [Field in 'headline' | 'motto' | 'telegram' | 'phone']: string };

/** A field follows the server's answer, however late it comes, until the coach types in it. */
export function ProfileEditor({ card, onClose }: { readonly card: CoachCard; readonly onClose: () => void }) {
  const { email } = useAuthSession();
  const { showToast } = useToast();
  // Holds just the keys the coach has touched. A cleared field stays here as an empty string,
  // which is not the same as a missing key: a motto cleared early remains cleared when the
  // server's motto arrives.
  const [typed, setTyped] = useState<Partial<Fields>>({});
  const type = (patch: Partial<Fields>) => setTyped((before) => ({ ...before, ...patch }));

  // Later entries win, so typed must come last. If the coach types a phone before the card has
  // loaded, typed is { phone }: the headline still takes the server's text and the phone keeps the
  // typed one. The '@' is added for display and goes back through normalizeTelegramUsername below.
  const fields: Fields = {
    ...EMPTY_FORM,
    ...card.form,
    headline: card.shownAbout?.headline ?? '',
    motto: card.shownAbout?.motto ?? '',
    telegram: card.contacts?.telegram ? `@${card.contacts.telegram}` : '',
    phone: card.contacts?.phone ? formatPhone(card.contacts.phone) : '',
    ...typed,
  };
  const check = validateProfileFields(fields, new Date().getFullYear());
  // Errors exist just on the failing branch of the result, so a passing check yields an empty
  // object.
  const problems: ProfileErrors = check.ok ? {} : check.errors;
  // The result may be the marker 'invalid' instead of a nick; the form compares against it to show
  // the message. The phone works the same way.
  const telegram = normalizeTelegramUsername(fields.telegram);
  const phone = normalizePhone(fields.phone);

  async function save() {
    if (!check.ok) return;
    // A rejected save skips the toast and onClose, so the editor stays open with the typed text
    // intact.
    await card.save(check.value, { telegram, phone }, normalizeAbout(fields));
    showToast('Анкета сохранена');
    onClose();
  }

  return (
    <Form
      testId="profile-coach-profile"
      submitLabel="Сохранить"
      submitTestId="profile-coach-name-save"
      onSubmit={save}
      onCancel={onClose}
    >
      <p className="profile-editor__account small muted">
        Вход: <span data-testid="settings-account-email">{email}</span>
      </p>
      <div className="profile-editor__fields stack">
        <CoachProfileFields draft={fields} problems={problems} idPrefix="profile-coach" onChange={type} />

        <h2>О себе</h2>
        <FormField label="Кто вы">
          <TextInput
            value={fields.headline}
            maxLength={ABOUT_HEADLINE_MAX}
            placeholder="Персональный тренер"
            data-testid="profile-coach-headline-input"
            onChange={({ target }) => type({ headline: target.value })}
          />
        </FormField>
        <FormField
          label="Девиз"
          helperText="Под вашим именем здесь и у клиентов в карточке «Ваш тренер». Можно оставить пустым."
        >
          <TextInput
            value={fields.motto}
            maxLength={ABOUT_MOTTO_MAX}
            placeholder="Больше, чем просто тренировки"
            data-testid="profile-coach-motto-input"
            onChange={({ target }) => type({ motto: target.value })}
          />
        </FormField>

        <h2>Связь для клиентов</h2>
        <FormField label="Telegram" problem={telegram === 'invalid' && 'Ник — латиница, цифры и «_», от 5 знаков'}>
          <TextInput
            value={fields.telegram}
            placeholder="@ник"
            autoComplete="off"
            autoCapitalize="none"
            data-testid="profile-coach-telegram-input"
            onChange={({ target }) => type({ telegram: target.value })}
          />
        </FormField>
        <FormField
          label="Телефон"
          problem={phone === 'invalid' && 'Номер с кодом страны, например +7 916 123-45-67'}
          helperText="Клиенты увидят у себя в «Профиле» кнопку «Связаться с тренером». Можно оставить пустым."
        >
          <TextInput
            type="tel"
            value={fields.phone}
            placeholder="+7 900 000-00-00"
            data-testid="profile-coach-phone-input"
            onChange={({ target }) => type({ phone: target.value })}
          />
        </FormField>
      </div>
    </Form>
  );
}
