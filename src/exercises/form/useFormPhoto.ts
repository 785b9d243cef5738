import { useEffect, useRef, useState } from 'react';
import { useAuthSessionRef } from '@/core/auth/authContext';
import { exercisePhotoJpeg } from '@/exercises/media/exercisePhotoJpeg';
import { useExercisePhotoStorage } from '@/persistence/files/exercisePhotos';

export interface FormPhoto {
  readonly path: string | undefined;
  readonly uploading: boolean;
  readonly error: string | null;
  pick(file: File): void;
  clear(): void;
  /**
   * Hands the photo's path to `store`, at once or when the running upload has ended, and the file then outlives the
   * form. Nothing is stored when that upload fails, or when the form has been closed meanwhile.
   */
  submit(store: (path: string | undefined) => void): void | Promise<void>;
}

const NOT_UPLOADED = 'Не удалось загрузить фото. Попробуйте снова.';

/**
 * A picked photo goes up at once. When the form closes, the uploads that no submitted record names are deleted.
 * The photo that the stored exercise had is never touched here: it may go only after the change has been saved.
 */
export function useFormPhoto(exerciseId: string, storedPath: string | undefined, onFailure: () => void): FormPhoto {
  const storage = useExercisePhotoStorage(useAuthSessionRef().current.userId);
  const [path, setPath] = useState(storedPath);
  const [running, setRunning] = useState<Promise<string | null> | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [unclaimed] = useState(() => new Set<string>());
  const isOpen = useRef(true);

  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      void storage.remove([...unclaimed]);
    };
  }, [storage, unclaimed]);

  async function upload(file: File): Promise<string | null> {
    try {
      const uploaded = await storage.upload(exerciseId, await exercisePhotoJpeg(file));
      if (isOpen.current) unclaimed.add(uploaded);
      else void storage.remove([uploaded]);
      setPath(uploaded);
      return uploaded;
    } catch (failure) {
      // A lost connection is a TypeError in the browser's own, English words.
      const isForPeople = failure instanceof Error && !(failure instanceof TypeError);
      setError((isForPeople && failure.message) || NOT_UPLOADED);
      onFailure();
      return null;
    } finally {
      setRunning(null);
    }
  }

  return {
    path,
    uploading: running !== null,
    error,
    pick(file) {
      setError(null);
      setRunning(upload(file));
    },
    clear: () => setPath(undefined),
    submit(store) {
      function claim(claimed: string | undefined) {
        store(claimed);
        if (claimed) unclaimed.delete(claimed);
      }
      if (!running) return claim(path);
      return running.then((uploaded) => {
        if (uploaded && isOpen.current) claim(uploaded);
      });
    },
  };
}
