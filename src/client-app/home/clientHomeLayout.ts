/*
 * Declares which blocks make up the client's home tab, how they are labelled and the storage key
 * of their layout.
 */
import type { HomeLayoutScheme } from '@/ui/homeLayout/homeLayout';

/**
 * The ids must match the keys of the blocks object in ClientHomeDashboard.
 */
export const CLIENT_HOME_LAYOUT = {
  storageKey: 'kestrova:client-home-layout:v1',
  blocks: [
    { id: 'head', label: 'Фото и приветствие' },
    { id: 'notices', label: 'Объявления и изменения', alwaysShown: true },
    { id: 'firstSteps', label: 'С чего начать' },
    { id: 'bodyComp', label: 'Напоминание об анализе' },
    { id: 'summary', label: 'Занятия и оплата' },
    { id: 'street', label: 'Улица' },
    { id: 'rewards', label: 'Баллы и награды' },
  ],
} as const satisfies HomeLayoutScheme;
