/*
 * Shows a short section and, once it is opened, the full measurement screen beside it. One record
 * sheet holds both ways in: 'add' arrives at the screen as `initialSheet`, 'overview' leaves that
 * false.
 */
import type { ComponentProps } from 'react';
import { MeasurementScreen } from '@/body/measurements/MeasurementScreen';
import { MeasurementSection } from '@/body/measurements/MeasurementSection';
import { useRecordSheet } from '@/ui/dialogs/useRecordSheet';

/**
 * Taken from the screen's own props, so a change of its callbacks shows up here as a type error.
 */
type ScreenProps = ComponentProps<typeof MeasurementScreen>;

interface ClientMeasurementsCardProps extends Pick<ScreenProps, 'measurements' | 'gender' | 'onSave' | 'onRemove'> {
  readonly testId: string;
}

const PHOTO_NOTE = 'Фото видят только вы и тренер. Перед загрузкой снимок сжимается.';

/** The newest girths, and behind them all measurements. Without `onSave` they can only be looked at. */
export function ClientMeasurementsCard({ testId, ...props }: ClientMeasurementsCardProps) {
  // `record` decides whether the screen is mounted and `open` is passed on separately, so a closed
  // screen can stay mounted.
  const screen = useRecordSheet<'overview' | 'add'>();
  return (
    <div data-testid={testId}>
      <MeasurementSection
        role="client"
        measurements={props.measurements}
        onOpen={() => screen.show('overview')}
        onAdd={props.onSave && (() => screen.show('add'))}
      />
      {screen.record && (
        <MeasurementScreen
          key={screen.key}
          {...props}
          role="client"
          open={screen.open}
          photoNote={PHOTO_NOTE}
          initialSheet={screen.record === 'add'}
          onClose={screen.close}
        />
      )}
    </div>
  );
}
