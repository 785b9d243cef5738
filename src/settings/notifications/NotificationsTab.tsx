/*
 * Lets the coach choose, for each kind of attention notice, whether it shows on the home page and
 * whether the bell counts it. The choices are loaded once from browser storage, kept in state
 * while the tab is open, and saved whole after each tap. The Telegram row above them stands apart
 * and shares none of this state.
 */
import { useState } from 'react';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { TelegramNoticesRow } from '@/help/telegram/TelegramNoticesRow';
import { ATTENTION_KIND_LABELS, ATTENTION_KINDS } from '@/model/attention/attentionKinds';
import type { AttentionPrefs } from '@/model/attention/attentionPrefs';
import { toggleInList } from '@/model/regulation/clauseEditing';
import { loadAttentionPrefs, saveAttentionPrefs } from '@/persistence/local/attentionPrefsStore';
import { Card } from '@/ui/controls/Card';
import { Chip } from '@/ui/controls/Chip';
import { Icon } from '@/ui/icons/Icon';
import { SectionTitle } from '@/ui/layout/Page';
import './NotificationsTab.css';

export function NotificationsTab() {
  // Passed as a function so that storage is read at mount and not on every render.
  const [prefs, setPrefs] = useState(() => loadAttentionPrefs(createBrowserStorage()));

  function change(patch: Partial<AttentionPrefs>) {
    // The patch replaces one list and the other is carried over, so what is saved is always the
    // full set of preferences.
    const next = { ...prefs, ...patch };
    setPrefs(next);
    saveAttentionPrefs(createBrowserStorage(), next);
  }

  return (
    <div className="notify stack" data-testid="settings-notifications">
      <SectionTitle>Telegram</SectionTitle>
      <TelegramNoticesRow coach />
      <SectionTitle note="Что показывать на главной в «Требует внимания» и что считать колокольчиком наверху. Настройка этого телефона.">
        Уведомления
      </SectionTitle>
      <Card variant="flat-list">
        {ATTENTION_KINDS.map((kind) => {
          // The two lists have opposite senses: hiddenOnHome names what is not shown, inBell what
          // is counted. This is why the home chip passes atHome and the bell chip !inBell: a kind
          // now on the home page must enter the hidden list.
          const atHome = !prefs.hiddenOnHome.includes(kind);
          const inBell = prefs.inBell.includes(kind);
          return (
            <fieldset
              key={kind}
              className="notify__row"
              aria-label={ATTENTION_KIND_LABELS[kind]}
              data-testid={`notify-row-${kind}`}
            >
              <b>{ATTENTION_KIND_LABELS[kind]}</b>
              <Chip
                active={atHome}
                icon={<Icon name={atHome ? 'check' : 'dashboard'} size={16} />}
                data-testid={`notify-home-${kind}`}
                onClick={() => change({ hiddenOnHome: toggleInList(prefs.hiddenOnHome, kind, atHome) })}
              >
                Главная
              </Chip>
              <Chip
                active={inBell}
                icon={<Icon name={inBell ? 'check' : 'bell'} size={16} />}
                data-testid={`notify-bell-${kind}`}
                onClick={() => change({ inBell: toggleInList(prefs.inBell, kind, !inBell) })}
              >
                Колокольчик
              </Chip>
            </fieldset>
          );
        })}
      </Card>
    </div>
  );
}
