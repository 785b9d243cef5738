/*
 * Answers the storage addresses: it takes the address apart, finds the caller, picks an action by
 * method, verb and kind of target, and runs its work on `storage.objects` in a transaction with
 * that caller's rights. Signed downloads branch off before the caller is looked up, since the
 * token in the address replaces a login. Refusals are thrown from any depth, and database errors
 * about rights and duplicates are turned into refusals in one place.
 */
import { isFiniteNumber, isText, listOf } from '@/core/narrow';
import { epochSeconds, readToken, signToken } from '../auth/tokens';
import type { Backend } from '../backend';
import { asCaller, callerOf } from '../caller';
import { isDatabaseError, type Queries } from '../database';
import { type Call, decodePath, MEGABYTE, parseJsonObject } from '../http/call';
import { json, type Reply, type Service } from '../http/reply';
import { storageRefusal } from './errors';
import {
  type Content,
  deleteObjectBytes,
  deleteObjectRows,
  findObject,
  listObjects,
  type Place,
  putObject,
  readObject,
} from './objects';

interface Request {
  readonly backend: Backend;
  readonly call: Call;
  readonly place: Place;
  /**
   * Already bound to the caller, so an action cannot run its work under someone else's rights by
   * mistake.
   */
  inTransaction<T>(work: (tx: Queries) => Promise<T>): Promise<T>;
}

/**
 * Null in either column means no setting of its own: the size falls back to `DEFAULT_SIZE_LIMIT`,
 * and the type is not restricted.
 */
interface Bucket {
  readonly file_size_limit: number | null;
  readonly allowed_mime_types: readonly string[] | null;
}

/**
 * `/object/sign/avatars/u/a.jpg` gives `sign`, `avatars` and `u/a.jpg`; without a verb,
 * `/object/avatars/u/a.jpg` gives undefined, `avatars` and `u/a.jpg`.
 */
const ADDRESS = /^\/object\/(?:(authenticated|sign|list)\/)?([^/]+)(?:\/(.*))?$/s;
const SIGNED_FOR = 'storage';
const DEFAULT_SIZE_LIMIT = 50 * MEGABYTE;
const MOST_AT_ONCE = 1000;

/** `/storage/v1/`: private files in buckets. */
export function createStorageService(backend: Backend): Service {
  return {
    async answer(call) {
      // Decoding comes first, so that an encoded slash or dot is judged as what it stands for. An
      // address that cannot be decoded becomes empty, fails to match and ends as `badPath`.
      const [, verb = '', bucket, path] = ADDRESS.exec(decodePath(call.path) ?? '') ?? [];
      // An undefined path means the bucket itself is addressed. An empty one, from a slash after
      // the bucket, is refused.
      if (!bucket || !isSoundPath(bucket) || (path !== undefined && !isSoundPath(path)))
        throw storageRefusal('badPath');
      const place = { bucket, path: path ?? '' };
      // The empty verb drops out: an upload becomes `POST file`, a listing `POST list bucket`.
      const route = [call.method, verb, path ? 'file' : 'bucket'].filter(Boolean).join(' ');
      if (route === 'GET sign file') return downloadSigned(backend, call, place);

      const caller = callerOf(backend, call);
      if (!caller) throw storageRefusal('badToken');
      const action = ACTIONS.get(route);
      if (!action) throw storageRefusal('badRequest');
      try {
        return await action({ backend, call, place, inTransaction: (work) => asCaller(backend, caller, call, work) });
      } catch (error) {
        // PostgreSQL reports a broken row rule or a missing privilege as 42501 and a broken unique
        // constraint as 23505. The latter comes from uploading to a taken path without `x-upsert`.
        if (isDatabaseError(error) && error.code === '42501') throw storageRefusal('forbidden');
        if (isDatabaseError(error) && error.code === '23505') throw storageRefusal('duplicate');
        throw error;
      }
    },
    failure: () => storageRefusal('internal').reply,
  };
}

const ACTIONS = new Map<string, (request: Request) => Promise<Reply>>([
  ['POST file', upload],
  ['GET authenticated file', download],
  ['POST sign file', sign],
  ['POST list bucket', list],
  ['DELETE file', removeOne],
  ['DELETE bucket', removeMany],
]);

async function upload({ backend, call, place, inTransaction }: Request): Promise<Reply> {
  // Read outside the caller's transaction, because the limits are needed before the body is taken
  // in.
  const [bucket] = (await backend.db.query<Bucket>('select * from storage.buckets where id = $1', [place.bucket])).rows;
  if (!bucket) throw storageRefusal('noBucket');
  const bytes = await call.body(bucket.file_size_limit ?? DEFAULT_SIZE_LIMIT);
  if (!bytes) throw storageRefusal('tooLarge');
  // `Image/JPEG; q=1` becomes `image/jpeg`, so parameters and capitals do not defeat the
  // comparison with the bucket's list.
  const type = call.header('content-type').split(';')[0]?.trim().toLowerCase() || 'application/octet-stream';
  if (bucket.allowed_mime_types && !bucket.allowed_mime_types.includes(type)) throw storageRefusal('wrongType');
  const replaces = call.header('x-upsert') === 'true';
  const id = await inTransaction((tx) => putObject(tx, backend.filesFolder, { ...place, type, bytes, replaces }));
  return json({ Id: id, Key: `${place.bucket}/${place.path}` });
}

