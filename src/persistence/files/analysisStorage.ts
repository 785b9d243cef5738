/*
 * Keeps the PDFs of body composition analyses in one bucket, at paths built from the coach's, the
 * client's and the analysis's ids. An upload gives back the path, and the same path is later
 * handed to open or remove. Opening asks for a signed link first, and its failures become messages
 * for the person, while failed removals are only logged. The session is read from the ref when a
 * request is made, so one storage object can outlive a change of session.
 */
import { useMemo } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { toDbId } from '@/core/ids/dbIds';
import type { RestSession } from '@/core/rest/restRequest';
import { BODY_COMPOSITION_PDF_BUCKET as bucket } from './buckets';
import { openSignedLink } from './openSignedLink';
import { pathSegment } from './pathSegment';
import { deleteStorageFolder, logFailure } from './storageFolders';
import { DOCUMENT_TIMEOUT_MS, type StorageAuth, StorageRefusal } from './storageRequest';
import { deleteFile, signFileLink, uploadFile } from './storedFiles';

export interface BodyCompositionPdfStorage {
  /** The coach's PDF, in place of the one that the analysis had. Gives the path. */
  upload(clientId: string, analysisId: string, file: Blob): Promise<string>;
  /** The client's PDF, which never replaces a file. Gives the path. */
  uploadOwn(clientId: string, analysisId: string, file: Blob): Promise<string>;
  /** Call it straight from the tap. A failure's message is meant for the person. */
  open(path: string, download?: boolean): Promise<void>;
  /** Never fails. */
  remove(path: string): Promise<void>;
  /** Never fails. The client's own uploads go too. */
  removeClientFiles(clientId: string): Promise<void>;
}

const OPENING_FAILED = 'Не удалось открыть файл';

/** The files lie in the coach's folder, whoever is signed in. */
export function useBodyCompositionPdfStorage(coachUserId: string): BodyCompositionPdfStorage {
  const auth = useAuthSessionRef();
  return useMemo(() => createBodyCompositionPdfStorage(auth, coachUserId), [auth, coachUserId]);
}

export function createBodyCompositionPdfStorage(auth: StorageAuth, coachUserId: string): BodyCompositionPdfStorage {
  // The path is given only after the upload has resolved, so a caller that records it never names
  // a file whose upload failed.
  async function store(path: string, file: Blob, overwrite: boolean): Promise<string> {
    const call = { bucket, path, failureText: 'Не удалось загрузить PDF', timeoutMs: DOCUMENT_TIMEOUT_MS };
    await uploadFile(auth.current, file, { ...call, contentType: 'application/pdf', overwrite });
    return path;
  }

  // Being async matters here: an empty client id makes the path builder throw, and the throw
  // becomes a rejection that the catch in removeClientFiles can log.
  async function deleteClientFolder(clientId: string): Promise<void> {
    await deleteStorageFolder(auth, bucket, analysisFolderPath(coachUserId, clientId));
  }

  return {
    // The path holds no stamp, so a second upload for the same analysis meets the first file and
    // has to overwrite it.
    upload: async (clientId, id, file) => store(analysisPdfPath(coachUserId, clientId, id), file, true),
    uploadOwn: async (clientId, id, file) => store(clientAnalysisPdfPath(coachUserId, clientId, id), file, false),
    // The link is requested inside a callback because openSignedLink has to open the tab before
    // anything is awaited.
    open: (path, download = false) => openSignedLink(() => signedAnalysisUrl(auth.current, path, download)),
    remove(path) {
      const call = { bucket, path, failureText: 'Не удалось удалить файл', timeoutMs: DOCUMENT_TIMEOUT_MS };
      return deleteFile(auth.current, call).catch(logFailure('body composition pdf: файл не удалён'));
    },
    removeClientFiles: (clientId) =>
      deleteClientFolder(clientId).catch(logFailure('body composition pdf: файлы клиента не удалены')),
  };
}

export async function signedAnalysisUrl(session: RestSession, path: string, download: boolean): Promise<string> {
  // A StorageRefusal keeps its own message and gets the advice to refresh the data; any other
  // failure is answered with the advice to check the connection.
  const link = await signFileLink(session, { bucket, path, failureText: OPENING_FAILED }).catch((cause: unknown) => {
    const message =
      cause instanceof StorageRefusal
        ? `${cause.message}. Обновите данные и попробуйте ещё раз.`
        : `${OPENING_FAILED}. Проверьте интернет и попробуйте ещё раз.`;
    throw new Error(message, { cause });
  });
  if (!link) throw new Error(`${OPENING_FAILED}: сервер не вернул ссылку. Попробуйте ещё раз.`);
  if (!download) return link;
  const url = new URL(link);
  // The name is whatever follows the last slash: "c1/k1/client/a7.pdf" is saved as "a7.pdf". Using
  // set leaves the link's other parameters in place.
  url.searchParams.set('download', path.slice(path.lastIndexOf('/') + 1));
  return url.href;
}

function analysisFolderPath(coachUserId: string, clientId: string): string {
  return `${segment(coachUserId, 'идентификатор тренера')}/${segment(toDbId(clientId.trim()), 'идентификатор клиента')}/`;
}

function analysisPdfPath(coachUserId: string, clientId: string, analysisId: string): string {
  return analysisFolderPath(coachUserId, clientId) + pdfName(analysisId);
}

/**
 * The extra "client/" level keeps the client's PDF from sharing a path with the coach's for the
 * same analysis, yet still inside the folder that removeClientFiles deletes.
 */
function clientAnalysisPdfPath(coachUserId: string, clientId: string, analysisId: string): string {
  return `${analysisFolderPath(coachUserId, clientId)}client/${pdfName(analysisId)}`;
}

function pdfName(analysisId: string): string {
  return `${segment(toDbId(analysisId.trim()), 'идентификатор анализа')}.pdf`;
}

function segment(id: string, what: string): string {
  return pathSegment(id, {
    empty: `bodyCompositionPdfPath: пустой ${what}`,
    withSlash: `bodyCompositionPdfPath: ${what} не может содержать «/»`,
  });
}
