/*
 * Follows the entry of body data from text fields to saved rows: validating and auto-filling the
 * analysis form, validating and merging tape measurements, and saving photos. Drafts hold the
 * texts as typed, with a decimal comma, while accepted input holds numbers. The photo tests
 * replace storage with stubs that log their calls, so the order of the steps can be compared as a
 * list.
 */
import { describe, expect, it } from 'vitest';
import { aMeasurement, anAnalysis } from '@/model/testing/samples';
import { bodyAnalysisDraft, mergeParsedBodyComposition, validateBodyCompositionForm } from './analysisForm';
import { validateMeasurementForm } from './measurementForm';
import { type PhotoFields, uploadMeasurementPhotos } from './measurementPhotos';
import { mergeMeasurementValues } from './measurements';

const TODAY = '2026-03-05';

describe('the analysis form', () => {
  const blank = bodyAnalysisDraft(null, TODAY);

  // Errors in fields are reported together and come before the demand for at least one figure,
  // which is why the last two rows have no `form` error. A device alone is not a figure.
  it.each([
    [{ values: { fatPercent: '0,5' } }, { fatPercent: 'От 1,0 до 70,0' }],
    [{ values: { fatPercent: 'abc', bmi: '1.' } }, { fatPercent: 'Введите число', bmi: 'Введите число' }],
    [{ device: 'Весы' }, { form: 'Впишите хотя бы один показатель' }],
    [{ segments: { fatTrunkKg: '-1' } }, { fatTrunkKg: 'Введите массу от 0 до 300 кг' }],
    [
      { measuredOn: '2026-02-30', device: 'я'.repeat(81) },
      { measuredOn: 'Укажите день анализа', device: 'Не длиннее 80 знаков' },
    ],
  ])('refuses %j', (fields, errors) => {
    expect(validateBodyCompositionForm({ ...blank, ...fields })).toEqual({ ok: false, errors });
  });

  // An empty segment part survives as `{}` and must not be dropped, since its presence later
  // clears the stored segments. A segment of 0 is a real value and enough by itself.
  it.each([
    [
      { device: ' Весы ', values: { weightKg: ' 80,25 ' } },
      { device: 'Весы', weightKg: 80.25 },
    ],
    [
      { values: { bmi: '70' }, segments: {} },
      { bmi: 70, segments: {} },
    ],
    [{ segments: { fatTrunkKg: '0' } }, { segments: { fatTrunkKg: 0 } }],
  ])('accepts %j', (fields, input) => {
    expect(validateBodyCompositionForm({ ...blank, ...fields })).toStrictEqual({
      ok: true,
      input: { measuredOn: TODAY, device: '', ...input },
    });
  });

  it('replaces what a reading filled in and never what was typed', () => {
    // Today's date is passed as auto-filled, so the sheet's date may replace it. The typed 20 is
    // in no earlier reading and therefore stays.
    const first = mergeParsedBodyComposition(
      { ...blank, values: { fatPercent: '20' } },
      { measuredOn: TODAY },
      {
        measuredOn: '2026-03-01',
        device: 'Весы',
        values: { fatPercent: 25, weightKg: 80 },
        segments: { leanTrunkKg: 25.125 },
      },
    );
    expect(first.draft).toMatchObject({
      measuredOn: '2026-03-01',
      device: 'Весы',
      values: { fatPercent: '20', weightKg: '80,0' },
      segments: { leanTrunkKg: '25,125' },
    });

    // This sheet has only the index. Device, weight and trunk still hold what the first reading
    // put in, so they are emptied rather than left over from another sheet; only the date stays,
    // because a form needs one.
    const second = mergeParsedBodyComposition(first.draft, first.autoFilled, { values: { bmi: 22 } });
    expect(second.draft).toMatchObject({
      measuredOn: '2026-03-01',
      device: '',
      values: { fatPercent: '20', weightKg: '' },
      segments: { leanTrunkKg: '' },
    });
    expect(second.autoFilled).toEqual({ measuredOn: '2026-03-01', bmi: '22,0' });
    // The date is listed although it is filled, since it still comes from the earlier sheet. The
    // typed fat percentage is not, and neither device nor segments are ever reported.
    expect(second.missing).toEqual([
      'measuredOn',
      'weightKg',
      'muscleMassKg',
      'waterPercent',
      'visceralFatLevel',
      'bmrKcal',
    ]);
  });

  it('fills only the gaps of an analysis that is being corrected', () => {
    // With no record of earlier readings, each stored text counts as typed, so 80 kg wins over the
    // sheet's 70 and only the empty index is filled.
    const stored = bodyAnalysisDraft(anAnalysis({ weightKg: 80 }), TODAY);
    const { draft } = mergeParsedBodyComposition(
      stored,
      {},
      { measuredOn: TODAY, values: { weightKg: 70, bmi: 22 }, segments: {} },
    );
    // The strict comparison also proves that a sheet with an empty segment part adds no `segments`
    // key to the draft.
    expect(draft).toStrictEqual({ ...stored, values: { ...stored.values, bmi: '22,0' } });
  });
});

