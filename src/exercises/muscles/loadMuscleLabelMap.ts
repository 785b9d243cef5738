/*
 * Downloads the body picture and the label picture of one figure view, reads their pixels through
 * a canvas and has them combined into one label map. Two maps keep the state: promises, so that
 * simultaneous requests share one load, and finished results, which can be read at once without
 * waiting for a promise.
 */
import { buildMuscleLabelMap, type FigureView, type MuscleLabelMap, type Pixels } from './muscleLabelMap';

// Made by `npm run figure` from the outlines in tools/muscleFigure.
const PICTURES: Readonly<Record<FigureView, { body: URL; labels: URL }>> = {
  front: {
    body: new URL('./pictures/front.png', import.meta.url),
    labels: new URL('./pictures/front-labels.png', import.meta.url),
  },
  back: {
    body: new URL('./pictures/back.png', import.meta.url),
    labels: new URL('./pictures/back-labels.png', import.meta.url),
  },
};

const requested = new Map<FigureView, Promise<MuscleLabelMap>>();
const arrived = new Map<FigureView, MuscleLabelMap>();

/** Built once and shared by all figures. A failure is not remembered, so the next figure tries again. */
export function loadMuscleLabelMap(view: FigureView): Promise<MuscleLabelMap> {
  const known = requested.get(view);
  if (known) return known;
  const { body, labels } = PICTURES[view];
  const loading = Promise.all([readPixels(body.href), readPixels(labels.href)]).then((pictures) =>
    buildMuscleLabelMap(...pictures),
  );
  requested.set(view, loading);
  // This branch handles the rejection only for itself. The caller gets the same failing promise
  // and has to handle it too.
  loading.then(
    (map) => arrived.set(view, map),
    (error: unknown) => {
      requested.delete(view);
      console.error(error);
    },
  );
  return loading;
}

export function arrivedMuscleLabelMap(view: FigureView): MuscleLabelMap | undefined {
  return arrived.get(view);
}

async function readPixels(address: string): Promise<Pixels> {
  const image = new Image();
  await new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = () => reject(new Error(`muscle figure: не загрузилась ${address}`));
    // Set last, so that both handlers are in place before the loading starts.
    image.src = address;
  });
  // The natural size gives one canvas pixel for each picture pixel; scaling would blend
  // neighbouring labels into numbers of other muscles.
  const { naturalWidth: width, naturalHeight: height } = image;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('muscle figure: нет 2d-контекста');
  context.drawImage(image, 0, 0);
  return context.getImageData(0, 0, width, height);
}
