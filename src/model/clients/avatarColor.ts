export const AVATAR_PALETTE = ['#6d5dfc', '#ff7a9c', '#3fd0c9', '#ffb547', '#8ea0ff', '#7ad17a', '#ff8a65'] as const;

/** The card's own colour when it is a usable one, else the palette's colour for the initials. */
export function avatarColor(stored: string | null | undefined, initials: string): string {
  return stored && /^#[0-9a-f]{6}$/i.test(stored) ? stored : paletteColorFor(initials);
}

/** The same text always gets the same colour. */
export function paletteColorFor(text: string): string {
  let index = 0;
  for (let i = 0; i < text.length; i++) index = (index * 31 + text.charCodeAt(i)) % AVATAR_PALETTE.length;
  return AVATAR_PALETTE[index] ?? AVATAR_PALETTE[0];
}
