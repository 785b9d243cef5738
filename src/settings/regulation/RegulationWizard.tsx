/*
 * Holds the chosen number of hours in local state and passes it to the store only on save.
 * Cancelling or closing the dialog calls `onClose` alone and so drops the choice.
 */
import { useState } from 'react';
import { useAppActions } from '@/state/store/storeHooks';
import { Button } from '@/ui/controls/Button';
import { FullScreenDialog } from '@/ui/dialogs/FullScreenDialog';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import { ActionHint } from '@/ui/notices/ActionHint';
import { CancelWindowChoice } from './CancelWindowChoice';
import './RegulationWizard.css';

const TITLE = 'Правила отмен';

/** The first setting of the rules. It has one step: the window of free cancellation. */
export function RegulationWizard({ onClose }: { readonly onClose: () => void }) {
  const { configureRegulation } = useAppActions();
  // Starts at 0 whatever the store holds, so saving without touching the choice stores a window of
  // 0 hours.
  const [hours, setHours] = useState(0);

  // Stores first, then closes. `RegulationTab` unmounts the wizard on close, and from then on the
  // hours exist only in the store. The first argument is fixed; the coach's input affects only the
  // second.
  function save() {
    configureRegulation('both', hours);
    onClose();
  }

  return (
    <FullScreenDialog label={TITLE} testId="regulation-wizard" onClose={onClose}>
      <div className="regulation-wizard__step stack stack--loose">
        <div className="row">
          <ProfileRowIcon name="calendar" tone="info" />
          <h2 className="grow">{TITLE}</h2>
          <ActionHint
            label="Что настраивает этот шаг"
            text="Укажите условия бесплатной отмены занятий."
            testId="wizard-hint"
          />
        </div>
        <CancelWindowChoice variant="wizard" value={hours} onChange={setHours} />
      </div>
      <div className="regulation-wizard__footer">
        <Button variant="ghost" size="lg" onClick={() => onClose()}>
          Отмена
        </Button>
        <Button size="lg" className="grow" onClick={save}>
          Сохранить
        </Button>
      </div>
    </FullScreenDialog>
  );
}
