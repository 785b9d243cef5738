import { lazyPart } from '@/core/loading/lazyPart';

/** The sidebar belongs to the first script, and this is needed once in years. */
export const backupPart = lazyPart(async () => ({
  ...(await import('@/persistence/local/backupFile')),
  ...(await import('./exportWholeBackup')),
  ...(await import('./restoreBackup')),
}));
