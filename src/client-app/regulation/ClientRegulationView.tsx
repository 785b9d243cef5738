/*
 * Shows the client the training rules that apply to him and puts them into one plain sentence. The
 * policy is worked out once from the client's data, and the list of terms, the sentence and the
 * note about personal conditions are all built from it, so they describe the same rules. The
 * sentence is passed as a child to the terms component, which decides where it stands.
 */
import type { ClientScreenProps } from '@/client-app/shell/places';
import { SubPage } from '@/client-app/shell/SubPage';
import { clientPolicy } from '@/model/client-app/clientPolicy';
import { type EffectivePolicy, isRegulationConfigured } from '@/model/regulation/effectivePolicy';
import { formatHoursLimit } from '@/model/regulation/lateCancellation';
import { diffRegulation } from '@/model/regulation/regulationChanges';
import { Card } from '@/ui/controls/Card';
import { EmptyState } from '@/ui/layout/EmptyState';
import { SectionCard } from '@/ui/layout/SectionCard';
import { RegulationTerms } from './RegulationTerms';

/** The rules under which the client trains, with the exceptions that his coach has made for him. */
export function ClientRegulationView({ data, navigation }: ClientScreenProps) {
  const policy = clientPolicy(data);
  // A personal exception is enough to show the terms, even when the general regulation is not
  // configured. The empty state needs both to be missing. The subtitle likewise has a wording for
  // a client whose coach has no name in the data.
  return (
    <SubPage
      title="Регламент"
      subtitle={`Условия, по которым вы занимаетесь${data.coachName ? `. Ваш тренер — ${data.coachName}` : ' с тренером'}.`}
      testId="client-regulation"
      onBack={() => navigation.go('profile')}
    >
      {isRegulationConfigured(data.regulation) || policy.hasOverride ? (
        <RegulationTerms policy={policy} changes={diffRegulation(null, policy)}>
          <SectionCard title="Что это значит для вас" testId="client-regulation-meaning">
            <div className="stack stack--tight">
              <p>{meaningOf(policy)}</p>
              {policy.hasOverride && (
                <p className="muted">Для вас тренер сделал отдельные условия — выше показаны именно они, а не общие.</p>
              )}
            </div>
          </SectionCard>
        </RegulationTerms>
      ) : (
        <Card data-testid="client-regulation-empty">
          <EmptyState
            icon="shield"
            title="Правила пока не описаны"
            description="Тренер ещё не настроил регламент. Об условиях отмены и переноса спросите его напрямую."
          />
        </Card>
      )}
      <p className="small muted">Регламент устанавливает тренер. Задним числом правила не применяются.</p>
    </SubPage>
  );
}

/**
 * Zero hours is answered first, because without a window there is no late cancellation and the
 * rule for it has no meaning. With 12 hours and "deduct" the text warns that a later cancellation
 * costs the session; with the same 12 hours and another rule it says that the coach decides.
 */
function meaningOf({ cancellationWindowHours: hours, lateCancellationRule }: EffectivePolicy): string {
  if (hours === 0) return 'Отменить или перенести тренировку можно в любой момент — занятие при этом не списывается.';
  const limit = `не позже чем за ${formatHoursLimit(hours)} до начала`;
  return lateCancellationRule === 'deduct'
    ? `Отменить или перенести тренировку без потери занятия можно ${limit}. Позже — занятие спишется, как если бы тренировка прошла.`
    : `Отменить или перенести тренировку лучше ${limit}. Если позже — решение остаётся за тренером.`;
}
