/*
 * Answers the auth endpoints: picks a handler by method, path and grant type, checks the body and
 * returns a reply or throws a Refusal. Hashing, recovery codes, tokens and user creation come from
 * the neighbouring modules; what is decided here is the order of the checks, the limits and the
 * error codes. The publishable key is tested before a handler is chosen. The handlers share two
 * rate limits, kept per address for as long as the service lives.
 */
import { isRecord, isText } from '@/core/narrow';
import type { Backend } from '../backend';
import { hasPublishableKey } from '../caller';
import { type Call, parseJsonObject } from '../http/call';
import { json, Refusal, type Reply, type Service } from '../http/reply';
import { createRateLimit, type RateLimit } from '../rateLimit';
import { hashPassword, isPassword } from './passwords';
import { mailRecoveryCode, spendRecoveryCode } from './recovery';
import { refreshSession, type SignedInUser, signedInUser, startSession } from './sessions';
import { createUser, describeUser, findUser, type User } from './users';

type Body = Readonly<Record<string, unknown>>;

const BODY_LIMIT = 64 * 1024;
const SHORTEST_PASSWORD = 8;

/** `/auth/v1/`: sign-up, sign-in, refresh, recovery. Addresses need no confirmation here. */
export function createAuthService(backend: Backend): Service {
  // Both limits are made once per service and not inside answer, where each call would start with
  // an empty count.
  const failedSignIns = createRateLimit(10, 10);
  const mailedCodes = createRateLimit(3, 10);
  return {
    async answer(call) {
      if (!hasPublishableKey(backend, call)) throw refusal(401, 'invalid_api_key', 'Invalid API key');
      const grant = call.query.get('grant_type');
      // A password sign-in becomes "POST /token password". A grant type on an endpoint that
      // expects none makes a string that fits no case and ends in 404.
      switch (`${call.method} ${call.path}${grant ? ` ${grant}` : ''}`) {
        case 'POST /signup':
          return signUp(backend, await readBody(call));
        case 'POST /token password':
          return signIn(backend, await readBody(call), failedSignIns);
        case 'POST /token refresh_token':
          return refresh(backend, await readBody(call));
        case 'POST /recover':
          return recover(backend, await readBody(call), mailedCodes);
        case 'POST /verify':
          return verify(backend, await readBody(call));
        case 'GET /user':
          return json(describeUser(await requireUser(backend, call)));
        case 'PUT /user':
          // Arguments are evaluated from left to right, so a caller without a session gets 403
          // before his body is read.
          return updateUser(backend, await requireUser(backend, call), await readBody(call));
        case 'POST /logout':
          return signOut(backend, await requireUser(backend, call));
        default:
          throw refusal(404, 'not_found', 'No such endpoint');
      }
    },
    failure: () => refusal(500, 'unexpected_failure', 'Internal error').reply,
  };
}

async function signUp(backend: Backend, body: Body): Promise<Reply> {
  // Data that is not a record is dropped, not refused.
  const metadata = isRecord(body['data']) ? body['data'] : {};
  // The address is checked before the password, so a body that is wrong in both reports the
  // address.
  const user = await createUser(backend.db, { email: validEmail(body), password: strongPassword(body), metadata });
  if (!user) throw refusal(422, 'user_already_exists', 'User already registered');
  return json(await startSession(backend, user));
}

async function signIn(backend: Backend, body: Body, failures: RateLimit): Promise<Reply> {
  const email = emailOf(body);
  // Counted before the check, or a hundred guesses sent at once would all be tried.
  if (!failures.take(email)) throw refusal(429, 'over_request_rate_limit', 'Слишком много попыток — попробуйте позже');
  const user = await findUser(backend.db, email);
  // Must stay ahead of the test for a missing user: refusing earlier would skip the hashing and
  // make unknown addresses answer sooner.
  const matches = await isPassword(textOf(body, 'password'), user?.encrypted_password ?? null);
  if (!user || !matches) throw refusal(400, 'invalid_credentials', 'Invalid login credentials');
  // A success returns the place it took, so that frequent good sign-ins do not close the address;
  // failures stay counted.
  failures.giveBack(email);
  return json(await startSession(backend, user));
}

async function refresh(backend: Backend, body: Body): Promise<Reply> {
  const session = await refreshSession(backend, textOf(body, 'refresh_token'));
  if (!session) throw refusal(400, 'refresh_token_not_found', 'Сессия истекла — войдите снова');
  return json(session);
}

