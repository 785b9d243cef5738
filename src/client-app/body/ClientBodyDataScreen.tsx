/*
 * Joins the client's bundle to its two cards of body data, inside a sub-page whose back button
 * leads to the profile. The write callbacks come from one hook and are spread into the cards. A
 * finished write goes through `updateData`, and the changed lists come back down as new `data`.
 */
import { useAnalysisFiles } from '@/body/composition/useAnalysisFiles';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { SubPage } from '@/client-app/shell/SubPage';
import { useBodyCompositionPdfStorage } from '@/persistence/files/analysisStorage';
import { Callout } from '@/ui/notices/Callout';
import { ClientBodyCompositionScreen } from './ClientBodyCompositionScreen';
import { ClientMeasurementsCard } from './ClientMeasurementsCard';
import { useOwnBodyData } from './useOwnBodyData';

/** The client's analyses and tape measurements, which he shares with his coach. */
export function ClientBodyDataScreen({ data, updateData, place, navigation }: ClientScreenProps) {
  // For an archived client both halves are empty objects, so the spreads below hand over no
  // callbacks at all.
  const actions = useOwnBodyData({ data, updateData });
  // The named props below stand after the spreads, so they win if a spread ever brings the same
  // key.
  const files = useAnalysisFiles(useBodyCompositionPdfStorage(data.coachUserId));
  return (
    <SubPage title="Данные тела" testId="client-body" onBack={() => navigation.go('profile')}>
      <ClientBodyCompositionScreen
        {...actions.composition}
        {...files}
        analyses={data.bodyCompositionAnalyses}
        goals={data.bodyCompositionGoals}
        gender={data.client.gender}
        initialSheet={place.openAdd}
        testId="client-bodycomp-card"
      />
      <Callout icon="message" testId="client-body-bot-hint">
        Анализ можно и просто прислать боту Kestrova в Telegram — фото или PDF листа. Бот принимает файлы, если в
        «Настройках» включены уведомления в Telegram.
      </Callout>
      <ClientMeasurementsCard
        {...actions.measurements}
        measurements={data.bodyMeasurements}
        gender={data.client.gender}
        testId="client-measure-card"
      />
    </SubPage>
  );
}
