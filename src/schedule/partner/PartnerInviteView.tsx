/*
 * Lets a coach without a partner give out a code or enter the one received. The own code is loaded
 * on mounting and can be shared through the device's share sheet, with the clipboard as the second
 * choice and reading it aloud as the last. A typed code is normalized on each render, and that
 * result both drives the hint under the field and is what gets sent. After a successful invitation
 * the parent is told, so that it can move on.
 */
import { useState } from 'react';
import { useLoaded } from '@/core/loading/useLoaded';
import { copyText } from '@/core/text/copyText';
import { normalizePartnerCode, partnerShareText } from '@/model/partner/partnerCode';
import { partnerErrorText } from '@/model/partner/partnerErrors';
import type { PartnerApi } from '@/persistence/services/partnerApi';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { Form } from '@/ui/forms/Form';
import { FormField } from '@/ui/forms/FormField';
import { TextInput } from '@/ui/forms/TextInput';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useToast } from '@/ui/notices/ToastProvider';
import './PartnerInviteView.css';

interface PartnerInviteViewProps {
  readonly api: PartnerApi;
  /**
   * Called after the server has accepted the invitation, not when the form is submitted.
   */
  readonly onInvited: () => void;
}

/** Without a partner: the coach's own code to give, and a field for another's. */
export function PartnerInviteView({ api, onInvited }: PartnerInviteViewProps) {
  const { showToast } = useToast();
  // While loading there is no code and the card shows an ellipsis. A failure turns it into a dash
  // with an error line, and the share button stays disabled in both cases.
  const { value: myCode, failed } = useLoaded(api.myCode);
  const [typed, setTyped] = useState('');
  // Falsy until the input can be read as a code, which is what brings up the hint on the field.
  // The raw text stays in the input, so typing is not rewritten under the cursor.
  const code = normalizePartnerCode(typed);

  // Tries the share sheet first and copies only if that returned false. A coach who dismisses the
  // sheet therefore gets neither a copied text nor a toast.
  async function share(text: string) {
    if (await offerToShare(text)) return;
    if (await copyText(text)) showToast('Текст с кодом скопирован');
    else showToast('Скопировать не удалось — продиктуйте код с экрана', 'error');
  }

  // A rejected request leaves this function before the field is cleared, so the code can be
  // corrected and sent again. The form words the failure through partnerErrorText.
  async function invite() {
    // Narrows the code for the call below and keeps an unreadable one from reaching the api.
    if (!code) return;
    await api.invite(code);
    setTyped('');
    showToast('Приглашение отправлено');
    onInvited();
  }

  return (
    <>
      <SectionCard icon="link" title="Видеть расписание друг друга">
        <p className="muted">
          Вы с партнёром видите, когда каждый занят. Связь — только с согласия обоих, разорвать её можно в любой момент.
          Клиенты и деньги у каждого остаются свои.
        </p>
      </SectionCard>
      <Card variant="section" className="partner-code" data-testid="partner-code-card">
        <p className="small muted">Ваш код</p>
        <p className="partner-code__letters" data-testid="partner-code">
          {myCode ?? (failed ? '—' : '…')}
        </p>
        {failed && <p className="error-text">Код не загрузился. Откройте экран ещё раз.</p>}
        <Button
          variant="secondary"
          disabled={!myCode}
          data-testid="partner-share"
          onClick={() => myCode && share(partnerShareText(myCode))}
        >
          Поделиться кодом
        </Button>
      </Card>
      <SectionCard title="Есть код партнёра?" testId="partner-invite-card">
        <Form
          inline
          submitLabel="Пригласить"
          busyLabel="Отправляю…"
          submitTestId="partner-invite"
          failureText={partnerErrorText}
          onSubmit={invite}
        >
          <p className="small muted">Партнёр получит приглашение и ответит в своём приложении.</p>
          <FormField label="Код партнёра" hideLabel problem={!code && 'Код — 10 знаков, например 7K3M9QX2TB'}>
            <TextInput
              placeholder="Код партнёра"
              autoCapitalize="characters"
              autoComplete="off"
              spellCheck={false}
              value={typed}
              data-testid="partner-code-input"
              onChange={({ target }) => setTyped(target.value)}
            />
          </FormField>
        </Form>
      </SectionCard>
    </>
  );
}

/** False when the device has no share sheet, or it failed. A sheet that the coach closed has done its work. */
async function offerToShare(text: string): Promise<boolean> {
  // On a device without navigator.share the call itself throws a TypeError, so the catch covers a
  // missing feature as well as a failed one and no separate check is needed.
  try {
    await navigator.share({ text });
    return true;
  } catch (error) {
    // The Web Share API rejects with an AbortError when the sheet is dismissed. That counts as
    // handled, and any other error sends the caller to the clipboard.
    return error instanceof DOMException && error.name === 'AbortError';
  }
}
