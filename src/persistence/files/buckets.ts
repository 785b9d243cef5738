// The fifth bucket, that of the receipts, stands with their rules in model/money/payments/receiptFiles.
export const AVATARS_BUCKET = 'avatars';
export const EXERCISE_PHOTOS_BUCKET = 'exercise-photos';
export const BODY_COMPOSITION_PDF_BUCKET = 'body-composition-pdfs';
export const MEASUREMENT_PHOTOS_BUCKET = 'body-measurement-photos';
