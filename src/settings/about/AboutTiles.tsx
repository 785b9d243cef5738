/*
 * Shows the tiles for installing the app and for opening the consent and privacy pages.
 * `useInstallPrompt` decides whether the install tile appears and whether it acts or merely points
 * to a written hint.
 */
import { installPromptHint } from '@/core/install/installPromptMode';
import { useInstallPrompt } from '@/core/install/useInstallPrompt';
import { openExternalLink } from '@/core/telegram/telegramLinks';
import { Card } from '@/ui/controls/Card';
import type { IconName } from '@/ui/icons/iconSet';
import { ProfileRowIcon, type RowIconTone } from '@/ui/layout/ProfileRowIcon';
import './AboutTiles.css';

export function AboutTiles() {
  // `visible` controls the install tile, and `mode` chooses its behaviour. In the `ios-hint` mode
  // the tile gets no click handler and another test id, and the instructions appear below the
  // tiles. In other modes a tap calls `install`.
  const { visible, mode, install } = useInstallPrompt();
  // An iPhone lets no page start its installation: there the tile only tells how.
  const byHand = mode === 'ios-hint';
  return (
    <>
      <div className="about-tiles">
        {visible && (
          <AboutTile
            icon="plus"
            tone="success"
            label="Установить"
            testId={byHand ? 'install-app-tile' : 'install-app-btn'}
            onClick={byHand ? undefined : () => install()}
          />
        )}
        <AboutTile
          icon="check"
          tone="primary"
          label="Согласие"
          testId="legal-consent-row"
          onClick={() => openExternalLink('/consent.html')}
        />
        <AboutTile
          icon="shield"
          tone="info"
          label="Политика"
          testId="legal-privacy-row"
          onClick={() => openExternalLink('/privacy.html')}
        />
      </div>
      {byHand && (
        <p className="small muted about-tiles__hint" data-testid="install-app-hint">
          Установить: {installPromptHint(mode)}
        </p>
      )}
    </>
  );
}

interface AboutTileProps {
  readonly icon: IconName;
  readonly tone: RowIconTone;
  readonly label: string;
  readonly testId: string;
  /**
   * Left undefined for a tile that just informs. The type names undefined explicitly because the
   * install tile passes it as a value.
   */
  readonly onClick?: (() => void) | undefined;
}

function AboutTile({ icon, tone, label, testId, onClick }: AboutTileProps) {
  return (
    <Card className="about-tile" padding="sm" data-testid={testId} onClick={onClick}>
      <ProfileRowIcon name={icon} tone={tone} />
      {label}
    </Card>
  );
}