async function download({ backend, place, inTransaction }: Request): Promise<Reply> {
  return fileReply(await inTransaction((tx) => readObject(tx, backend.filesFolder, place)), null);
}

async function sign({ backend, call, place, inTransaction }: Request): Promise<Reply> {
  const { expiresIn } = await readBody(call);
  if (!isFiniteNumber(expiresIn) || expiresIn < 1) throw storageRefusal('badRequest');
  // Looked up with the caller's rights: an address is signed only for someone who can see the file
  // at that moment.
  if (!(await inTransaction((tx) => findObject(tx, place)))) throw storageRefusal('notFound');
  // Bucket and path go into the token, which ties it to one file.
  const token = signToken({ ...place, aud: SIGNED_FOR, exp: epochSeconds() + expiresIn }, backend.keys);
  return json({ signedURL: `${call.path}?token=${token}` });
}

/** The right to read was tested when the address was signed. */
async function downloadSigned(backend: Backend, call: Call, place: Place): Promise<Reply> {
  const signed = readToken(call.query.get('token') ?? '', SIGNED_FOR, backend.keys);
  // An unreadable or expired token gives no bucket, so it fails the first comparison, and `signed`
  // is present by the second.
  if (signed?.['bucket'] !== place.bucket || signed['path'] !== place.path) throw storageRefusal('badSignature');
  return fileReply(await readObject(backend.db, backend.filesFolder, place), call.query.get('download'));
}

async function list({ call, place, inTransaction }: Request): Promise<Reply> {
  const { prefix = '', limit = 100, offset = 0 } = await readBody(call);
  if (!isText(prefix) || !isCount(limit) || !isCount(offset)) throw storageRefusal('badRequest');
  // `u/a` and `u/a/` list the same folder: one slash is taken off for the check and put back for
  // the query. An empty prefix stays empty and lists the top of the bucket.
  const name = prefix.replace(/\/$/, '');
  if (name && !isSoundPath(name)) throw storageRefusal('badPath');
  return json(await inTransaction((tx) => listObjects(tx, { ...place, path: name && `${name}/` }, limit, offset)));
}

async function removeOne(request: Request): Promise<Reply> {
  const removed = await remove(request, [request.place.path]);
  if (removed.length === 0) throw storageRefusal('notFound');
  return json({ message: 'Successfully deleted' });
}

async function removeMany(request: Request): Promise<Reply> {
  const paths = listOf((await readBody(request.call))['prefixes']);
  if (paths.length === 0 || paths.length > MOST_AT_ONCE || !paths.every(isText)) throw storageRefusal('badRequest');
  // Unsound paths are dropped without a refusal; if none is left, the answer is an empty list.
  return json(await remove(request, paths.filter(isSoundPath)));
}

async function remove({ backend, place, inTransaction }: Request, paths: readonly string[]) {
  // If the transaction fails, the error leaves here and the bytes stay with their rows.
  const removed = await inTransaction((tx) => deleteObjectRows(tx, place.bucket, paths));
  await deleteObjectBytes(backend.filesFolder, removed);
  return removed;
}

function fileReply(content: Content | null, saveAs: string | null): Reply {
  if (!content) throw storageRefusal('notFound');
  const headers = {
    'content-type': content.type,
    ...(saveAs !== null && { 'content-disposition': attachment(saveAs) }),
  };
  return { status: 200, headers, body: content.bytes };
}

function attachment(name: string): string {
  // `encodeURIComponent` leaves these four characters alone, but the extended header form does not
  // allow them bare; an apostrophe becomes `%27`.
  const encoded = encodeURIComponent(name).replace(/['()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16)}`);
  return name ? `attachment; filename*=UTF-8''${encoded}` : 'attachment';
}

async function readBody(call: Call): Promise<Record<string, unknown>> {
  const bytes = await call.body(MEGABYTE);
  const body = bytes && parseJsonObject(bytes);
  if (!body) throw storageRefusal('badRequest');
  return body;
}

/**
 * Refuses empty parts, `.` and `..` between slashes, backslashes and control characters; `...` and
 * `.a` pass. The length is counted in UTF-16 units, not bytes.
 */
function isSoundPath(path: string): boolean {
  return path.length <= 1024 && !/[\\\p{Cc}]/u.test(path) && path.split('/').every((part) => !/^\.{0,2}$/.test(part));
}

function isCount(value: unknown): value is number {
  return isFiniteNumber(value) && Number.isSafeInteger(value) && value >= 0;
}
