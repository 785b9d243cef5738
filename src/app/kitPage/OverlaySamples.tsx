/*
 * Demonstrates what lies over a page or stands in for its content: a sheet, a form, a
 * confirmation, a sub-screen, an empty state, skeletons and notices. The page's component holds
 * three independent pieces of state, for the sub-screen, the open dialog and the confirmation, and
 * the buttons only switch these. The notices keep their own state in a separate component. Nothing
 * is stored or deleted, so each path can be repeated at will.
 */
import { useState } from 'react';
import { createCell } from '@/core/cell';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { BackButton } from '@/ui/dialogs/BackButton';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { Modal } from '@/ui/dialogs/Modal';
import { FormFooter } from '@/ui/forms/FormFooter';
import { AddFab } from '@/ui/layout/AddFab';
import { EmptyState } from '@/ui/layout/EmptyState';
import { PageHeader } from '@/ui/layout/Page';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { SkeletonBlock } from '@/ui/layout/SkeletonBlock';
import { Callout } from '@/ui/notices/Callout';
import { playRestAlert } from '@/ui/notices/restAlert';
import { type IndicatedStatus, SaveIndicator } from '@/ui/notices/SaveIndicator';
import { useToast } from '@/ui/notices/ToastProvider';
import { SampleFields } from './FormSamples';

export function OverlaySamples() {
  // Going deeper only changes the title, adds the back button and disables the button that led
  // here; the rest of the page stays mounted.
  const [subScreen, setSubScreen] = useState(false);
  // One value for both, so the form and the sheet can't be open together. Picking a session in the
  // sheet sets 'form', which closes the sheet and opens the form in the same update.
  const [dialog, setDialog] = useState<'form' | 'sheet' | null>(null);
  // Kept apart from the dialog because the confirmation opens over the form. While it shows,
  // dialog is still 'form', and cancelling returns to the form as it was.
  const [confirming, setConfirming] = useState(false);
  const close = () => setDialog(null);
  // Both layers have to go: clearing only the confirmation would leave the form of the session
  // that was just confirmed as removed. The two changes are made in one event, so React renders
  // them together.
  function remove() {
    setConfirming(false);
    close();
  }

  return (
    <>
      {subScreen && <BackButton to="Окна" onClick={() => setSubScreen(false)} />}
      <PageHeader
        title={subScreen ? 'Подэкран' : 'Окна и состояния'}
        subtitle="Жест «назад» закрывает то, что открыто"
      />
      <div className="row row--wrap">
        <Button variant="secondary" onClick={() => setDialog('form')}>
          Форма
        </Button>
        <Button variant="secondary" onClick={() => setDialog('sheet')}>
          Шторка
        </Button>
        <Button variant="secondary" disabled={subScreen} onClick={() => setSubScreen(true)}>
          Вглубь
        </Button>
      </div>
      <NoticeSamples />
      <div className="page-columns">
        <Card>
          <EmptyState
            icon="clients"
            title="Клиентов пока нет"
            description="Добавьте первого клиента или отправьте ему приглашение."
            actionLabel="Добавить клиента"
            onAction={() => setDialog('form')}
          />
        </Card>
        <Card variant="section">
          <SkeletonBlock width="45%" height={20} />
          <SkeletonBlock height={120} />
          <SkeletonBlock width="70%" />
        </Card>
      </div>
      <AddFab onClick={() => setDialog('sheet')} />

      <BottomSheet open={dialog === 'sheet'} title="Что добавить" onClose={close}>
        <ListRow leading={<ProfileRowIcon name="calendarPlus" tone="primary" />} onClick={() => setDialog('form')}>
          <RowText title="Тренировку" note="Шторка закроется, откроется форма" />
        </ListRow>
        <ListRow leading={<ProfileRowIcon name="wallet" tone="success" />} onClick={close}>
          <RowText title="Платёж" note="Наличными или переводом" />
        </ListRow>
      </BottomSheet>
      <Modal open={dialog === 'form'} title="Тренировка" onClose={close}>
        <div className="stack">
          <SampleFields />
          <FormFooter>
            <Button variant="danger" onClick={() => setConfirming(true)}>
              Удалить
            </Button>
            <Button onClick={close}>Сохранить</Button>
          </FormFooter>
        </div>
      </Modal>
      <ConfirmModal
        open={confirming}
        variant="danger"
        title="Удалить тренировку?"
        message="Мария Лебедева, 5 марта в 11:00."
        warning="Записанные подходы пропадут."
        onConfirm={remove}
        onCancel={() => setConfirming(false)}
      />
    </>
  );
}

/**
 * Fires the passing notices on request and shows the standing callouts in their three tones below.
 */
function NoticeSamples() {
  const { showToast } = useToast();
  // The cell is created once, by the initializer, and no setter is taken because the cell itself
  // is never swapped. The button writes into it and SaveIndicator is handed the cell, not its
  // value. Starting from 'idle', presses give 'saving', 'saved', 'saving' and so on; 'idle'
  // doesn't come back until the component is mounted again.
  const [status] = useState(() => createCell<IndicatedStatus>('idle'));
  // Three toasts are sent in a row to show how they look together. The first names no kind and so
  // gets the default one.
  function showToasts() {
    showToast('Платёж записан');
    showToast('Не удалось сохранить фотографию. Попробуйте снова.', 'error');
    showToast('Клиент получит уведомление', 'info');
  }
  return (
    <>
      <div className="row row--wrap">
        <Button size="sm" variant="secondary" onClick={showToasts}>
          Тосты
        </Button>
        <Button
          size="sm"
          variant="secondary"
          onClick={() => status.set(status.get() === 'saving' ? 'saved' : 'saving')}
        >
          Сохранение
        </Button>
        <Button size="sm" variant="secondary" onClick={() => playRestAlert()}>
          Конец отдыха
        </Button>
        <SaveIndicator status={status} />
      </div>
      <Callout>Сохраняется на этом телефоне.</Callout>
      <Callout tone="warning">Последнее занятие по пакету.</Callout>
      <Callout
        tone="danger"
        action={
          <Button size="sm" variant="secondary">
            Повторить
          </Button>
        }
      >
        Не удалось загрузить.
      </Callout>
    </>
  );
}
