/*
 * Gives the clients with a login pictures to look at: for each chosen measurement and each angle
 * it reads a drawn figure, stores it as an object and writes its path into the measurement's row.
 * The rows must be stored before, since an update that finds none passes without an error.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { toDbId } from '@/core/ids/dbIds';
import { MEASUREMENT_PHOTO_ANGLES } from '@/model/body/measurementPhotos';
import { MEASUREMENT_PHOTOS_BUCKET } from '@/persistence/files/buckets';
import { measurementPhotoFolder } from '@/persistence/files/measurementPhotoStorage';
import { columnName } from '@/persistence/rows/columns';
import type { Queries } from '../../../backend/local/database';
import { putObject } from '../../../backend/local/storage/objects';
import { ROOT } from '../../packageProgram';
import type { GeneratedCoach } from '../generateCoach';
import { cardsWithLogin } from '../storeCoach';

/** The first and the last measurement of the clients with a login. The drawn figures of the guide stand in for them. */
export async function storePhotos(
  tx: Queries,
  filesFolder: string,
  coachId: string,
  generated: GeneratedCoach,
): Promise<void> {
  for (const { id: clientId, gender = 'female' } of cardsWithLogin(generated)) {
    const own = generated.state.bodyMeasurements.filter((measurement) => measurement.clientId === clientId);
    // Goes by the order in the document. Of five measurements it takes places 0 and 4, a single
    // one is taken once, and none gives no photos.
    for (const { id } of own.filter((_, place) => place === 0 || place === own.length - 1)) {
      for (const { angle, field } of MEASUREMENT_PHOTO_ANGLES) {
        // No slash stands between the folder and the id, so the folder must end with one.
        const path = `${measurementPhotoFolder(coachId, clientId)}${toDbId(id)}/${angle}.jpg`;
        const bytes = await readFile(join(ROOT, 'public', 'measurements', `${gender}-${angle}.jpg`));
        const upload = { bucket: MEASUREMENT_PHOTOS_BUCKET, path, type: 'image/jpeg', bytes, replaces: false };
        await putObject(tx, filesFolder, upload);
        // A column name cannot be a query parameter, so it is put into the text. It comes from the
        // constant list of angles, not from input.
        await tx.query(`update public.body_measurements set ${columnName(field)} = $2 where id = $1`, [
          toDbId(id),
          path,
        ]);
      }
    }
  }
}
