/*
 * Shows the link with a partner in one of three forms: an incoming invitation to answer, an
 * outgoing one to withdraw, or a standing link with its settings. Accepting, declining,
 * withdrawing and ending all pass through one function, which saves, reports the outcome and asks
 * the parent to read the state again. The switch for client names saves on its own and changes
 * ahead of the answer. Controls are disabled while a save runs and after an answer has gone
 * through.
 */
import { useState } from 'react';
import { PartnerLinkError, partnerErrorText } from '@/model/partner/partnerErrors';
import { firstNameOf } from '@/model/profile/personName';
import type { PartnerLink } from '@/model/records/partner';
import type { PartnerApi } from '@/persistence/services/partnerApi';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { useConfirm } from '@/ui/dialogs/useConfirm';
import { useSaving } from '@/ui/forms/useSaving';
import { SectionTitle } from '@/ui/layout/Page';
import { Callout } from '@/ui/notices/Callout';
import { useToast } from '@/ui/notices/ToastProvider';
import { PartnerLinkRow } from './PartnerLinkRow';

interface PartnerLinkViewProps {
  readonly api: PartnerApi;
  readonly link: PartnerLink;
  /**
   * Asks the parent to read the link again. It is called after failures of an answer too, since a
   * refusal can mean that the link has already changed.
   */
  readonly onChanged: () => void;
}

/** An invitation that waits, or a link that stands. */
export function PartnerLinkView({ api, link, onChanged }: PartnerLinkViewProps) {
  const { showToast } = useToast();
  const { ask, dialog } = useConfirm();
  // One saving state serves all the actions of this view, so an error from any of them appears in
  // the same error line.
  const { saving, error, save } = useSaving(partnerErrorText);
  // An answered link stays in sight until the new state has been read.
  const [answered, setAnswered] = useState(false);
  // Starts from the link and is then changed by the switch, so that it moves at once instead of
  // waiting for the server.
  const [showsNames, setShowsNames] = useState(link.myShowsNames);
  // The second half covers the gap between a successful save and the arrival of the new link.
  // Without it the coach could answer the same invitation twice.
  const busy = saving || answered;
  const firstName = firstNameOf(link.partnerName);

  // Runs an action that changes or ends the link. On success the controls are locked first, then
  // the toast appears and the parent reloads. On failure the controls come back, and the reload is
  // requested from inside the attempt.
  async function act(work: () => Promise<void>, doneText: string) {
    const attempt = () =>
      work().catch((failure: unknown) => {
        // The partner was faster, and this view is about to go with the reason on it.
        if (failure instanceof PartnerLinkError && failure.hint) showToast(partnerErrorText(failure), 'error');
        // Needed on this path as well, because the code after a failed save returns without
        // reaching the other call.
        onChanged();
        // Thrown again so that save sees the failure. If it were swallowed here, the attempt would
        // count as done and the success toast would follow.
        throw failure;
      });
    if (!(await save(attempt))) return;
    setAnswered(true);
    showToast(doneText);
    onChanged();
  }

  // The switch shows the new value first and goes back if the save fails: turned from off to on
  // and refused, it returns to off. The parent is not told, as the link itself stands.
  async function switchNames(show: boolean) {
    setShowsNames(show);
    // Restoring the opposite of show is enough, since the switch is disabled while a save is
    // running and cannot be moved in between.
    if (!(await save(() => api.setShowNames(show)))) setShowsNames(!show);
  }

  const errorLine = error && (
    <Callout tone="danger" testId="partner-action-error">
      {error}
    </Callout>
  );

  // Only the receiving side can accept or decline. Both buttons send the same request with a
  // different flag, and the link id says which invitation is meant.
  if (link.status === 'pending' && link.direction === 'incoming') {
    return (
      <Card variant="section" data-testid="partner-incoming">
        <PartnerLinkRow link={link} badge={<Badge variant="accent">Приглашение</Badge>} />
        {errorLine}
        <div className="form-row">
          <Button
            disabled={busy}
            data-testid="partner-accept"
            onClick={() => act(() => api.respond(link.id, true), `Связь установлена: ${link.partnerName}`)}
          >
            Принять
          </Button>
          <Button
            variant="secondary"
            disabled={busy}
            data-testid="partner-decline"
            onClick={() => act(() => api.respond(link.id, false), 'Приглашение отклонено')}
          >
            Отклонить
          </Button>
        </div>
      </Card>
    );
  }

  // Incoming invitations have returned above, so what is still pending here was sent by this coach
  // and can only be withdrawn. It uses the same api.end call as breaking a standing link.
  if (link.status === 'pending') {
    return (
      <Card variant="section" data-testid="partner-outgoing">
        <PartnerLinkRow link={link} badge={<Badge>Ждём ответа</Badge>} />
        {errorLine}
        <Button
          variant="secondary"
          disabled={busy}
          data-testid="partner-withdraw"
          onClick={() => act(() => api.end(link.id), 'Приглашение отозвано')}
        >
          Отозвать приглашение
        </Button>
      </Card>
    );
  }

  // Opens the question and does nothing else, so the link is untouched unless the coach confirms.
  // It may be declared after the early returns because it is a plain function, while the hooks
  // must stay above them.
  function askToEnd() {
    ask({
      variant: 'danger',
      title: 'Разорвать связь?',
      message: `Вы и ${link.partnerName} перестанете видеть расписание друг друга. Общие «недоступно» останутся у каждого своими. Связаться снова можно новым приглашением.`,
      confirmLabel: 'Разорвать',
      onConfirm: () => act(() => api.end(link.id), 'Связь разорвана'),
    });
  }

  return (
    <>
      <Card variant="flat-list" data-testid="partner-active">
        <PartnerLinkRow link={link} badge={<Badge variant="success">Связаны</Badge>} />
      </Card>

      <SectionTitle>Что видит {firstName}</SectionTitle>
      <Card variant="flat-list">
        <ListRow trailing={<Badge>Всегда</Badge>}>
          <RowText title="Когда вы заняты" note="Время тренировок и мероприятий" />
        </ListRow>
        <SwitchRow
          title="Имена клиентов"
          note={showsNames ? `${firstName} видит, с кем вы тренируетесь` : `${firstName} видит только «Занят»`}
          words="yesNo"
          on={showsNames}
          disabled={busy}
          switchTestId="partner-names-toggle"
          onChange={switchNames}
        />
      </Card>
      {errorLine}

      <SectionTitle>Что видите вы</SectionTitle>
      <Card variant="flat-list">
        <ListRow
          trailing={
            <Badge variant={link.partnerShowsNames ? 'success' : 'neutral'} testId="partner-their-names">
              {link.partnerShowsNames ? 'Да' : 'Нет'}
            </Badge>
          }
        >
          <RowText title="Имена клиентов партнёра" note={`Включает ${firstName} у себя`} />
        </ListRow>
      </Card>

      <Card variant="section">
        <Button variant="danger" disabled={busy} data-testid="partner-end" onClick={askToEnd}>
          Разорвать связь
        </Button>
        <p className="small muted">Расписание пропадёт у обоих сразу. Ваши клиенты, тренировки и деньги не меняются.</p>
      </Card>
      {dialog}
    </>
  );
}
