import { compareNames } from '@/core/text/compareText';
import type { Exercise } from '@/model/records/exercise';
import { EQUIPMENT, type EquipmentGroup, type EquipmentItem } from './tables/equipmentTable';

// An exercise's equipment is a text: a catalogue name, that name with a brand, or anything that the coach typed.

const EQUIPMENT_BRAND_SEPARATOR = ' · ';

const BRANDED_EQUIPMENT_GROUPS: readonly EquipmentGroup[] = ['Тренажёры', 'Блоки и рамы', 'Кардио'];

const ITEM_BY_NAME = new Map(EQUIPMENT.map((item) => [item.name.toLowerCase(), item]));

/** Whatever the case and the brand. */
export function findEquipmentByName(text: string | null | undefined): EquipmentItem | undefined {
  const [name] = splitEquipmentBrand(text ?? '');
  return ITEM_BY_NAME.get(name.trim().toLowerCase());
}

function splitEquipmentBrand(text: string): [name: string, brand: string] {
  const at = text.indexOf(EQUIPMENT_BRAND_SEPARATOR);
  return at < 0 ? [text, ''] : [text.slice(0, at), text.slice(at + EQUIPMENT_BRAND_SEPARATOR.length).trim()];
}

/** Only a catalogue item has a brand: in any other text the separator is just a part of it. */
export function equipmentBrand(text: string): string {
  return findEquipmentByName(text) ? splitEquipmentBrand(text)[1] : '';
}

export function withEquipmentBrand(name: string, brand: string): string {
  return brand.trim() ? `${name}${EQUIPMENT_BRAND_SEPARATOR}${brand.trim()}` : name;
}

export function canonicalEquipmentName(text: string): string {
  return findEquipmentByName(text)?.name ?? text.trim();
}

export function equipmentDisplayName(text: string): string {
  return findEquipmentByName(text)?.id === 'bodyweight' ? 'Свой вес' : text;
}

/** A new exercise of the coach starts without equipment, which is then not worth a tag. */
export function exerciseEquipmentLabel({ equipment, source }: Pick<Exercise, 'equipment' | 'source'>): string {
  return source !== 'builtin' && findEquipmentByName(equipment)?.id === 'bodyweight' ? '' : equipment.trim();
}

/** The catalogue's items in its order, then the coach's own by the alphabet. */
export function equipmentFilterOptions(exercises: readonly Pick<Exercise, 'equipment'>[]): string[] {
  const names = new Set(exercises.map(({ equipment }) => canonicalEquipmentName(equipment)));
  const own = [...names].filter((name) => name && !findEquipmentByName(name));
  return [...EQUIPMENT.map(({ name }) => name).filter((name) => names.has(name)), ...own.sort(compareNames)];
}

export function equipmentTakesBrand(item: EquipmentItem | null | undefined, brand: string): boolean {
  if (!item || item.id === 'bodyweight') return false;
  // A brand that was stored for a barbell earlier must stay in sight, so that it can be cleared.
  return BRANDED_EQUIPMENT_GROUPS.includes(item.group) || brand.trim() !== '';
}
