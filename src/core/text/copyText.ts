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
  document.addEventListener('copy', (event) => copyPlain(event, text), { once: true });
  const copied = document.execCommand('copy');
  line.remove();
  return copied;
}

/** With its markup, a chat would take a link for a piece of code. */
function copyPlain(event: ClipboardEvent, text: string): void {
  event.clipboardData?.setData('text/plain', text);
  event.preventDefault();
}
