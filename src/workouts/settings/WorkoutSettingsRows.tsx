/*
 * Shows the switches and the volume choice of the live console and stores each change at once.
 * React state holds a copy of every stored value, read on mount; useStoredSwitch ties a reader and
 * a writer together for the three switches. The rows depend on one another: the alert switch
 * appears while the timer is on, and the volume while both are on.
 */
import { useState } from 'react';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { SegmentedControl } from '@/ui/controls/SegmentedControl';
import { SwitchRow } from '@/ui/controls/SwitchRow';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import {
  isRestAlertEnabled,
  previewRestAlertVolume,
  REST_ALERT_VOLUMES,
  type RestAlertVolume,
  readRestAlertVolume,
  restAlertGain,
  setRestAlertEnabled,
  writeRestAlertVolume,
} from '@/ui/notices/restAlert';
import { isPanelVoiceEnabled, isRestTimerEnabled, setPanelVoiceEnabled, setRestTimerEnabled } from './consoleSwitches';
import './WorkoutSettingsRows.css';

/**
 * Made once at module load, outside the component, so the control gets the same array on each
 * render.
 */
const VOLUME_OPTIONS = REST_ALERT_VOLUMES.map(({ level, label }) => ({
  value: level,
  label,
  testId: `settings-rest-volume-${level}`,
}));

/** The preferences of the live console, which are kept on the device. */
export function WorkoutSettingsRows() {
  const timer = useStoredSwitch(isRestTimerEnabled, setRestTimerEnabled);
  const voice = useStoredSwitch(isPanelVoiceEnabled, setPanelVoiceEnabled);
  // The state lives here and not in the row, so hiding the row changes nothing: with the timer
  // turned off and on again, the alert switch returns as it was.
  const alert = useStoredSwitch(isRestAlertEnabled, setRestAlertEnabled);
  // Reads the storage on mount only; a level written elsewhere while the rows are shown does not
  // appear.
  const [volume, setVolume] = useState(() => readRestAlertVolume(createBrowserStorage()));

  // The gain is worked out from the level just chosen, because volume keeps its old value until
  // the next render. The preview takes that gain and not the level.
  function chooseVolume(level: RestAlertVolume) {
    writeRestAlertVolume(createBrowserStorage(), level);
    setVolume(level);
    previewRestAlertVolume(restAlertGain(level));
  }

  return (
    <>
      <SwitchRow
        {...timer}
        title="Секундомер отдыха"
        note="В пульте: отсчёт до следующего подхода"
        leading={<ProfileRowIcon name="hourglass" tone="success" />}
        data-testid="settings-rest-time-row"
        switchTestId="settings-rest-time-toggle"
      />
      <SwitchRow
        {...voice}
        title="Голос в пульте"
        note="Кнопка «держите и говорите»"
        leading={<ProfileRowIcon name="voice" tone="info" />}
        data-testid="settings-panel-voice-row"
        switchTestId="settings-panel-voice-toggle"
      />
      {timer.on && (
        <SwitchRow
          {...alert}
          title="Сигнал в конце отдыха"
          note="Звук и вибрация, когда пора начинать подход"
          leading={<ProfileRowIcon name="bell" tone="warning" />}
          data-testid="settings-rest-alert-row"
          switchTestId="settings-rest-alert-toggle"
        />
      )}
      {timer.on && alert.on && (
        <ListRow leading={<ProfileRowIcon name="bell" tone="neutral" />} data-testid="settings-rest-volume-row">
          <RowText title="Громкость сигнала" note="Относительно громкости телефона" />
          <SegmentedControl
            className="rest-volume"
            label="Громкость сигнала"
            options={VOLUME_OPTIONS}
            value={volume}
            onChange={chooseVolume}
          />
        </ListRow>
      )}
    </>
  );
}

/**
 * Both functions must concern the same setting, since the state is never read back after a write.
 * The names in the answer match the props of SwitchRow, onto which it is spread.
 */
function useStoredSwitch(read: () => boolean, store: (on: boolean) => void) {
  const [on, setOn] = useState(() => read());
  function onChange(next: boolean) {
    // Stored before shown: if the write throws, the switch stays in its old position.
    store(next);
    setOn(next);
  }
  return { on, onChange };
}
