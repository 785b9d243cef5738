import { useAuthSessionRef } from '@/core/auth/authContext';
import { isAndroidApp } from '@/core/config/buildSettings';
import { shareOrDownloadFiles } from '@/core/files/shareOrDownload';
import { isNetworkFailure } from '@/core/rest/failureKinds';
import { getTelegramWebApp, isTelegramMiniApp } from '@/core/telegram/webApp';
import { sendFilesToTelegram } from '@/persistence/services/telegramNotices';
import { useToast } from '@/ui/notices/ToastProvider';

/** Where the files went; null when the share sheet was closed, or after a failure that a toast has told. */
export type DeliveryResult = 'telegram' | 'saved' | null;

/** The share sheet first; then, inside Telegram, the chat with the bot; else a download. Never rejects. */
export function useExportFileDelivery(fallbackText: string): (files: readonly File[]) => Promise<DeliveryResult> {
  const auth = useAuthSessionRef();
  const { showToast } = useToast();

  return async (files) => {
    const initData = isTelegramMiniApp() ? getTelegramWebApp()?.initData : undefined;
    let result: DeliveryResult = 'saved';
    async function send(): Promise<boolean> {
      if (!initData)
        throw new Error('В приложении Android выгрузка не работает. Откройте Kestrova в браузере или в Telegram');
      await sendFilesToTelegram(files, initData, auth.current.accessToken);
      showToast(files.length === 1 ? 'Файл отправлен в чат с ботом' : 'Файлы отправлены в чат с ботом');
      result = 'telegram';
      return true;
    }
    try {
      return (await shareOrDownloadFiles(files, initData || isAndroidApp() ? send : undefined)) ? result : null;
    } catch (error) {
      // A lost connection comes with the browser's own words, in English.
      showToast((error instanceof Error && !isNetworkFailure(error) && error.message) || fallbackText, 'error');
      return null;
    }
  };
}