describe('the measurement form', () => {
  it('needs a value or a photo', () => {
    const form = { measuredOn: TODAY, values: {} };
    // The second argument says that there is a photo, which stands in for the values.
    expect(validateMeasurementForm(form, true)).toEqual({ ok: true, input: { measuredOn: TODAY } });
    expect(validateMeasurementForm(form)).toEqual({
      ok: false,
      errors: { form: 'Впишите хотя бы одно значение или добавьте фото' },
    });
    // A photo does not excuse wrong fields: both errors are still reported.
    expect(validateMeasurementForm({ measuredOn: '', values: { armLeftCm: '5' } }, true)).toEqual({
      ok: false,
      errors: { measuredOn: 'Укажите день замера', armLeftCm: 'От 15,0 до 70,0' },
    });
  });

  it('replaces all values, but only the photos that it names', () => {
    const stored = aMeasurement({ neckCm: 38, photoFrontPath: 'front', photoBackPath: 'back' });
    // The neck is absent from the form and disappears. For photos, absence means keep, so only the
    // back, named with an explicit undefined, is removed.
    expect(mergeMeasurementValues(stored, { measuredOn: TODAY, waistCm: 80, photoBackPath: undefined })).toStrictEqual(
      aMeasurement({ measuredOn: TODAY, waistCm: 80, photoFrontPath: 'front' }),
    );
  });
});

describe('saving with photos', () => {
  // Runs one save in which the named steps fail, and returns the log, the row that was passed on
  // and the message of the error, if there was one.
  async function save(failing: readonly string[]) {
    const steps: string[] = [];
    let row: PhotoFields | undefined;
    const step = (name: string) => {
      // Logged before the throw, so a step that fails still appears in the list.
      steps.push(name);
      if (failing.includes(name)) throw new Error(name);
    };
    const failure = await uploadMeasurementPhotos(
      { photoFrontPath: 'old-front', photoBackPath: 'old-back' },
      { front: { kind: 'new', picture: 'a' }, side: { kind: 'new', picture: 'b' }, back: { kind: 'removed' } },
      {
        upload: async (angle) => {
          step(angle);
          return `new-${angle}`;
        },
        saveRow: (photos) => {
          step('row');
          row = photos;
        },
        remove: (paths) => step(`remove ${paths.join(' ')}`),
      },
    ).catch((error: Error) => error.message);
    return { steps, row, failure };
  }

  // Until the row is saved it still points at the old files, so they may go only afterwards. The
  // side had no old file, hence two removals.
  it('removes the old files after the row is saved', async () => {
    expect(await save([])).toStrictEqual({
      steps: ['front', 'side', 'row', 'remove old-front old-back'],
      row: { photoFrontPath: 'new-front', photoSidePath: 'new-side', photoBackPath: undefined },
      failure: undefined,
    });
  });

  // Uploads run one after the other and stop at the first failure, and the old files are never
  // touched. In the last row the clean-up fails as well, yet the caller still gets the first
  // error, `side`.
  it.each([
    [['front'], ['front']],
    [['side'], ['front', 'side', 'remove new-front']],
    [['row'], ['front', 'side', 'row', 'remove new-front new-side']],
    [
      ['side', 'remove new-front'],
      ['front', 'side', 'remove new-front'],
    ],
  ])('takes back only its own uploads when %j fails', async (failing, steps) => {
    expect(await save(failing)).toMatchObject({ steps, failure: failing[0] });
  });
});
