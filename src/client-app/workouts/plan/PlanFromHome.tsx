import { useEffect } from 'react';
import type { ClientScreenProps } from '@/client-app/shell/places';
import { byId } from '@/model/slices/sliceIndex';
import { ClientSessionPlanScreen } from './ClientSessionPlanScreen';

/** The session that was tapped on the home screen. When the coach deletes it, the client is back at home. */
export function PlanFromHome({ data, updateData, place, navigation }: ClientScreenProps) {
  const session = byId(data.sessions).get(place.sessionId ?? '');
  useEffect(() => {
    if (!session) navigation.go('today');
  }, [session, navigation]);
  if (!session) return null;
  return (
    <ClientSessionPlanScreen
      key={session.id}
      data={data}
      updateData={updateData}
      session={session}
      backLabel="Главная"
      initialChat={place.withChat}
      onBack={() => navigation.go('today')}
    />
  );
}
