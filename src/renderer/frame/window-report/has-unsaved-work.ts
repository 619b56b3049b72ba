const EDITABLE = '[contenteditable=""], [contenteditable="true"], [contenteditable="plaintext-only"]'

/** Words that someone has typed and not sent or saved: forms of one line don't count. */
export function hasUnsavedWork(part: ParentNode): boolean {
  const typed = [...part.querySelectorAll('textarea')].some(({ value }) => value.trim() !== '')
  return typed || [...part.querySelectorAll(EDITABLE)].some(({ textContent }) => textContent?.trim())
}
