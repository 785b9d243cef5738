/*
 * Lists the measurements as rows, newest at the top, each with a photo if it has one, a summary of
 * its values and the buttons that the role may use. A click on a row reports its id to the parent,
 * which owns the selection and passes it back as the selected id. Editing and removing are
 * likewise only reported through callbacks, so the list itself changes nothing.
 */
import { BodyRecordRow, type BodyRole, byClientMark, RowAction } from '@/body/parts/BodyRecordRow';
import { bodyRecordPermissions } from '@/model/body/bodyRecords';
import { listMeasurementPhotoPaths } from '@/model/body/measurementPhotos';
import { measurementSummaryText, pluralMeasurements } from '@/model/body/measurementTrends';
import type { BodyMeasurement } from '@/model/records/body';
import { MeasurementPhoto } from './MeasurementPhoto';

interface MeasurementHistoryProps {
  /**
   * Expected oldest first. The rows are drawn from a reversed copy, so the caller's array keeps
   * its order for the chart and the trends.
   */
  readonly measurements: readonly BodyMeasurement[];
  readonly role: BodyRole;
  /**
   * With undefined, no row is marked as selected.
   */
  readonly selectedId: string | undefined;
  readonly onSelect: (id: string) => void;
  /**
   * Undefined hides the edit button on every row, whatever the permissions say. The same holds for
   * removal below.
   */
  readonly onEdit: ((measurement: BodyMeasurement) => void) | undefined;
  readonly onRemove: ((measurement: BodyMeasurement) => void) | undefined;
}

export function MeasurementHistory({
  measurements,
  role,
  selectedId,
  onSelect,
  onEdit,
  onRemove,
}: MeasurementHistoryProps) {
  return (
    <section className="stack stack--tight" data-testid="measure-history">
      <div className="row">
        <h3 className="grow">Замеры</h3>
        <small className="muted">{pluralMeasurements(measurements.length)}</small>
      </div>
      <ul className="ms-history">
        {measurements.toReversed().map((measurement) => {
          const { id } = measurement;
          // Only the first photo path becomes the row's picture. A measurement without photos
          // gives undefined, and the row gets no picture.
          const [photo] = listMeasurementPhotoPaths(measurement);
          // Permissions are worked out for each record, not once for the list, so rows can differ
          // in their buttons. A button needs both the permission and its callback.
          const may = bodyRecordPermissions(role, measurement);
          return (
            <BodyRecordRow
              key={id}
              record={measurement}
              testId="measure"
              picture={photo && <MeasurementPhoto path={photo} alt="Фото замера" />}
              meta={
                (measurementSummaryText(measurement) || 'значения не указаны') +
                byClientMark(measurement, role, 'добавил')
              }
              selected={id === selectedId}
              onClick={() => onSelect(id)}
            >
              {may.edit && onEdit && (
                <RowAction
                  icon="edit"
                  label="Изменить замер"
                  testId={`measure-edit-${id}`}
                  onClick={() => onEdit(measurement)}
                />
              )}
              {may.remove && onRemove && (
                <RowAction
                  icon="trash"
                  label="Удалить замер"
                  testId={`measure-remove-${id}`}
                  onClick={() => onRemove(measurement)}
                />
              )}
            </BodyRecordRow>
          );
        })}
      </ul>
      <p className="small muted">
        Нажмите на замер, чтобы выделить его на графике.
        {role === 'coach' && ' Клиент видит те же замеры в своём приложении.'}
      </p>
    </section>
  );
}
