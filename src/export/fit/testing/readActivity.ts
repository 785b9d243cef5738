import { Decoder, Stream } from '@garmin/fitsdk';

/** The messages of an activity file, by the format's own decoder. Throws at a wrong checksum. */
export function readActivity(bytes: Uint8Array | undefined) {
  const decoder = () => new Decoder(Stream.fromByteArray([...(bytes ?? [])]));
  if (!decoder().checkIntegrity()) throw new Error('The activity file is damaged');
  const { messages, errors } = decoder().read();
  if (errors.length > 0) throw new AggregateError(errors, 'The activity file could not be read');
  return messages;
}
