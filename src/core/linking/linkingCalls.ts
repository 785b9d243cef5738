/** The two ways to become a coach's client. The look-ups run before sign-in, so these calls go past the REST client. */
import { BACKEND_PUBLISHABLE_KEY, BACKEND_URL } from '@/core/config/backendSettings';
import { clientInfoHeader } from '@/core/config/clientInfo';
import { isOneOf, isRecord, listOf, textOrNull } from '@/core/narrow';
import { REST_TIMEOUT_MS, sendAuthorized } from '@/core/rest/restRequest';
import { fetchWithTimeout, readJsonBody, readRefusal } from '@/core/rest/transport';

/** Made from a server's answer: the message may be shown. Any other failure is the network's, in the browser's words. */
export class LinkingError extends Error {
  override readonly name = 'LinkingError';
}

export interface LinkRequest {
  readonly code: string;
  readonly name: string;
  readonly initials: string;
  readonly color: string;
  /** To the storage of personal data. */
  readonly consent: boolean;
  /**
   * Travels in the `Authorization` header only; `linkArguments` leaves it out of the body.
   */
  readonly accessToken: string;
}

export interface InvitePreview {
  readonly coachName: string | null;
  readonly isPersonal: boolean;
}

interface FriendLinkPreview {
  readonly referrerName: string;
  readonly coachName: string | null;
}

/**
 * The list serves both as the type of a status and as the check on what the server sends.
 */
const OWN_REQUEST_STATUSES = ['pending', 'accepted', 'declined', 'withdrawn'] as const;

export interface MyFriendRequest {
  readonly status: (typeof OWN_REQUEST_STATUSES)[number];
  readonly coachName: string | null;
}

/** Null when there is no such invite. */
export async function lookupClientInvite(code: string): Promise<InvitePreview | null> {
  const response = await post(
    'lookup_invite',
    { p_code: code },
    {},
    () => 'Не удалось проверить код. Проверьте связь.',
  );
  // A refusal has already thrown inside `post`, so null here means that the server answered
  // without a row.
  const row = firstRow(await readJsonBody(response));
  // Only a literal `true` counts as personal; a missing or different value gives false.
  return row && { coachName: textOrNull(row['coach_name']), isPersonal: row['is_personal'] === true };
}

/** Gives the uuid of the client's card. */
export function redeemInvite(request: LinkRequest): Promise<string> {
  return linkByInvite('redeem_invite', request);
}

/** Gives the uuid of the client's card at the new coach. */
export function switchCoach(request: LinkRequest): Promise<string> {
  return linkByInvite('switch_coach', request);
}

/** Null when the link is dead. */
export async function lookupFriendLink(code: string): Promise<FriendLinkPreview | null> {
  const response = await post(
    'friend_lookup',
    { p_code: code },
    {},
    () => 'Не удалось проверить ссылку. Проверьте связь.',
  );
  const row = firstRow(await response.json());
  return row && { referrerName: textOrNull(row['referrer_name']) ?? '', coachName: textOrNull(row['coach_name']) };
}

/**
 * The answer's body is not read: returning without an error is the whole result.
 */
export async function sendFriendRequest(request: LinkRequest): Promise<void> {
  await post('friend_request', linkArguments(request), { accessToken: request.accessToken }, friendRequestErrorText);
}

export async function fetchMyFriendRequest(accessToken: string): Promise<MyFriendRequest | null> {
  // Takes no server message, so each refusal of this call reads the same to the person.
  const refusalText = () => 'Не удалось узнать, что с заявкой. Проверьте связь.';
  const row = firstRow(await (await post('my_friend_request', {}, { accessToken }, refusalText)).json());
  if (!row) return null;
  // A status outside the list is shown as `pending`, so callers handle only the four known ones.
  const status = isOneOf(OWN_REQUEST_STATUSES, row['status']) ? row['status'] : 'pending';
  return { status, coachName: textOrNull(row['coach_name']) };
}

