/*
 * Shows the ready-made programs, each as a card with pictures, the exercises of every day and the
 * totals. The templates are constants that name exercises by id, and names and pictures come from
 * the exercise library in the store. Taking one only calls `onTake`; the copying is left to the
 * parent.
 */
import { sumOf } from '@/core/arithmetic';
import { ExercisePicture } from '@/exercises/media/ExercisePicture';
import { PROGRAM_TEMPLATES, type ProgramTemplate } from '@/model/programs/programTemplates';
import { byId } from '@/model/slices/sliceIndex';
import { useAppSelector } from '@/state/store/storeHooks';
import { Badge } from '@/ui/controls/Badge';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { BackButton } from '@/ui/dialogs/BackButton';
import { PageHeader } from '@/ui/layout/Page';
import './ProgramTemplates.css';

interface ProgramTemplatesProps {
  /**
   * What the back button names as its destination.
   */
  readonly backTo: string;
  readonly onBack: () => void;
  readonly onTake: (template: ProgramTemplate) => void;
}

/**
 * The most pictures a card shows; there may be fewer.
 */
const PICTURES_SHOWN = 4;

export function ProgramTemplates({ backTo, onBack, onTake }: ProgramTemplatesProps) {
  return (
    <>
      <BackButton to={backTo} onClick={() => onBack()} />
      <PageHeader title="Шаблоны" />
      <div className="page-columns">
        {PROGRAM_TEMPLATES.map((template) => (
          <TemplateCard key={template.id} template={template} onTake={() => onTake(template)} />
        ))}
      </div>
      <p className="small muted">Шаблон копируется в ваши программы без весов — вес и клиента поставите сами.</p>
    </>
  );
}

function TemplateCard({ template, onTake }: { readonly template: ProgramTemplate; readonly onTake: () => void }) {
  const library = useAppSelector((state) => byId(state.exercises));
  const { name, description, days, durationWeeks } = template;
  // Only the first day is pictured. The cut comes before the lookup, and an exercise absent from
  // the library is dropped: with six exercises of which the second is unknown, three pictures are
  // shown, not four.
  const pictured = (days[0]?.exercises ?? []).slice(0, PICTURES_SHOWN).flatMap(([id]) => library.get(id) ?? []);
  // In the list of days an unknown exercise is not dropped but shown by its id. The total counts
  // entries, so an exercise set on two days counts twice: days of 5 and 6 give 11. Day names serve
  // as keys and must differ within a template.
  return (
    <Card variant="section" data-testid="program-template">
      <div>
        <h2 className="program-template__name">{name}</h2>
        <p className="small muted">{description}</p>
      </div>
      <div className="row">
        {pictured.map((exercise) => (
          <ExercisePicture key={exercise.id} exercise={exercise} size={56} />
        ))}
      </div>
      <ul className="program-template__days">
        {days.map((day) => (
          <li key={day.name}>
            <b>{day.name}:</b> {day.exercises.map(([id]) => library.get(id)?.name ?? id).join(', ')}
          </li>
        ))}
      </ul>
      <div className="row">
        <div className="row row--wrap grow">
          <Badge>{days.length} дн.</Badge>
          <Badge>{sumOf(days, (day) => day.exercises.length)} упр.</Badge>
          <Badge>{durationWeeks} нед.</Badge>
        </div>
        <Button size="sm" onClick={onTake}>
          Взять
        </Button>
      </div>
    </Card>
  );
}
