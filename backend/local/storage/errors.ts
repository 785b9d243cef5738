import { Refusal } from '../http/reply';

const ERRORS = {
  badRequest: [400, 'invalid_request', 'Invalid request'],
  badPath: [400, 'InvalidKey', 'Invalid key'],
  badSignature: [400, 'InvalidJWT', 'The address is false or has expired'],
  badToken: [403, 'Unauthorized', '"exp" claim timestamp check failed'],
  forbidden: [403, 'Unauthorized', 'new row violates row-level security policy'],
  noBucket: [404, 'Bucket not found', 'Bucket not found'],
  notFound: [404, 'not_found', 'Object not found'],
  duplicate: [409, 'Duplicate', 'The resource already exists'],
  tooLarge: [413, 'Payload too large', 'The object exceeded the maximum allowed size'],
  wrongType: [415, 'invalid_mime_type', 'This type of file is not supported'],
  internal: [500, 'internal', 'Internal error'],
} as const;

/** As on a hosted project: whatever the reason, the answer's own status is 400, and the real one stands in the body. */
export function storageRefusal(reason: keyof typeof ERRORS): Refusal {
  const [status, error, message] = ERRORS[reason];
  return new Refusal(status === 500 ? status : 400, { statusCode: String(status), error, message });
}