/**
 * The choice rests on fragments of the server's own wording, so a change of that wording there
 * must be matched here. A refusal without a message becomes an empty text, matches nothing and
 * gets the last sentence.
 */
function inviteErrorText(serverMessage = ''): string {
  if (serverMessage.includes('уже связана')) return 'Вы уже подключены к тренеру.';
  return serverMessage.includes('уже у этого тренера')
    ? 'Это код вашего нынешнего тренера — вы и так у него.'
    : 'Приглашение недействительно. Попросите тренера прислать код заново.';
}

/**
 * Pairs of a fragment of the server's message and the sentence shown for it. The first match wins,
 * so the order matters for a message that holds two fragments.
 */
const FRIEND_REQUEST_REFUSALS = [
  ['недействительно', 'Ссылка больше не действует. Попросите друга прислать новую.'],
  ['уже связана', 'Вы уже подключены к тренеру.'],
  ['тренерская', 'Это аккаунт тренера. Чтобы заниматься, нужен отдельный аккаунт клиента.'],
  ['согласия', 'Нужно согласие на хранение данных.'],
  ['имени', 'Напишите, как вас зовут.'],
] as const;

function friendRequestErrorText(serverMessage = ''): string {
  const refusal = FRIEND_REQUEST_REFUSALS.find(([fragment]) => serverMessage.includes(fragment));
  return refusal?.[1] ?? 'Не удалось отправить заявку. Проверьте связь и попробуйте ещё раз.';
}

async function linkByInvite(procedure: string, request: LinkRequest): Promise<string> {
  const caller = { accessToken: request.accessToken, headers: { 'x-client-info': clientInfoHeader() } };
  const response = await post(procedure, linkArguments(request), caller, inviteErrorText);
  // An empty string means that the call succeeded but its answer held no text.
  return textOrNull(await readJsonBody(response)) ?? '';
}

/** Without a token the call is made as nobody. */
interface Caller {
  readonly accessToken?: string;
  readonly headers?: Readonly<Record<string, string>>;
}

/**
 * All the calls here go through it. A refusal by the server becomes a `LinkingError` worded by
 * `refusalText`; a failure to send is not caught, so callers can tell the two apart by class.
 */
async function post(
  procedure: string,
  args: object,
  { accessToken, headers }: Caller,
  refusalText: (serverMessage?: string) => string,
): Promise<Response> {
  // The token is a parameter, so that `sendAuthorized` supplies the one to send with.
  const send = (token?: string) => {
    // Spreading an undefined token adds nothing, so a call without one has no `Authorization`
    // header. The caller's headers come last and would replace a header of the same name.
    const request = {
      method: 'POST',
      headers: {
        apikey: BACKEND_PUBLISHABLE_KEY,
        'Content-Type': 'application/json',
        ...(token && { Authorization: `Bearer ${token}` }),
        ...headers,
      },
      body: JSON.stringify(args),
    };
    return fetchWithTimeout(`${BACKEND_URL}/rest/v1/rpc/${procedure}`, request, REST_TIMEOUT_MS);
  };
  // Refused for its token alone, a good invite would be called invalid.
  const response = await (accessToken ? sendAuthorized({ accessToken }, send) : send());
  // An HTTP error does not reject by itself: without this check a refused friend request would
  // pass for a sent one. A missing `message` is undefined, which makes `refusalText` use its empty
  // default.
  if (!response.ok) throw new LinkingError(refusalText((await readRefusal(response))['message']));
  return response;
}

/**
 * The keys are the argument names of the remote procedures, shared by the two invite calls and the
 * friend request.
 */
function linkArguments({ code, name, initials, color, consent }: LinkRequest) {
  return { p_code: code, p_name: name, p_initials: initials, p_color: color, p_consent: consent };
}

function firstRow(answer: unknown): Record<string, unknown> | null {
  // From an empty list `row` is undefined, which the next check turns into null.
  const [row] = listOf(answer);
  return isRecord(row) ? row : null;
}
