/*
 * Hands the client's data to the export page and leads back to the profile.
 */
import type { ClientScreenProps } from '@/client-app/shell/places';
import { ClientDataExportPage } from '@/export/screen/ClientDataExportPage';

export function ClientExportScreen({ data, navigation }: ClientScreenProps) {
  return <ClientDataExportPage data={data} onBack={() => navigation.go('profile')} />;
}
