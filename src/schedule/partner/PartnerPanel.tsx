/*
 * Draws the coach's page for a work partner and picks its content from what is known so far.
 * Without a partner api it only tells that cloud storage is needed; with one, `LinkState` loads
 * the link and shows an error, a loading note, the invitation or the link itself. The retry
 * button, the poll and both child views go through the same `reload`, so a change made below comes
 * back by way of the hook and not through state kept here.
 */
import { useLiveRefresh } from '@/core/polling/useLiveRefresh';
import type { PartnerApi } from '@/persistence/services/partnerApi';
import { usePartnerApi } from '@/persistence/services/usePartnerApi';
import { usePartnerLink } from '@/persistence/services/usePartnerLink';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { BackButton } from '@/ui/dialogs/BackButton';
import { Page, PageHeader } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { PartnerInviteView } from './PartnerInviteView';
import { PartnerLinkView } from './PartnerLinkView';

export function PartnerPanel() {
  const partner = usePartnerApi();
  const { onBack } = useCoachNavigation();
  return (
    <Page narrow data-testid="partner-panel">
      <BackButton to="Профиль" data-testid="partner-back" onClick={() => onBack()} />
      <PageHeader title="Партнёр по работе" />
      {partner ? (
        <LinkState api={partner} />
      ) : (
        <p className="muted">Партнёр доступен, когда данные хранятся в облаке.</p>
      )}
    </Page>
  );
}

function LinkState({ api }: { readonly api: PartnerApi }) {
  const { link, failed, reload } = usePartnerLink(api);
  // The partner answers on his own device.
  useLiveRefresh(async () => {
    // The result of the reload is not waited for, so the poll hears true either way; a failure
    // shows itself through `failed`.
    reload();
    return true;
  });
  if (failed) {
    return (
      <Card variant="section" data-testid="partner-error">
        <div role="alert">
          <b>Не удалось загрузить</b>
          <p className="muted">Проверьте интернет и повторите</p>
        </div>
        <Button data-testid="partner-retry" onClick={reload}>
          Повторить
        </Button>
      </Card>
    );
  }
  if (link === undefined) {
    return (
      <p className="muted" role="status">
        Загружаю…
      </p>
    );
  }
  // Null is an answer, that there is no link, while undefined is still waiting for one. Hence the
  // strict comparisons.
  if (link === null) return <PartnerInviteView api={api} onInvited={reload} />;
  // A new id or status changes the key, so React mounts the view anew and drops the state it held
  // for the link as it was.
  return <PartnerLinkView key={`${link.id} ${link.status}`} api={api} link={link} onChanged={reload} />;
}
