/*
 * Turns an unknown value into the two short texts of a coach, each of them either tidied text that
 * isn't blank or null.
 */
import { isRecord, textOrNull } from '@/core/narrow';
import { textHead } from '@/core/text/cutText';

/** The two lines under a coach's name. */
export interface About {
  readonly headline: string | null;
  readonly motto: string | null;
}

export const ABOUT_HEADLINE_MAX = 60;
export const ABOUT_MOTTO_MAX = 120;
export const emptyAbout: About = { headline: null, motto: null };

/**
 * The cut itself can leave a space at the end, hence the second trim: 59 letters, a space and one
 * more letter are cut at 60, on the space.
 */
function clipAboutText(text: string, max: number): string | null {
  return textHead(text.replace(/\s+/g, ' ').trim(), max).trim() || null;
}

export function normalizeAbout(value: unknown): About {
  if (!isRecord(value)) return emptyAbout;
  return {
    headline: clipAboutText(textOrNull(value['headline']) ?? '', ABOUT_HEADLINE_MAX),
    motto: clipAboutText(textOrNull(value['motto']) ?? '', ABOUT_MOTTO_MAX),
  };
}

export function isAboutEmpty(about: About): boolean {
  return about.headline === null && about.motto === null;
}
