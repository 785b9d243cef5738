/** The device's own contact picker, which only some mobile browsers have. */
import { isRecord, isText, listOf } from '@/core/narrow';

export interface PhoneContact {
  readonly name: string;
  readonly phone: string;
}

export function isContactPickerAvailable(): boolean {
  return contactPicker() !== null;
}

/** Null when nothing of use was picked. A picker that refuses to open throws. */
export async function pickPhoneContact(): Promise<PhoneContact | null> {
  const [picked] = listOf(await contactPicker()?.());
  if (!isRecord(picked)) return null;
  const contact = { name: firstFilled(picked['name']), phone: firstFilled(picked['tel']) };
  return contact.name || contact.phone ? contact : null;
}

function contactPicker(): (() => unknown) | null {
  const contacts = 'contacts' in navigator ? navigator.contacts : null;
  const select = isRecord(contacts) ? contacts['select'] : null;
  return typeof select === 'function' ? () => select.call(contacts, ['name', 'tel'], { multiple: false }) : null;
}

function firstFilled(entries: unknown): string {
  const texts = listOf(entries).filter(isText);
  return texts.map((text) => text.trim()).find(Boolean) ?? '';
}
