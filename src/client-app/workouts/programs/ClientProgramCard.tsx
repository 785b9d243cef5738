import type { ClientWorkout } from '@/model/records/clientWorkout';
import type { Program, ProgramDay } from '@/model/records/program';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ClauseDot } from '@/ui/controls/Phrase';
import { useSaving } from '@/ui/forms/useSaving';
import { Icon } from '@/ui/icons/Icon';
import { ProgramEyebrow, ProgramSteps, START_FAILED } from './programParts';
import './ClientProgramCard.css';

export interface ClientProgramProps {
  readonly program: Program;
  /** The workout of a day that is begun today and not finished. */
  readonly running: ClientWorkout | undefined;
  /** The day to do now; -1 without days. */
  readonly currentIndex: number;
  /** Absent when the program can only be looked at. */
  readonly onStart: ((day: ProgramDay) => Promise<unknown>) | undefined;
}

interface ClientProgramCardProps extends ClientProgramProps {
  readonly purchased: boolean;
  readonly onOpen: () => void;
}

/** Where the client stands in a program, and the way into its next day. */
export function ClientProgramCard(props: ClientProgramCardProps) {
  const { program, running, currentIndex, purchased, onOpen } = props;
  // Once the workout is there, the start has not failed after all.
  const { saving, error, save } = useSaving(START_FAILED, running && [running]);
  const day = program.days[currentIndex];
  const onStart = running || day?.exercises.length ? props.onStart : undefined;
  return (
    <Card variant="section" data-testid="client-program-card">
      <div>
        <ProgramEyebrow>{purchased ? 'Купленная программа' : 'Программа от тренера'}</ProgramEyebrow>
        <h2>{program.name}</h2>
      </div>
      {day && (
        <>
          <ProgramSteps count={program.days.length} nextIndex={currentIndex} />
          <p data-testid="client-program-card-day">
            День {currentIndex + 1} из {program.days.length}
            <ClauseDot />
            <b>{day.name}</b>
          </p>
        </>
      )}
      <div className="program-card__actions">
        <Button variant="link" data-testid="client-program-card-all" onClick={() => onOpen()}>
          {day ? 'Все дни' : 'Тренер ещё не расписал дни'}
          <Icon name="chevron" size={16} />
        </Button>
        {day && (
          <Button
            variant={onStart ? 'primary' : 'secondary'}
            disabled={saving}
            data-testid="client-program-card-start"
            onClick={() => (onStart ? save(() => onStart(day)) : onOpen())}
          >
            {saving ? 'Начинаем…' : onStart ? (running ? 'Продолжить' : 'Начать') : 'Смотреть'}
          </Button>
        )}
      </div>
      {error && (
        <p className="error-text" role="alert" data-testid="client-program-card-error">
          {error}
        </p>
      )}
    </Card>
  );
}
