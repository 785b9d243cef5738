/*
 * Lets a client edit his phone, gender and birth date in a modal form, with an avatar picker on
 * top when the caller asks for one. The fields start from the client record held in the bundle,
 * and saving sends just the fields that differ from that starting point. Once the server call
 * resolves, the same changes are patched into the local bundle and the sheet closes.
 */
import { useState } from 'react';
import { useSaveTracker } from '@/client-app/data/saveTracker';
import type { BundleProps } from '@/client-app/shell/places';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useToday } from '@/core/dates/useClock';
import { patched } from '@/core/fields';
import { SEX_OPTIONS } from '@/model/profile/sexOptions';
import { AvatarPicker } from '@/people/avatars/AvatarPicker';
import { rpcSetMyCard } from '@/persistence/client/myCard';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { Modal } from '@/ui/dialogs/Modal';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';

interface MyCardSheetProps extends BundleProps {
  readonly open: boolean;
  readonly withPhoto: boolean;
  readonly onClose: () => void;
}

const PHONE_MAX_LENGTH = 32;
/**
 * Built once at module level, so the control gets the same array on every render. Each choice
 * keeps its option's fields and gains a test id made from its value.
 */
const SEX_CHOICES = SEX_OPTIONS.map((option) => ({ ...option, testId: `client-my-card-gender-${option.value}` }));

/** What the client tells his coach about himself. */
export function MyCardSheet(props: MyCardSheetProps) {
  return (
    <Modal open={props.open} title="Моя карточка" onClose={props.onClose}>
      <MyCardForm {...props} />
    </Modal>
  );
}

function MyCardForm({ data: { client }, updateData, withPhoto, onClose }: MyCardSheetProps) {
  // A ref and not a plain value: `save` reads `auth.current` when it runs, so it sends the session
  // of that moment.
  const auth = useAuthSessionRef();
  const today = useToday();
  const { track } = useSaveTracker();
  // What another device has entered since is not put back.
  const [opened] = useState(client);
  const [phone, setPhone] = useState(client.phone);
  // Null stands for "nothing chosen". `save` skips a null gender, so this form can set or change a
  // gender but never clear one.
  const [gender, setGender] = useState(client.gender ?? null);
  const [birthDate, setBirthDate] = useState(client.birthDate ?? '');

  // Compares with `opened`, not with the live `client`, so an untouched field stays out of the
  // call. With a phone left alone and the birth date 1990-05-01 emptied, `entered` is just `{
  // birthDate: '' }`. The phone is compared as typed and trimmed only for sending.
  async function save() {
    const entered = {
      ...(phone !== opened.phone && { phone: phone.trim() }),
      ...(gender && gender !== opened.gender && { gender }),
      ...(birthDate !== (opened.birthDate ?? '') && { birthDate }),
    };
    // Must come before the local update: if this rejects, the bundle stays as it was and the sheet
    // stays open.
    await track(() => rpcSetMyCard(entered, auth.current));
    // The call carries a cleared date as an empty string, while the local record gets `undefined`,
    // the form in which the fields above read a missing date.
    const shown = { ...entered, ...(entered.birthDate === '' && { birthDate: undefined }) };
    updateData((now) => ({ ...now, client: patched(now.client, shown) }));
    onClose();
  }

  return (
    <div className="stack" data-testid="client-my-card-sheet">
      {withPhoto && (
        <AvatarPicker
          userId={auth.current.userId}
          gender={gender}
          layout="tap"
          centered
          hint="Фотографию видит ваш тренер."
        />
      )}
      <Form
        submitLabel="Сохранить"
        busyLabel="Сохраняем…"
        submitTestId="client-my-card-save"
        failureText="Не удалось сохранить. Проверьте связь и попробуйте ещё раз."
        changed={gender !== (client.gender ?? null)}
        onSubmit={save}
      >
        <FormField label="Телефон">
          <TextInput
            type="tel"
            autoComplete="tel"
            maxLength={PHONE_MAX_LENGTH}
            placeholder="+7 900 000-00-00"
            value={phone}
            data-testid="client-my-card-phone"
            onChange={({ target }) => setPhone(target.value)}
          />
        </FormField>
        <FormField label="Пол">
          <SegmentedControl label="Пол" options={SEX_CHOICES} value={gender} onChange={setGender} />
        </FormField>
        <FormField label="Дата рождения">
          <TextInput
            type="date"
            max={today}
            value={birthDate}
            data-testid="client-my-card-birth-date"
            onChange={({ target }) => setBirthDate(target.value)}
          />
        </FormField>
      </Form>
    </div>
  );
}
