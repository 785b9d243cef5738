/*
 * Picks what a signed-in person without the coach role sees. An unlinked one gets the linking
 * screen, a revoked one goes straight to the client home, and the rest pass the regulation consent
 * gate first.
 */
import { ClientHome } from '@/client-app/ClientHome';
import { LinkingScreen } from '@/client-app/linking/LinkingScreen';
import { useAuthSessionRef } from '@/core/auth/authContext';
import type { ResolvedRole } from '@/model/profile/role';
import { ToastProvider } from '@/ui/notices/ToastProvider';
import { ClientRegulationConsentGate } from './gates/ClientRegulationConsentGate';

interface ClientAppProps {
  readonly role: Exclude<ResolvedRole, { role: 'coach' }>;
  readonly onSignOut: () => void;
  /** Has the role resolved anew. */
  readonly onLinked: () => void;
}

/** The branch of everybody who is not a coach. */
export function ClientApp({ role, onSignOut, onLinked }: ClientAppProps) {
  const sessionRef = useAuthSessionRef();
  if (role.role === 'unlinked') {
    return <LinkingScreen sessionRef={sessionRef} onSignOut={onSignOut} onLinked={onLinked} />;
  }

  // Built once for both ways out below, so that the toasts surround the home with or without the
  // gate.
  const home = (
    <ToastProvider>
      <ClientHome role={role} onSignOut={onSignOut} onLinked={onLinked} />
    </ToastProvider>
  );
  // Returns before the gate, so a revoked client is not asked for consent.
  if (role.role === 'revoked') return home;
  return (
    <ClientRegulationConsentGate account={role.account} sessionRef={sessionRef} onSignOut={onSignOut}>
      {home}
    </ClientRegulationConsentGate>
  );
}
