/** Nothing to be seen: only white space and invisible characters, such as a pasted zero-width space. */
export function isBlank(text: string): boolean {
  return /^[\s\p{Cc}\p{Default_Ignorable_Code_Point}\u2800]*$/u.test(text);
}