async function recover(backend: Backend, body: Body, mailed: RateLimit): Promise<Reply> {
  const email = validEmail(body);
  // Taken before the lookup, so that the limit works the same for known and unknown addresses.
  if (!mailed.take(email)) throw refusal(429, 'over_email_send_rate_limit', 'Email rate limit exceeded');
  const user = await findUser(backend.db, email);
  if (user) await mailRecoveryCode(backend, user);
  return json({});
}

async function verify(backend: Backend, body: Body): Promise<Reply> {
  // Any other type leaves user null and gets the same 403 as a wrong code.
  const user = body['type'] === 'recovery' ? await findUser(backend.db, emailOf(body)) : null;
  if (!user || !(await spendRecoveryCode(backend, user, textOf(body, 'token')))) {
    throw refusal(403, 'otp_expired', 'Token has expired or is invalid');
  }
  // The right code signs the user in; he then sets the new password through PUT /user with this
  // session.
  return json(await startSession(backend, user));
}

async function updateUser(backend: Backend, user: SignedInUser, body: Body): Promise<Reply> {
  // A missing password means no change, while one that is present but not text becomes an empty
  // string in textOf and is refused as weak.
  const password = body['password'] === undefined ? null : strongPassword(body);
  if (password && (await isPassword(password, user.encrypted_password))) {
    throw refusal(422, 'same_password', 'New password should be different from the old password');
  }
  // One statement serves both changes: a null $2 keeps the stored hash through coalesce, and ||
  // lays the new keys over the old metadata, so an empty object changes nothing.
  const { rows } = await backend.db.query<User>(
    `update auth.users set encrypted_password = coalesce($2, encrypted_password), raw_user_meta_data = raw_user_meta_data || $3
     where id = $1 returning *`,
    [user.id, password && (await hashPassword(password)), isRecord(body['data']) ? body['data'] : {}],
  );
  // Whoever knew the old password must not stay signed in.
  if (password)
    await backend.db.query('delete from auth.sessions where user_id = $1 and id <> $2', [user.id, user.session_id]);
  // No row comes back if the account was deleted meanwhile; the reply then describes the user as
  // he was loaded.
  return json(describeUser(rows[0] ?? user));
}

async function signOut(backend: Backend, user: SignedInUser): Promise<Reply> {
  // Both signedInUser and refreshSession join this row, so without it this session can neither
  // load its user nor be refreshed.
  await backend.db.query('delete from auth.sessions where id = $1', [user.session_id]);
  return { status: 204 };
}

async function requireUser(backend: Backend, call: Call): Promise<SignedInUser> {
  const user = await signedInUser(backend, call);
  if (!user) throw refusal(403, 'bad_jwt', 'invalid JWT: token is expired or its signature is invalid');
  return user;
}

async function readBody(call: Call): Promise<Body> {
  const bytes = await call.body(BODY_LIMIT);
  // No body, broken JSON and JSON that is not an object, such as [], all end in the 400 below.
  const body = bytes && parseJsonObject(bytes);
  if (!body) throw refusal(400, 'bad_json', 'Could not read the request body as JSON');
  return body;
}

function validEmail(body: Body): string {
  const email = emailOf(body);
  if (!/^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d.-]+$/.test(email)) {
    throw refusal(400, 'validation_failed', 'Unable to validate email address: invalid format');
  }
  // The host needs a dot with text around it: "new@example" passes the first pattern and fails
  // here.
  if (email.length > 254 || !/@[^.]+(\.[^.]+)+$/.test(email)) {
    throw refusal(400, 'email_address_invalid', 'Email address is invalid');
  }
  return email;
}

function strongPassword(body: Body): string {
  const password = textOf(body, 'password');
  if (password.length < SHORTEST_PASSWORD) {
    throw refusal(422, 'weak_password', `Password should be at least ${SHORTEST_PASSWORD} characters`);
  }
  return password;
}

function emailOf(body: Body): string {
  return textOf(body, 'email').trim().toLowerCase();
}

/**
 * A missing field or one of another type becomes an empty string, which leaves the refusal to the
 * caller's own check.
 */
function textOf(body: Body, name: string): string {
  const value = body[name];
  return isText(value) ? value : '';
}

function refusal(status: number, errorCode: string, msg: string): Refusal {
  return new Refusal(status, { code: status, error_code: errorCode, msg });
}
