import { lazyPart } from '@/core/loading/lazyPart';
import { OnDemand } from '@/ui/layout/OnDemand';
import type { ConnectFormProps } from './ConnectForm';

const CONNECT = lazyPart(() => import('./ConnectCoachScreen'));

/** Whoever has a coach seldom needs it, so its code is no part of his start. */
export function LinkingScreen(props: ConnectFormProps) {
  const { onCancel } = props;
  return (
    <OnDemand part={CONNECT} wayOut={onCancel && { label: 'Назад', onClick: onCancel }}>
      {({ ConnectCoachScreen }) => <ConnectCoachScreen {...props} />}
    </OnDemand>
  );
}
