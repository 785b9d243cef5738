import type { AppAction, AppActionType } from '@/state/appReducer';

type Payloads = { readonly [Type in AppActionType]?: AppAction<Type>['payload'] | undefined };

/** Actions from their payloads, by type. */
export function samplesOf<const Given extends Payloads>(payloads: Given) {
  const actions = Object.entries(payloads).map(([type, payload]) => [type, { type, payload }]);
  // Each key becomes the type of its own payload, which the compiler can't follow through a list of entries.
  return Object.fromEntries(actions) as { readonly [Type in keyof Given & AppActionType]: AppAction<Type> };
}
