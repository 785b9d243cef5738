import { DEVICE_MAX_LENGTH } from '@/model/body/analysisForm';
import { pattern } from './sheetPatterns';

const END = String.raw`(?![\p{L}\d])`;

const MAKERS = [
  { name: 'InBody', printed: pattern(String.raw`inbody(?:\s*-?\s*(\d{3,4}[a-z]?|s10|h20))?${END}`, 'g') },
  { name: 'Tanita', printed: pattern(String.raw`tanita(?:\s+(?:model\s+)?([a-z]{1,3}-?\d{2,4}[a-z]*))?${END}`, 'g') },
  { name: 'Медасс', printed: pattern(String.raw`(?:медасс|medass)(?:\s+(\p{L}{2,4}-?\d{2,3}))?${END}`, 'g') },
];

/** The first maker that is printed with a model, else the first that is named at all. */
export function findDevice(lines: readonly string[]): string | undefined {
  const mentions = lines.flatMap((line) =>
    MAKERS.flatMap(({ name, printed }) =>
      Array.from(line.matchAll(printed), ([, model]) => ({ name, model: model?.toUpperCase() })),
    ),
  );
  const full = mentions.find(({ model }) => model);
  return full ? `${full.name} ${full.model}`.slice(0, DEVICE_MAX_LENGTH) : mentions[0]?.name;
}
