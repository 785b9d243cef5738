/*
 * Shows the catalogue's entry for an exercise's equipment with its photo, and lets an editor
 * replace or remove that photo. The equipment text is resolved to a catalogue item, and photos are
 * looked up by the id of that item, so exercises whose texts resolve to the same item share one
 * photo. The card hands its `photos` object on to the controls, which upload and remove through
 * it.
 */
import { useRef, useState } from 'react';
import { UNREADABLE_IMAGE } from '@/core/images/downscaleImage';
import {
  equipmentBrand,
  equipmentDisplayName,
  findEquipmentByName,
  withEquipmentBrand,
} from '@/model/exercises/equipment';
import type { EquipmentItem } from '@/model/exercises/tables/equipmentTable';
import { type EquipmentPhotos, useEquipmentPhotos } from '@/persistence/files/useEquipmentPhotos';
import { Button } from '@/ui/controls/Button';
import { Card } from '@/ui/controls/Card';
import { ConfirmModal } from '@/ui/dialogs/ConfirmModal';
import { FileChooser } from '@/ui/forms/FileChooser';
import { useSaving } from '@/ui/forms/useSaving';
import { Icon } from '@/ui/icons/Icon';
import { ExercisePhoto } from './ExercisePhoto';
import { exercisePhotoJpeg } from './exercisePhotoJpeg';

interface EquipmentInfoCardProps {
  /** An exercise's equipment text. One that the catalogue doesn't know has no card. */
  readonly equipment: string;
  /**
   * Adds the buttons that change the photo; left out, the card is only for reading.
   */
  readonly editable?: boolean | undefined;
}

/**
 * The title joins the catalogue's name with the brand found in the exercise's own text; the
 * description and the photo come from the item alone. The controls are keyed by the item's id, so
 * an open question or an error does not pass to other equipment.
 */
export function EquipmentInfoCard({ equipment, editable = false }: EquipmentInfoCardProps) {
  // Called before the early return, because React needs the same hooks in the same order on each
  // render, even when the text resolves to no item.
  const photos = useEquipmentPhotos();
  const item = findEquipmentByName(equipment);
  if (!item) return null;
  const path = photos.paths?.get(item.id);
  return (
    <Card variant="section" className="card--muted" data-testid="equipment-info">
      {path && <ExercisePhoto path={path} alt={item.name} zoomable />}
      <div>
        <strong>{equipmentDisplayName(withEquipmentBrand(item.name, equipmentBrand(equipment)))}</strong>
        <p className="small muted">{item.description}</p>
      </div>
      {editable && <PhotoControls key={item.id} item={item} photos={photos} />}
    </Card>
  );
}

function PhotoControls({ item, photos }: { readonly item: EquipmentItem; readonly photos: EquipmentPhotos }) {
  const chooser = useRef<HTMLInputElement>(null);
  const [asking, setAsking] = useState(false);
  const { saving, error, save } = useSaving();
  // False also while `paths` is absent. The pick button checks `paths` itself and stays disabled
  // then, so nobody is offered to add a photo where one may already exist.
  const hasPhoto = photos.paths?.has(item.id) ?? false;

  // The picture is converted inside the saved action, so a file that cannot be read ends in the
  // same error line as a failed upload, only with other words.
  const upload = (file: File) =>
    save(
      async () => photos.upload(item.id, await exercisePhotoJpeg(file)),
      // No connection will mend a file that is not a picture.
      (failure) =>
        failure instanceof Error && failure.message === UNREADABLE_IMAGE
          ? UNREADABLE_IMAGE
          : 'Не удалось загрузить фото. Проверьте интернет и попробуйте снова.',
    );

  function remove() {
    // The question closes before the request starts, so a failure is read in the card and not
    // behind a dialog.
    setAsking(false);
    void save(() => photos.remove(item.id), 'Не удалось убрать фото. Попробуйте снова.');
  }

  const pickLabel = hasPhoto ? 'Заменить фото' : 'Добавить фото своего зала';
  return (
    <>
      <FileChooser ref={chooser} accept="image/*" testId="equipment-photo-input" onPick={upload} />
      <div className="row row--wrap">
        <Button
          size="sm"
          disabled={saving || !photos.paths}
          data-testid="equipment-photo-pick"
          onClick={() => chooser.current?.click()}
        >
          <Icon name="camera" size={18} />
          {saving ? 'Загрузка…' : pickLabel}
        </Button>
        {hasPhoto && (
          <Button
            variant="ghost"
            size="sm"
            disabled={saving}
            data-testid="equipment-photo-remove"
            onClick={() => setAsking(true)}
          >
            Убрать фото
          </Button>
        )}
      </div>
      {error && (
        <p className="error-text" role="alert" data-testid="equipment-photo-error">
          {error}
        </p>
      )}
      <p className="small muted">Фото увидят ваши клиенты во всех упражнениях на этом оборудовании.</p>
      <ConfirmModal
        open={asking}
        title="Убрать фото"
        message={`Фото «${item.name}» пропадёт у вас и у клиентов.`}
        confirmLabel="Убрать"
        variant="danger"
        onConfirm={remove}
        onCancel={() => setAsking(false)}
      />
    </>
  );
}
