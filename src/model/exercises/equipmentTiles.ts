import { findEquipmentByName } from './equipment';
import { EQUIPMENT, type EquipmentGroup, type EquipmentItem, type EquipmentName } from './tables/equipmentTable';

type TileIcon = 'bodyweight' | 'barbell' | 'dumbbells' | 'kettlebell' | 'machine' | 'cable' | 'treadmill' | 'gear';

/** A tile stands for one item, or opens a choice among the items of its groups. */
export interface EquipmentTile {
  readonly key: string;
  readonly label: string;
  readonly icon: TileIcon;
  readonly item?: EquipmentName;
  readonly groups?: readonly EquipmentGroup[];
}

export const CARDIO_TILE: EquipmentTile = { key: 'cardio', label: 'Кардио', icon: 'treadmill', groups: ['Кардио'] };

/** Also of whatever the catalogue doesn't know. */
export const MORE_TILE: EquipmentTile = {
  key: 'more',
  label: 'Ещё',
  icon: 'gear',
  groups: ['Свободные веса', 'Своё тело и снаряды'],
};

export const EQUIPMENT_TILES: readonly EquipmentTile[] = [
  { key: 'bodyweight', label: 'Свой вес', icon: 'bodyweight', item: 'Без оборудования' },
  { key: 'barbell', label: 'Штанга', icon: 'barbell', item: 'Штанга' },
  { key: 'dumbbells', label: 'Гантели', icon: 'dumbbells', item: 'Гантели' },
  { key: 'kettlebell', label: 'Гиря', icon: 'kettlebell', item: 'Гиря' },
  { key: 'machines', label: 'Тренажёр', icon: 'machine', groups: ['Тренажёры'] },
  { key: 'cables', label: 'Блок', icon: 'cable', groups: ['Блоки и рамы'] },
  CARDIO_TILE,
  MORE_TILE,
];

export function equipmentTileOptions(tile: EquipmentTile): EquipmentItem[] {
  return EQUIPMENT.filter(({ name }) => tile.groups && equipmentTileOf(name) === tile);
}

export function equipmentTileOf(equipment: string): EquipmentTile {
  const entry = findEquipmentByName(equipment);
  // The tiles of single items stand first, so they win over the tile of their group.
  const holds = ({ item, groups }: EquipmentTile) => entry && (item === entry.name || groups?.includes(entry.group));
  return EQUIPMENT_TILES.find(holds) ?? MORE_TILE;
}

export function equipmentIcon(equipment: string): TileIcon {
  return equipmentTileOf(equipment).icon;
}
