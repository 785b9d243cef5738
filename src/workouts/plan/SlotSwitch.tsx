/*
 * Draws one toggle for each session of the slot, labelled with the client's name, and hands the id
 * of the tapped one to onSwitch. A tap on the session already open does nothing.
 */
import type { Session } from '@/model/records/session';
import { slotSessions } from '@/model/workouts/plan/planSources';
import { useWorkoutScopedState } from '@/state/CoachWorkoutScope';
import { ToggleOption } from '@/ui/controls/ToggleOption';
import { usePersonName } from '@/workouts/screen/usePersonName';

interface SlotSwitchProps {
  readonly session: Session;
  readonly onSwitch: (sessionId: string) => void;
}

/** With several clients in one hour, their plans are made side by side. */
export function SlotSwitch({ session, onSwitch }: SlotSwitchProps) {
  const slot = slotSessions(useWorkoutScopedState(), session);
  const nameOf = usePersonName();
  // A single session has nothing to switch to. The return stands after the hooks, because React
  // needs them called in the same order on each render.
  if (slot.length < 2) return null;
  return (
    <fieldset className="row row--wrap" aria-label="Тренировки этого часа" data-testid="wt-slot">
      {slot.map(({ id, clientId }) => (
        <ToggleOption
          key={id}
          size="sm"
          selected={id === session.id}
          data-testid="wt-slot-option"
          onClick={() => id !== session.id && onSwitch(id)}
        >
          {nameOf(clientId)}
        </ToggleOption>
      ))}
    </fieldset>
  );
}
