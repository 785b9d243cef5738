/*
 * Shows what was recorded in a held session, or an explanation when there is no record. The page
 * first builds the session's fact from the bundle; if there is one, RecordedSets compares it with
 * the client's training log to find the records and the exercises whose progress can be opened.
 * The chat belongs to the page and not to the record, so it can be reached in both cases, provided
 * that updateData is given.
 */
import { useState } from 'react';
import { StarIcon } from '@/body/progress/StarIcon';
import type { UpdateData } from '@/client-app/data/bundleKeeper';
import { useClientTrainingLog } from '@/client-app/data/useClientTrainingLog';
import { SubPage } from '@/client-app/shell/SubPage';
import { formatPastDate } from '@/core/dates/dateTexts';
import { useToday } from '@/core/dates/useClock';
import type { LinkedBundle } from '@/model/client-app/clientBundle';
import { recordSetPlaces, sessionFactView } from '@/model/client-app/sessionFact';
import { missingFactText } from '@/model/client-app/workoutLists';
import { recordsSetInWorkout } from '@/model/progress/exerciseProgress';
import { newRecordsWord } from '@/model/progress/postWorkoutRecords';
import type { Session } from '@/model/records/session';
import { sessionTimeText } from '@/model/schedule/sessionWhen';
import { NONE } from '@/model/slices/sliceIndex';
import type { SessionReport } from '@/model/workouts/session/sessionReport';
import { Card } from '@/ui/controls/Card';
import { EmptyState } from '@/ui/layout/EmptyState';
import { ClientFactExerciseRow } from './ClientFactExerciseRow';
import { ClientWorkoutChat } from './chat/ClientWorkoutChat';
import { WorkoutChatEntryCard } from './chat/WorkoutChatEntryCard';
import './ClientSessionFact.css';

interface ClientSessionFactProps {
  readonly data: LinkedBundle;
  /** Without it there is no chat: the session of a ward. */
  readonly updateData?: UpdateData;
  readonly session: Session;
  readonly backTo: string;
  readonly onBack: () => void;
  /**
   * Without it the exercise names stay plain text, whatever progress there is.
   */
  readonly onOpenExercise?: (exerciseId: string) => void;
}

/** What was recorded in a held session. */
export function ClientSessionFact(props: ClientSessionFactProps) {
  const { data, updateData, session } = props;
  // The chat is drawn in addition to the page, which stays mounted under it, so closing the chat
  // only flips this flag.
  const [chatting, setChatting] = useState(false);
  // Without a fact the title falls back to a general word and the empty card is shown. For a
  // session with the status 'solo' the advice to ask the coach is left out of that card.
  const fact = sessionFactView(data, session.id);
  return (
    <SubPage
      narrow
      title={fact?.dayName ?? 'Тренировка'}
      subtitle={`${formatPastDate(session.date, useToday())}, ${sessionTimeText(session)}`}
      backTo={props.backTo}
      testId="client-fact"
      onBack={props.onBack}
    >
      {updateData && <WorkoutChatEntryCard data={data} session={session} onOpen={() => setChatting(true)} />}
      {fact ? (
        <RecordedSets {...props} fact={fact} />
      ) : (
        <Card padding="none" data-testid="client-fact-empty">
          <EmptyState
            icon="dumbbell"
            title={missingFactText(session.status)}
            description={`Тренировка прошла, но подходы остались незаписанными.${session.status === 'solo' ? '' : ' Спросите тренера, если нужно вспомнить.'}`}
          />
        </Card>
      )}
      {updateData && chatting && (
        <ClientWorkoutChat
          data={data}
          updateData={updateData}
          session={session}
          planExercises={NONE}
          onBack={() => setChatting(false)}
        />
      )}
    </SubPage>
  );
}

function RecordedSets({ data, fact, onOpenExercise }: ClientSessionFactProps & { readonly fact: SessionReport }) {
  // The log is built only once there is a fact, since this component is not rendered without one.
  const progress = useClientTrainingLog(data).exercises;
  const records = recordsSetInWorkout(progress, fact.session.id);
  // The map is keyed by the exercise objects of this same fact, and the rows below look themselves
  // up by identity. A copied exercise would find no place, and its record mark would be lost.
  const places = recordSetPlaces(fact, records);
  // One name for each exercise in the map, so the heading counts exercises and not sets: two keys
  // give a 2 and two names joined by a comma.
  const names = [...places.keys()].map(({ exerciseName }) => exerciseName);
  return (
    <>
      {names.length > 0 && (
        <Card className="fact-records" data-testid="client-fact-records">
          <span className="fact-records__star">
            <StarIcon size={22} />
          </span>
          <div className="grow">
            <h2 className="card-title">
              {names.length} {newRecordsWord(names.length)}
            </h2>
            <p className="small muted">{names.join(', ')}</p>
          </div>
        </Card>
      )}
      <Card data-testid="client-fact-exercises">
        <ol className="stack">
          {fact.exercises.map((exercise, index) => {
            // Progress is looked up by the exercise's id, while the row's key is the id of its
            // execution, which tells rows apart even if an exercise occurs twice in a session.
            const { exerciseId } = exercise;
            // What is done only by the clock has no progress to show.
            const hasProgress = progress.some((one) => one.exerciseId === exerciseId);
            return (
              <ClientFactExerciseRow
                key={exercise.execution.id}
                number={index + 1}
                exercise={exercise}
                recordIndex={places.get(exercise)}
                onOpen={onOpenExercise && hasProgress ? () => onOpenExercise(exerciseId) : undefined}
              />
            );
          })}
        </ol>
      </Card>
      <p data-testid="client-fact-total">
        Подходов выполнено: <b>{fact.totalSets}</b>
      </p>
      <p className="small muted">
        {[fact.programName, 'Тренировку записывает тренер. Здесь её только видно.'].filter(Boolean).join(' · ')}
      </p>
    </>
  );
}
