import { Icon } from '@/ui/icons/Icon';
import './programParts.css';

export const START_FAILED = 'Не удалось начать тренировку — проверьте связь и нажмите ещё раз.';

export function ProgramEyebrow({ children }: { readonly children: string }) {
  return (
    <span className="program-eyebrow">
      <Icon name="dumbbell" size={16} />
      {children}
    </span>
  );
}

/** One mark for each day. The words beside them say the same. */
export function ProgramSteps({ count, nextIndex }: { readonly count: number; readonly nextIndex: number }) {
  const stepOf = (index: number) => (index === nextIndex ? 'next' : index < nextIndex ? 'done' : 'ahead');
  return (
    <div className="program-steps" aria-hidden="true">
      {Array.from({ length: count }, (_, index) => (
        <span key={index} data-step={stepOf(index)} />
      ))}
    </div>
  );
}
