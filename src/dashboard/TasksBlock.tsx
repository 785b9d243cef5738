/*
 * Shows the first few open tasks from the notes, with a way to tick them off or go to the full
 * list. Ticking calls `toggleNote`; once the note is done the filter drops it and a later task
 * moves up.
 */
import { TaskRow } from '@/clients/notes/TaskRow';
import { byId } from '@/model/slices/sliceIndex';
import { useAppActions, useAppSelector } from '@/state/store/storeHooks';
import { SectionCard } from '@/ui/layout/SectionCard';
import { useCoachNavigation } from '@/ui/navigation/coachNavigation';
import './CoachDashboard.css';

const TASKS_SHOWN = 4;

export function TasksBlock() {
  const { onNavigate } = useCoachNavigation();
  const notes = useAppSelector((state) => state.notes);
  const clients = useAppSelector((state) => state.clients);
  const { toggleNote } = useAppActions();
  // Filtered before it is cut, so finished tasks take up no places. Of 6 open tasks the first 4 in
  // store order appear.
  const open = notes.filter(({ kind, done }) => kind === 'task' && !done).slice(0, TASKS_SHOWN);
  return (
    <SectionCard
      icon="check"
      title="Заметки и задачи"
      className="dashboard-tasks"
      testId="dashboard-tasks"
      action={{ label: 'Все заметки', testId: 'notes-quick-btn', onClick: () => onNavigate('notes') }}
    >
      {open.length === 0 ? (
        <p className="dashboard-tasks__none muted">Открытых задач нет</p>
      ) : (
        <ul className="dashboard-tasks__list">
          {open.map(({ id, text, clientId }) => {
            // A task whose client isn't found shows its text alone.
            const about = byId(clients).get(clientId ?? '')?.name;
            return (
              <TaskRow key={id} done={false} onToggle={() => toggleNote(id)}>
                <span className="dashboard-tasks__text">{text}</span>
                {about && <span className="small muted truncate">{about}</span>}
              </TaskRow>
            );
          })}
        </ul>
      )}
    </SectionCard>
  );
}
