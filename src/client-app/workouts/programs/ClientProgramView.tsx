import { useState } from 'react';
import { SubPage } from '@/client-app/shell/SubPage';
import { formatExerciseCount } from '@/core/text/plural';
import { ExerciseThumbnail } from '@/exercises/media/ExercisePicture';
import { plannedSetsText } from '@/model/client-app/planTexts';
import { programSetsOf } from '@/model/client-app/sessionPlan';
import { formatDayCount } from '@/model/programs/programSettings';
import type { Exercise } from '@/model/records/exercise';
import type { ProgramDay, ProgramExercise } from '@/model/records/program';
import { byId } from '@/model/slices/sliceIndex';
import { UNNAMED_EXERCISE } from '@/model/workouts/workoutRecords';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ListRow, RowText } from '@/ui/controls/ListRow';
import { ClauseDot } from '@/ui/controls/Phrase';
import { useSaving } from '@/ui/forms/useSaving';
import { Callout } from '@/ui/notices/Callout';
import type { ClientProgramProps } from './ClientProgramCard';
import { ProgramEyebrow, ProgramSteps, START_FAILED } from './programParts';

interface ClientProgramViewProps extends ClientProgramProps {
  readonly exercises: readonly Exercise[];
  readonly onBack: () => void;
}

/** All days of a program; any of them can be started. */
export function ClientProgramView(props: ClientProgramViewProps) {
  const { program, running, currentIndex, exercises, onStart, onBack } = props;
  const { days } = program;
  const { saving, error, save } = useSaving(START_FAILED, running && [running]);
  const [triedId, setTriedId] = useState<string | null>(null);

  function renderDay(day: ProgramDay, index: number) {
    const isCurrent = index === currentIndex;
    const tried = day.id === triedId;
    return (
      <Card key={day.id} variant="section" selected={isCurrent} data-testid="client-program-day">
        <div className="row">
          <div className="grow">
            <h2 className="card-title">
              {index + 1}. {day.name}
            </h2>
            <p className="small muted">{formatExerciseCount(day.exercises.length)}</p>
          </div>
          {isCurrent && (
            <Badge variant="accent" testId="client-program-next">
              {running ? 'В процессе' : 'Следующий'}
            </Badge>
          )}
        </div>
        {day.exercises.length === 0 ? (
          <p className="muted">Упражнений пока нет.</p>
        ) : (
          <ol className="stack program-entries">
            {day.exercises.map((entry, place) => (
              <EntryRow key={entry.id} number={place + 1} entry={entry} exercises={exercises} />
            ))}
          </ol>
        )}
        {onStart && (day.exercises.length > 0 || (running && isCurrent)) && (
          <Button
            variant={isCurrent ? 'primary' : 'secondary'}
            disabled={saving}
            data-testid="client-program-start"
            onClick={() =>
              save(() => {
                setTriedId(day.id);
                return onStart(day);
              })
            }
          >
            {saving && tried ? 'Начинаем…' : `${running && isCurrent ? 'Продолжить' : 'Начать'} день ${index + 1}`}
          </Button>
        )}
        {error && tried && (
          <p className="error-text" role="alert" data-testid="client-program-start-error">
            {error}
          </p>
        )}
      </Card>
    );
  }

  return (
    <SubPage
      title={program.name}
      subtitle={<ProgramEyebrow>Программа от тренера</ProgramEyebrow>}
      backTo="Тренировки"
      testId="client-program"
      onBack={onBack}
    >
      {days.length === 0 ? (
        <Card className="muted" data-testid="client-program-no-days">
          Тренер ещё не расписал дни этой программы.
        </Card>
      ) : (
        <>
          <ProgramSteps count={days.length} nextIndex={currentIndex} />
          <p className="small muted">
            {formatDayCount(days.length)}
            <ClauseDot />
            любой, когда удобно
          </p>
          {!onStart && (
            <Callout testId="client-program-view-only">
              Записывать тренировки по программе включает тренер — пока её можно только смотреть.
            </Callout>
          )}
          <div className="page-columns">{days.map(renderDay)}</div>
        </>
      )}
    </SubPage>
  );
}

interface EntryRowProps {
  readonly number: number;
  readonly entry: ProgramExercise;
  readonly exercises: readonly Exercise[];
}

function EntryRow({ number, entry, exercises }: EntryRowProps) {
  const { exerciseId, note } = entry;
  return (
    <li data-testid="client-program-exercise">
      <ListRow leading={<ExerciseThumbnail exerciseId={exerciseId} exercises={exercises} size={44} />}>
        <RowText
          title={`${number}. ${byId(exercises).get(exerciseId)?.name ?? UNNAMED_EXERCISE}`}
          note={plannedSetsText(programSetsOf(entry))}
        />
        {note && <span className="small">{note}</span>}
      </ListRow>
    </li>
  );
}
