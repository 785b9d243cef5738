/*
 * Draws the client's profile as a column of cards and rows, most of which lead elsewhere through
 * navigation. A past coach is the exception: his history opens in place of the whole tab, chosen
 * by linkId, and closes back to it. The histories are loaded here rather than taken from data, and
 * the time of a copy made in this session is laid over the loaded list, so the row and the open
 * screen agree without another load. Optional blocks disappear when they have nothing to show.
 */
import { useCallback, useState } from 'react';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { useSubScreens } from '@/client-app/shell/useSubScreens';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { useLoaded } from '@/core/loading/useLoaded';
import { ExportRows } from '@/export/screen/ExportRows';
import { offeredFriendRule } from '@/model/client-app/rewardsView';
import { friendRewardShort } from '@/model/rewards/friendTexts';
import { listMyPastHistory } from '@/persistence/client/myPastHistory';
import { Card } from '@/ui/controls/Card';
import { IconButton } from '@/ui/controls/IconButton';
import { Icon } from '@/ui/icons/Icon';
import { LinkRow } from '@/ui/layout/LinkRow';
import { lazyBlock } from '@/ui/layout/lazyBlock';
import { Page, PageHeader, SectionTitle } from '@/ui/layout/Page';
import { CoachCard } from './CoachCard';
import { HealthNotesCard } from './HealthNotesCard';
import { IdentityCard } from './IdentityCard';
import { PastCoachRow } from './PastCoachRow';

/**
 * Loaded by a dynamic import, so this module doesn't pull in the history screen statically.
 */
const PastCoachScreen = lazyBlock(async () => (await import('./PastCoachScreen')).PastCoachScreen);

/** Who the client is, who his coach is, and the doors to all that is not a tab. */
export function ClientProfileTab({ data, updateData, navigation }: ClientScreenProps) {
  const { histories, markCopied } = usePastHistories();
  // Holds only the linkId, not the history itself, so the opened screen gets the current entry on
  // each render, a fresh historyCopiedAt included.
  const pastCoach = useSubScreens<string>();
  // Undefined when nothing is open, and also when the list has no such linkId; in both cases the
  // profile is shown.
  const openHistory = histories.find(({ linkId }) => linkId === pastCoach.view);
  const friendRule = offeredFriendRule(data.rewards);

  // This return has to stay below the hooks, since React needs them called in the same order on
  // every render. The tab itself stays mounted, so the loaded list and the copy times outlive a
  // visit to the history.
  if (openHistory) {
    return (
      <PastCoachScreen
        history={openHistory}
        gender={data.client.gender}
        onCopied={(at) => markCopied(openHistory.linkId, at)}
        onBack={pastCoach.back}
      />
    );
  }

  // Settings are reached from the page header, not from a row in the list.
  const settingsButton = (
    <IconButton aria-label="Настройки" data-testid="client-settings-btn" onClick={() => navigation.go('settings')}>
      <Icon name="settings" />
    </IconButton>
  );
  return (
    <Page data-testid="client-profile">
      <PageHeader title="Профиль" actions={settingsButton} />
      <IdentityCard data={data} updateData={updateData} />
      {friendRule && (
        <Card variant="flat-list">
          <LinkRow
            icon="userPlus"
            tone="success"
            title="Пригласить друга"
            note={friendRewardShort(friendRule)}
            testId="client-friends-row"
            onClick={() => navigation.go('friends')}
          />
        </Card>
      )}
      {histories.length > 0 && (
        <Card variant="flat-list">
          {histories.map((history) => (
            <PastCoachRow key={history.linkId} history={history} onOpen={() => pastCoach.open(history.linkId)} />
          ))}
        </Card>
      )}
      {data.wards.length > 0 && (
        <>
          <SectionTitle>Семья</SectionTitle>
          <Card variant="flat-list" data-testid="client-wards">
            {data.wards.map((ward) => (
              <LinkRow
                key={ward.id}
                icon="clients"
                tone="primary"
                title={ward.name}
                note="Тренировки и прогресс"
                testId="client-ward-row"
                onClick={() => navigation.go('ward', { ward })}
              />
            ))}
          </Card>
        </>
      )}
      <Card variant="flat-list">
        <LinkRow
          icon="chart"
          tone="info"
          title="Данные тела"
          testId="client-body-data-row"
          onClick={() => navigation.go('body')}
        />
      </Card>
      <ExportRows data={data} onOpenWorkbook={() => navigation.go('export')} />
      <HealthNotesCard data={data} updateData={updateData} />
      <SectionTitle>Поддержка</SectionTitle>
      <CoachCard data={data} navigation={navigation} />
      <Card variant="flat-list">
        <LinkRow
          icon="message"
          tone="success"
          title="Обратная связь"
          note="Написать разработчику"
          testId="client-profile-feedback-btn"
          onClick={navigation.openFeedback}
        />
      </Card>
    </Page>
  );
}

/** A list that can't be read is not shown. */
function usePastHistories() {
  const auth = useAuthSessionRef();
  // The default stands in both before the list arrives and when it can't be read, so the profile
  // never waits for it: the card with past coaches simply isn't drawn.
  const { value = [] } = useLoaded(useCallback(() => listMyPastHistory(auth.current), [auth]));
  // Copy times by linkId, noted since this tab was mounted. They win over the loaded ones: if a
  // history came with null and markCopied has put a time under its linkId, that time is what the
  // row and the screen receive.
  const [copiedAt, setCopiedAt] = useState<Readonly<Record<string, string>>>({});
  return {
    histories: value.map((history) => ({
      ...history,
      historyCopiedAt: copiedAt[history.linkId] ?? history.historyCopiedAt,
    })),
    // Built from the previous state, so marking one history keeps the marks of the others.
    markCopied: (linkId: string, at: string) => setCopiedAt((now) => ({ ...now, [linkId]: at })),
  };
}
