/** As the `ref` of a form's answer: its button stays under the thumb, so the answer may appear out of sight. */
export function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'center' });
}
