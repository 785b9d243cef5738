/** False when the browser lets nobody copy. */
export async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    return copySelected(text);
  }
}

/** A page in another page's frame, as in Telegram's web client, is refused the clipboard but not this. */
function copySelected(text: string): boolean {
  const line = document.createElement('pre');
  line.textContent = text;
  document.body.append(line);
  getSelection()?.selectAllChildren(line);
  const copied = document.execCommand('copy');
  line.remove();
  return copied;
}
