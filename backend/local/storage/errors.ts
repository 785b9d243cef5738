import { Refusal } from '../http/reply';

const ERRORS = {
  badRequest: [400, 'invalid_request', 'Invalid request'],
  badPath: [400, 'InvalidKey', 'Invalid key'],
  badSignature: [400, 'InvalidJWT', 'The address is false or has expired'],
  badToken: [401, 'Unauthorized', 'JWT expired or invalid'],
  forbidden: [403, 'Unauthorized', 'new row violates row-level security policy'],
  noBucket: [404, 'Bucket not found', 'Bucket not found'],
  notFound: [404, 'not_found', 'Object not found'],
  duplicate: [409, 'Duplicate', 'The resource already exists'],
  tooLarge: [413, 'Payload too large', 'The object exceeded the maximum allowed size'],
  wrongType: [415, 'invalid_mime_type', 'This type of file is not supported'],
  internal: [500, 'internal', 'Internal error'],
} as const;

export function storageRefusal(reason: keyof typeof ERRORS): Refusal {
  const [status, error, message] = ERRORS[reason];
  return new Refusal(status, { statusCode: String(status), error, message });
}
