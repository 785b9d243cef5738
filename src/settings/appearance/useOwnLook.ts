import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { type Patch, patched } from '@/core/fields';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import {
  type AppearanceOverrides,
  isReadableText,
  readAppearance,
  saveAppearance,
} from '@/ui/theme/appearanceOverrides';
import { applyAppearance } from '@/ui/theme/applyAppearance';

const TEXT_DROPPED = 'Цвет текста сброшен: на новых блоках он не читался.';
const TEXT_REFUSED = 'Этот цвет плохо читается на выбранных блоках — возьмите светлее или темнее.';
const STORAGE_FULL = 'Не хватило памяти телефона, чтобы сохранить картинку. Выберите другую картинку или готовый фон.';

interface OwnLook {
  readonly look: AppearanceOverrides;
  /** Why the last change was refused, or what it has cost. */
  readonly message: string | null;
  change(patch: Patch<AppearanceOverrides>): void;
  reset(): void;
  report(message: string): void;
}

/** The overrides being edited. Every accepted change is stored and worn at once, and text always stays readable. */
export function useOwnLook(themeIsDark: boolean): OwnLook {
  const [look, setLook] = useState(() => readAppearance(createBrowserStorage()));
  const [message, setMessage] = useState<string | null>(null);
  const textUnreadable = (of: AppearanceOverrides) =>
    of.text !== undefined && !isReadableText(of.text, of, themeIsDark);

  function commit(wanted: AppearanceOverrides) {
    const dropsText = textUnreadable(wanted);
    const next = dropsText ? patched(wanted, { text: undefined }) : wanted;
    try {
      saveAppearance(createBrowserStorage(), next);
    } catch {
      setMessage(STORAGE_FULL);
      return;
    }
    setMessage(dropsText ? TEXT_DROPPED : null);
    setLook(next);
    applyAppearance(next, themeIsDark);
  }

  const followTheme = useEffectEvent((dark: boolean) => {
    if (textUnreadable(look)) commit(look);
    else applyAppearance(look, dark);
  });
  useLayoutEffect(() => followTheme(themeIsDark), [themeIsDark]);

  return {
    look,
    message,
    change(patch) {
      // Laid over what is stored, not over what was drawn: a picture arrives late, after other choices.
      const next = patched(readAppearance(createBrowserStorage()), patch);
      if (patch.text && textUnreadable(next)) setMessage(TEXT_REFUSED);
      else commit(next);
    },
    reset: () => commit({}),
    report: setMessage,
  };
}
