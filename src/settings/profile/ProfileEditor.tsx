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

const EMPTY_FORM: ProfileForm = {
  firstName: '',
  lastName: '',
  birthYear: '',
  gender: '',
  birthMonth: '',
  birthDay: '',
};

/** A group follows the server's answer, however late it comes, until the coach types in it. */
export function ProfileEditor({ card, onClose }: { readonly card: CoachCard; readonly onClose: () => void }) {
  const { email } = useAuthSession();
  const { showToast } = useToast();
  const [typedForm, setForm] = useState<ProfileForm>();
  const [typedAbout, setAbout] = useState<{ headline: string; motto: string }>();
  const [typedContacts, setContacts] = useState<{ telegram: string; phone: string }>();

  const form = typedForm ?? card.form ?? EMPTY_FORM;
  const about = typedAbout ?? { headline: card.shownAbout?.headline ?? '', motto: card.shownAbout?.motto ?? '' };
  const contacts = typedContacts ?? {
    telegram: card.contacts?.telegram ? `@${card.contacts.telegram}` : '',
    phone: card.contacts?.phone ? formatPhone(card.contacts.phone) : '',
  };
  const check = validateProfileFields(form, new Date().getFullYear());
  const problems: ProfileErrors = check.ok ? {} : check.errors;
  const telegram = normalizeTelegramUsername(contacts.telegram);
  const phone = normalizePhone(contacts.phone);

  async function save() {
    if (!check.ok) return;
    // Fields that are empty only because their load failed must not erase what the server has.
    await card.save(
      check.value,
      (typedContacts || card.contacts) && { telegram, phone },
      (typedAbout || card.about) && normalizeAbout(about),
    );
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
        <CoachProfileFields
          draft={form}
          problems={problems}
          idPrefix="profile-coach"
          onChange={(patch) => setForm({ ...form, ...patch })}
        />

        <h2>О себе</h2>
        <FormField label="Кто вы">
          <TextInput
            value={about.headline}
            maxLength={ABOUT_HEADLINE_MAX}
            placeholder="Персональный тренер"
            data-testid="profile-coach-headline-input"
            onChange={({ target }) => setAbout({ ...about, headline: target.value })}
          />
        </FormField>
        <FormField
          label="Девиз"
          helperText="Под вашим именем здесь и у клиентов в карточке «Ваш тренер». Можно оставить пустым."
        >
          <TextInput
            value={about.motto}
            maxLength={ABOUT_MOTTO_MAX}
            placeholder="Больше, чем просто тренировки"
            data-testid="profile-coach-motto-input"
            onChange={({ target }) => setAbout({ ...about, motto: target.value })}
          />
        </FormField>

        <h2>Связь для клиентов</h2>
        <FormField label="Telegram" problem={telegram === 'invalid' && 'Ник — латиница, цифры и «_», от 5 знаков'}>
          <TextInput
            value={contacts.telegram}
            placeholder="@ник"
            autoComplete="off"
            autoCapitalize="none"
            data-testid="profile-coach-telegram-input"
            onChange={({ target }) => setContacts({ ...contacts, telegram: target.value })}
          />
        </FormField>
        <FormField
          label="Телефон"
          problem={phone === 'invalid' && 'Номер с кодом страны, например +7 916 123-45-67'}
          helperText="Клиенты увидят у себя в «Профиле» кнопку «Связаться с тренером». Можно оставить пустым."
        >
          <TextInput
            type="tel"
            value={contacts.phone}
            placeholder="+7 900 000-00-00"
            data-testid="profile-coach-phone-input"
            onChange={({ target }) => setContacts({ ...contacts, phone: target.value })}
          />
        </FormField>
      </div>
    </Form>
  );
}
