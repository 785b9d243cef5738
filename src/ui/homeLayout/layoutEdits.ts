import { moveListItem, toggleInList } from '@/model/regulation/clauseEditing';
import type { HomeLayout } from './homeLayout';

/**
 * One press must show on the home screen, so it passes over the blocks that can't be seen there; when only such blocks
 * lie that way, it moves by one. The `fixed` blocks are not in the editor at all and keep their places.
 */
export function moveLayoutBlock(
  layout: HomeLayout,
  id: string,
  direction: -1 | 1,
  passOver: ReadonlySet<string>,
  fixed: ReadonlySet<string> = new Set(),
): HomeLayout {
  const movable = layout.order.filter((block) => !fixed.has(block));
  const from = movable.indexOf(id);
  if (from < 0 || movable[from + direction] === undefined) return layout;

  const ahead = direction > 0 ? movable.slice(from + 1) : movable.slice(0, from).reverse();
  const passed = Math.max(
    0,
    ahead.findIndex((block) => !passOver.has(block)),
  );
  const moved = moveListItem(movable, from, from + direction * (passed + 1));
  return { ...layout, order: layout.order.flatMap((block) => (fixed.has(block) ? block : moved.splice(0, 1))) };
}

export function toggleBlockHidden(layout: HomeLayout, id: string): HomeLayout {
  return { ...layout, hidden: toggleInList(layout.hidden, id, !layout.hidden.includes(id)) };
}

export function setBlockBackground(layout: HomeLayout, id: string, value: string | undefined): HomeLayout {
  const { [id]: _replaced, ...others } = layout.bg;
  return { ...layout, bg: value ? { ...others, [id]: value } : others };
}
