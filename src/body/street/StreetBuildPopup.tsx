import { useEffect, useState } from 'react';
import { todayLocalDate } from '@/core/dates/localDate';
import { useSplashGone } from '@/core/loading/useSplashGone';
import type { ClientBundle } from '@/model/client-app/clientBundle';
import { buildStreetState } from '@/model/street/streetState';
import { Button } from '@/ui/controls/Button';
import { BottomSheet } from '@/ui/dialogs/BottomSheet';
import { StreetBuildScene } from './scene/StreetBuildScene';
import { loadStreetSeenState, saveStreetSeenState } from './scene/seenStreet';
import { type StreetChange, streetBuildDiff } from './scene/streetChange';
import { streetCardModel } from './streetCardModel';

interface StreetBuildPopupProps {
  readonly data: Pick<ClientBundle, 'client' | 'sessions' | 'contractEvents'>;
}

/** Shows what has happened to the street since the last visit. It decides once: later data do not open it again. */
export function StreetBuildPopup({ data }: StreetBuildPopupProps) {
  const [visit] = useState(() => visitOf(data));
  const [open, setOpen] = useState(true);
  const splashGone = useSplashGone();
  useEffect(() => {
    if (visit && splashGone) saveStreetSeenState(visit.clientId, visit.state);
  }, [visit, splashGone]);

  if (!visit?.change || !splashGone) return null;
  const { state, change } = visit;
  const close = () => setOpen(false);
  return (
    <BottomSheet open={open} title={titleOf(change)} onClose={close}>
      <div className="stack">
        <StreetBuildScene show={change} frozen={state.frozen} finalCrack={state.cracked} />
        <b className="cst-line" data-testid="street-build-line">
          {streetCardModel(state).line}
        </b>
        <Button size="lg" className="csb-ok" data-testid="street-build-ok" onClick={close}>
          Готово
        </Button>
      </div>
    </BottomSheet>
  );
}

function visitOf({ client, sessions, contractEvents }: StreetBuildPopupProps['data']) {
  if (!client) return null;
  const state = buildStreetState({ sessions, contractEvents, clientStatus: client.status, today: todayLocalDate() });
  return { clientId: client.id, state, change: streetBuildDiff(state, loadStreetSeenState(client.id)) };
}

function titleOf({ from, to, repair }: StreetChange): string {
  if (to - from > 1) return `Новые детали: ${to - from}`;
  if (to > from) return 'Новая деталь вашего дома';
  return repair === null ? 'Тренировка пропущена' : 'Трещина заделана';
}
