/*
 * Builds the coach's profile screen from rows that navigate to another screen, open a settings
 * section, or raise the feedback sheet. The page component holds nothing but the open flag of that
 * sheet. The hero, the work rows and the partner row collect their own data, so the page passes
 * them no props. Work rows take summaries from the store and turn a missing one into a highlighted
 * warning in the row's note. The partner row depends on an API that may be absent, and then it
 * drops out of the list.
 */
import { useState } from 'react';
import { FeedbackSheet } from '@/help/feedback/FeedbackSheet';
import { partnerRowSubtitle } from '@/model/partner/partnerLinkTexts';
import { regulationSummary, workingHoursSummary } from '@/model/profile/workSummaries';
import { servicesSummary } from '@/model/services/priceList';
import { usePartnerApi } from '@/persistence/services/usePartnerApi';
import { usePartnerLink } from '@/persistence/services/usePartnerLink';
import { SignOutRow } from '@/settings/data/SignOutRow';
import { useAppSelector } from '@/state/store/storeHooks';
import { Card } from '@/ui/controls/Card';
import { LinkRow } from '@/ui/layout/LinkRow';
import { Page, SectionTitle } from '@/ui/layout/Page';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import { WorkoutSettingsRows } from '@/workouts/settings/WorkoutSettingsRows';
import { ProfileHero } from './ProfileHero';
import './CoachProfilePage.css';

/** The coach's own card, and the way to everything that is not daily work. */
export function CoachProfilePage() {
  // Two ways lead out of this page: onNavigate takes a screen name such as 'notes', while
  // onOpenSettings takes a section name such as 'main'. WorkRows and PartnerRow call the same hook
  // themselves.
  const { onNavigate, onOpenSettings } = useCoachNavigation();
  // The sheet stays rendered at the foot of the page and receives this flag as its open prop. It
  // has to be set back to false in onClose, or a later tap on the feedback row would change
  // nothing.
  const [feedbackOpen, setFeedbackOpen] = useState(false);
  return (
    <Page data-testid="profile-page">
      <h1 className="visually-hidden">Профиль</h1>
      <div className="page-columns">
        <div className="stack">
          <ProfileHero />
          <SectionTitle>Моя работа</SectionTitle>
          <Card variant="flat-list">
            <WorkRows />
            <PartnerRow />
            {/* Home leads there only while its block is shown. */}
            <LinkRow
              title="Заметки и задачи"
              note="Общие и о клиентах"
              icon="notes"
              tone="info"
              testId="profile-notes-row"
              onClick={() => onNavigate('notes')}
            />
          </Card>
        </div>

        <div className="stack">
          <SectionTitle>Тренировки</SectionTitle>
          <Card variant="flat-list">
            <LinkRow
              title="Мои тренировки"
              note="План, проведение и история"
              icon="dumbbell"
              tone="info"
              testId="profile-own-workouts-row"
              onClick={() => onNavigate('coachWorkouts')}
            />
            <LinkRow
              title="Упражнения"
              note="Библиотека и группы мышц"
              icon="exercises"
              tone="info"
              testId="profile-exercises-row"
              onClick={() => onNavigate('exercises')}
            />
            <LinkRow
              title="Программы"
              note="Дни и упражнения программ"
              icon="programs"
              tone="primary"
              testId="profile-programs-row"
              onClick={() => onNavigate('programs')}
            />
            <LinkRow
              title="Оборудование зала"
              note="Фото тренажёров для клиентов"
              icon="machine"
              tone="info"
              testId="profile-equipment-row"
              onClick={() => onNavigate('gymEquipment')}
            />
            <WorkoutSettingsRows />
          </Card>
          <Card variant="flat-list">
            <LinkRow
              title="Все настройки"
              note="Внешний вид и данные"
              icon="settings"
              tone="neutral"
              testId="profile-settings-row"
              onClick={() => onOpenSettings('main')}
            />
            <LinkRow
              title="Обратная связь"
              note="Написать разработчику"
              icon="message"
              tone="primary"
              testId="profile-feedback-btn"
              onClick={() => setFeedbackOpen(true)}
            />
          </Card>
          <Card variant="flat-list">
            <SignOutRow />
          </Card>
        </div>
      </div>
      <FeedbackSheet open={feedbackOpen} role="coach" onClose={() => setFeedbackOpen(false)} />
    </Page>
  );
}

/**
 * Returns a fragment, so its three rows become direct children of the flat-list card, next to the
 * partner and notes rows.
 */
function WorkRows() {
  const { onOpenSettings } = useCoachNavigation();
  // The summary is made inside the selector from two slices, services and their variants. The note
  // is chosen with ?? and the tone by truthiness, so a summary function has to report "nothing" as
  // null or undefined: an empty string would give a blank note in the warning tone.
  const services = useAppSelector((state) => servicesSummary(state.services, state.serviceVariants));
  // With no summary the row turns to the warning tone and says what follows from it: clients see
  // no free slots.
  const hours = useAppSelector((state) => workingHoursSummary(state.availabilityRules));
  const regulation = useAppSelector((state) => regulationSummary(state.regulation));
  return (
    <>
      <LinkRow
        title="Услуги и пакеты"
        note={services ?? <Warning>Нет услуг — добавьте прайс</Warning>}
        icon="package"
        tone={services ? 'primary' : 'warning'}
        testId="profile-services-row"
        onClick={() => onOpenSettings('services')}
      />
      <LinkRow
        title="Рабочие часы"
        note={hours ?? <Warning>Не заданы — клиенты не видят свободных окон</Warning>}
        icon="clock"
        tone={hours ? 'info' : 'warning'}
        testId="profile-hours-row"
        onClick={() => onOpenSettings('availability')}
      />
      <LinkRow
        title="Регламент"
        note={regulation ?? <Warning>Не настроен</Warning>}
        icon="shield"
        tone={regulation ? 'success' : 'warning'}
        testId="profile-regulation-row"
        onClick={() => onOpenSettings('regulation')}
      />
    </>
  );
}

/**
 * Stands among the work rows but may render nothing, so the card must read well without it.
 */
function PartnerRow() {
  const { onNavigate } = useCoachNavigation();
  const partner = usePartnerApi();
  // Called before the null check because React needs the same hooks in the same order on every
  // render. The hook therefore has to accept an absent partner.
  const { link } = usePartnerLink(partner);
  if (!partner) return null;
  // The same text is used in both cases and just its look differs. A pending link with direction
  // 'incoming' is wrapped in Warning, because it waits for this coach; a pending link in the other
  // direction stays plain.
  const text = partnerRowSubtitle(link);
  return (
    <LinkRow
      title="Партнёр по работе"
      note={link?.status === 'pending' && link.direction === 'incoming' ? <Warning>{text}</Warning> : text}
      icon="clients"
      tone="primary"
      testId="profile-partner-row"
      onClick={() => onNavigate('partner')}
    />
  );
}

/**
 * Takes a plain string and gives an inline span, so it fits wherever a row accepts a note. The
 * test id is shared: with neither services nor hours set, the page holds at least two such
 * elements.
 */
function Warning({ children }: { readonly children: string }) {
  return (
    <span className="profile-row-warn" data-testid="profile-row-warn">
      {children}
    </span>
  );
}
