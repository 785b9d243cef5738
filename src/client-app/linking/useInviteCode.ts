import { useEffect, useState } from 'react';
import { isInviteCode } from '@/core/linking/inviteCodes';
import { type InvitePreview, lookupClientInvite } from '@/core/linking/linkingCalls';
import { extractInviteCode } from '@/core/linking/typedCodes';

type Verdict =
  | { readonly kind: 'checking' | 'malformed' | 'unknown' | 'unreachable' }
  | { readonly kind: 'found'; readonly preview: InvitePreview };

export interface InviteCodeField {
  readonly text: string;
  readonly code: string;
  /** About this very code: the coach who is shown is the coach who is joined. */
  readonly verdict: Verdict | null;
  setText(text: string): void;
  check(): void;
}

/** The code as it is typed, and what is known about it. One that came in a link is checked without a word of failure. */
export function useInviteCode(initial: string): InviteCodeField {
  const [state, setState] = useState<{ text: string; verdict: Verdict | null }>({ text: initial, verdict: null });
  const code = extractInviteCode(state.text);

  useEffect(() => {
    if (!isInviteCode(initial)) return;
    lookupClientInvite(initial).then(
      (preview) => preview && setState(judged(initial, { kind: 'found', preview })),
      () => {},
    );
  }, [initial]);

  function check() {
    const wellFormed = isInviteCode(code);
    setState({ text: code, verdict: { kind: wellFormed ? 'checking' : 'malformed' } });
    if (!wellFormed) return;
    lookupClientInvite(code).then(
      (preview) => setState(judged(code, preview ? { kind: 'found', preview } : { kind: 'unknown' })),
      () => setState(judged(code, { kind: 'unreachable' })),
    );
  }

  function setText(text: string) {
    setState((now) => ({
      text,
      verdict: extractInviteCode(text) === extractInviteCode(now.text) ? now.verdict : null,
    }));
  }

  return { ...state, code, setText, check };
}

/** An answer counts only while the field still holds the code that it is about. */
function judged(code: string, verdict: Verdict) {
  return (now: Pick<InviteCodeField, 'text' | 'verdict'>) =>
    extractInviteCode(now.text) === code ? { ...now, verdict } : now;
}
