/*
 * Renders the form for a coach's code and, once the code is found, for the person who is joining.
 * One submit handler does two jobs: without a preview it has the code checked, with one it tests
 * name, gender and consent in that order and hands an Applicant to the parent. The code and its
 * verdict belong to the field prop. The personal entries live here, so they outlast a preview that
 * disappears while the code is being edited, and the parent learns of them only on a complete
 * submit.
 */
import { type FormEvent, useRef, useState } from 'react';
import { SEX_OPTIONS } from '@/model/profile/sexOptions';
import type { Gender } from '@/model/records/client';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { Checkbox } from '@/ui/forms/Checkbox';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { Callout } from '@/ui/notices/Callout';
import { CoachPreview } from './CoachPreview';
import { SHARING_CONSENT_TEXT } from './linkRequest';
import type { InviteCodeField } from './useInviteCode';

export interface Applicant {
  /**
   * Passed on as typed, outer spaces included; the form only makes sure that something is left
   * after trimming.
   */
  readonly name: string;
  readonly gender: Gender;
  /**
   * Stays false on a first link, because its checkbox is shown only when switching.
   */
  readonly takeHistory: boolean;
}

interface ConnectFieldsProps {
  readonly field: InviteCodeField;
  readonly switching: boolean;
  readonly linking: boolean;
  /** Why the link with this code was not made. */
  readonly failure: string | null;
  /** Called only when the code is known to be good and the consent is given. */
  readonly onSubmit: (applicant: Applicant) => void;
}

/**
 * Built once, as the test ids don't depend on state; the disabled flag is added on each render.
 */
const GENDER_CHOICES = SEX_OPTIONS.map((option) => ({ ...option, testId: `client-connect-gender-${option.value}` }));

/** First the code; once it is known whose it is, who is joining. */
export function ConnectFields({ field, switching, linking, failure, onSubmit }: ConnectFieldsProps) {
  const nameInput = useRef<HTMLInputElement>(null);
  const [name, setName] = useState('');
  const [gender, setGender] = useState<Gender | null>(null);
  const [consent, setConsent] = useState(false);
  const [takeHistory, setTakeHistory] = useState(false);
  // Names the first entry that stopped a submit. It is not reset, so each error text also tests
  // its own entry: after a refusal for 'gender' the message goes as soon as a gender is chosen.
  const [refused, setRefused] = useState<'name' | 'gender' | 'consent' | null>(null);
  // This one value decides which fields are shown, which button stands below them and what submit
  // does. Any verdict but 'found' makes it null.
  const preview = field.verdict?.kind === 'found' ? field.verdict.preview : null;
  const checking = field.verdict?.kind === 'checking';

  // Also runs when Enter is pressed in a field, so it can't rely on which button is visible.
  function submit(event: FormEvent) {
    event.preventDefault();
    // Without a found invite a submit means "check this code", and the personal fields are not
    // looked at.
    if (!preview) return field.check();
    // A name of two spaces trims to an empty text and is refused. Focus moves to the input so that
    // typing can go on there.
    if (!name.trim()) {
      nameInput.current?.focus();
      return setRefused('name');
    }
    // Null until a choice is made, so there is no default that could slip through. This test also
    // narrows the type for the Applicant below.
    if (!gender) return setRefused('gender');
    // The last gate before the parent is called: no link is asked for without the consent.
    if (!consent) return setRefused('consent');
    onSubmit({ name, gender, takeHistory });
  }

  // Tested against the present text, so the error disappears while he types and needs no extra
  // reset.
  const nameError = refused === 'name' && !name.trim();
  return (
    <form className="stack" noValidate onSubmit={submit}>
      <Card>
        <FormField label="Код или ссылка" error={codeError(field)}>
          <TextInput
            value={field.text}
            placeholder="Например, K7F2M9QRTX"
            autoCapitalize="characters"
            autoComplete="off"
            autoCorrect="off"
            spellCheck={false}
            disabled={linking}
            data-testid="client-connect-code"
            onChange={(event) => field.setText(event.target.value)}
            onBlur={() => field.setText(field.code)}
          />
        </FormField>
      </Card>
      {preview && (
        <>
          <CoachPreview
            coachName={preview.coachName}
            title={preview.coachName || 'Приглашение действительно'}
            note={preview.isPersonal ? 'Приглашение выписано лично для вас.' : 'Общая ссылка тренера.'}
            testId="client-connect-who"
          />
          <Card variant="section">
            <FormField
              label="Как вас зовут"
              error={nameError ? 'Укажите, как вас зовут — так вы будете подписаны в приложении.' : null}
            >
              <TextInput
                ref={nameInput}
                value={name}
                placeholder="Мария Иванова"
                autoComplete="name"
                disabled={linking}
                data-testid="client-connect-name"
                onChange={(event) => setName(event.target.value)}
              />
            </FormField>
            <FormField label="Пол" error={refused === 'gender' && !gender ? 'Укажите пол.' : null}>
              <SegmentedControl
                label="Пол"
                options={GENDER_CHOICES.map((choice) => ({ ...choice, disabled: linking }))}
                value={gender}
                onChange={setGender}
              />
            </FormField>
            <Checkbox checked={consent} disabled={linking} testId="client-connect-consent" onChange={setConsent}>
              {SHARING_CONSENT_TEXT}
            </Checkbox>
            {refused === 'consent' && !consent && (
              <p className="form-field__error" role="alert">
                Без согласия подключиться нельзя.
              </p>
            )}
            {switching && (
              <Checkbox
                checked={takeHistory}
                disabled={linking}
                testId="client-switch-take-history"
                onChange={setTakeHistory}
              >
                Передать новому тренеру мои травмы и заболевания, а также тренировки, замеры и анализы у прежнего
                тренера.
              </Checkbox>
            )}
          </Card>
        </>
      )}
      {field.verdict?.kind === 'unreachable' && (
        <Callout tone="danger">Не удалось проверить код. Проверьте связь и попробуйте снова.</Callout>
      )}
      {failure && <Callout tone="danger">{failure}</Callout>}
      {preview ? (
        <Button type="submit" size="lg" disabled={linking} data-testid="client-connect-submit">
          {linking ? 'Подключаю…' : switching ? 'Перейти к тренеру' : 'Подключиться'}
        </Button>
      ) : (
        <Button type="submit" size="lg" disabled={checking} data-testid="client-connect-check">
          {checking ? 'Проверяю…' : 'Проверить код'}
        </Button>
      )}
    </form>
  );
}

/**
 * Gives the texts for faults in the code itself. An unreachable server is not one of them, so the
 * form shows that as a callout and leaves the field unmarked.
 */
function codeError({ verdict }: InviteCodeField): string | null {
  if (verdict?.kind === 'malformed') return 'Код состоит из 10 символов. Проверьте, что скопировали его целиком.';
  // No verdict yet, a check under way and a found invite all end here without an error.
  if (verdict?.kind !== 'unknown') return null;
  return 'Такого приглашения нет. Возможно, оно уже использовано — попросите тренера прислать новое.';
}
