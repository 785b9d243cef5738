/*
 * Announces the last bonus in the ledger and keeps quiet once its session id has been
 * acknowledged. The id is held twice: in browser storage, where it outlasts the page, and in
 * state, which hides the card at once. A later bonus has another session id, so it brings the card
 * back.
 */
import { useState } from 'react';
import { formatDayMonth } from '@/core/dates/dateTexts';
import { createBrowserStorage } from '@/core/storage/keyValueStorage';
import { readText, storeText } from '@/core/storage/storedValues';
import { formatRubles } from '@/model/money/amounts';
import { type PairBonusLedger, pairBonusSeenKey } from '@/model/money/bonus/pairBonusLedger';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { PairTag } from '@/ui/controls/PairTag';
import { ProfileRowIcon } from '@/ui/layout/ProfileRowIcon';
import './pairBonus.css';

/**
 * Created once when the module loads and shared by every card. Clients are told apart by the key,
 * not by the storage.
 */
const storage = createBrowserStorage();

interface PairBonusEarnedCardProps {
  readonly ledger: PairBonusLedger;
  readonly clientId: string;
}

/** Tells the client of his newest bonus, until he has acknowledged it. */
export function PairBonusEarnedCard({ ledger, clientId }: PairBonusEarnedCardProps) {
  // The function form reads the storage on the first render only, for the client the card was
  // mounted with. Later renders rely on the state.
  const [seenId, setSeenId] = useState(() => readText(storage, pairBonusSeenKey(clientId)));
  // The last item counts as the newest, so the ledger must be in order of time. An empty ledger
  // gives `undefined`, and no card.
  const item = ledger.items.at(-1);
  // Nothing is available once the newest bonus has expired: «уже у вас» would not be true.
  if (!item || item.sessionId === seenId || item.left <= 0 || ledger.available <= 0) return null;

  // Both writes are needed. Writing to the storage causes no render, so without the state the card
  // would stay in sight, and without the storage it would return after a reload.
  const acknowledge = () => {
    storeText(storage, pairBonusSeenKey(clientId), item.sessionId);
    setSeenId(item.sessionId);
  };
  return (
    <Card variant="section" data-testid="client-pair-bonus-earned">
      <div className="row">
        <ProfileRowIcon name="heart" tone="success" />
        <p className="pair-bonus__sum pair-bonus__gain">+{formatRubles(item.amount)}</p>
      </div>
      <p>Тренировка вдвоём прошла — бонус уже у вас. Занимались: вы и {item.partnerName}.</p>
      <div className="row row--wrap">
        <PairTag tone="green" icon="wallet">{`всего ${formatRubles(ledger.available)}`}</PairTag>
        <PairTag tone="pink" icon="heart">{`${ledger.items.length}-я вдвоём`}</PairTag>
        {item.expiresOn && <PairTag tone="gold" icon="hourglass">{`до ${formatDayMonth(item.expiresOn)}`}</PairTag>}
      </div>
      <Button variant="secondary" data-testid="client-pair-bonus-seen" onClick={acknowledge}>
        Отлично
      </Button>
    </Card>
  );
}
