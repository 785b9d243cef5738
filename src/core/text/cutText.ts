/** A longer text is cut so that with its «…» it has at most so many characters. */
export function cutText(text: string, limit: number): string {
  return text.length > limit ? `${textHead(text, limit - 1)}…` : text;
}

/** The first characters, but never half an emoji, which draws as a box and which Telegram refuses. */
export function textHead(text: string, length: number): string {
  return text.slice(0, length).replace(/[\ud800-\udbff]$/, '');
}
