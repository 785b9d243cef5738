/*
 * Decides at mount whether to offer Telegram messages, then leaves the rest to FirstOffer, which
 * follows the link state and draws the prompt. The offer ends through onLater, either by the
 * user's answer or because the link is on or couldn't be loaded.
 */
import { useEffect, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { nowInstant } from '@/core/dates/instant';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { userScopedKey } from '@/core/storage/scopedKeys';
import { readText, storeText } from '@/core/storage/storedValues';
import { isTelegramMiniApp } from '@/core/telegram/webApp';
import { useTelegramLinkState } from '@/persistence/services/useTelegramLink';
import { TelegramEnablePrompt } from './TelegramEnablePrompt';

const PROMPT_SEEN_KEY = 'kestrova:telegram-prompt-seen:v1';

/** Offers the bot's messages once to each user of the mini-app on this device. */
export function TelegramAutoPrompt() {
  const seenKey = userScopedKey(PROMPT_SEEN_KEY, useAuthSessionRef().current.userId);
  const [active, setActive] = useState(() => isTelegramMiniApp() && !readText(createBrowserStorage(), seenKey));
  return active ? <FirstOffer seenKey={seenKey} onLater={() => setActive(false)} /> : null;
}

/**
 * A component of its own, so the link state isn't asked for where there is nothing to offer.
 */
function FirstOffer({ seenKey, onLater }: { readonly seenKey: string; readonly onLater: () => void }) {
  const { status, error, enable } = useTelegramLinkState();
  const known = status === 'on' || status === 'off';
  useEffect(() => {
    // Written once the state is known, without waiting for an answer. A load error writes nothing,
    // so the offer can come at a later start.
    if (known) storeText(createBrowserStorage(), seenKey, nowInstant());
  }, [known, seenKey]);
  // Otherwise a switch in the settings would bring the offer up there.
  useEffect(() => {
    if (status === 'on' || status === 'load-error') onLater();
  }, [status, onLater]);

  // Busy keeps the prompt on screen between the tap and its outcome.
  if (status !== 'off' && status !== 'busy') return null;
  return <TelegramEnablePrompt busy={status === 'busy'} error={error} onEnable={enable} onLater={onLater} />;
}
