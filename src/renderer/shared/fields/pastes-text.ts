/**
 * Whether copied words or cells are being pasted. Their text is wanted, not the picture that a word processor or a
 * spreadsheet adds. A copied picture can come with an address or a name, but has no words to read.
 */
export function pastesText(copied: DataTransfer): boolean {
  const html = copied.getData('text/html')
  if (/<table[\s>]/i.test(html)) return true
  const { body } = new DOMParser().parseFromString(html, 'text/html')
  for (const unread of body.querySelectorAll('style, script, template')) unread.remove()
  return body.textContent.trim() !== ''
}
