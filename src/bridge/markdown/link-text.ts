/** What could end a link's text or begin markup inside it. An ampersand does so only as the start of an entity. */
const MARKUP = /[\\`*_~[\]<|]|&(?=#?\w+;)/g

/** Escapes a name so that it reads back unchanged from between a link's brackets. */
export function escapeLinkText(text: string): string {
  // A literal line break would end a heading or a table row, and two would end any link.
  return text.replace(MARKUP, '\\$&').replace(/[\r\n]/g, (lineBreak) => `&#${lineBreak.charCodeAt(0)};`)
}

/**
 * Gives the markdown written so far, ready for a mention, page link or chip to follow: a "!" at its end is escaped,
 * since together with the link it would read as a picture.
 */
export function escapeBangBeforeMention(written: string): string {
  if (!written.endsWith('!')) return written
  let backslashes = 0
  while (written.at(-2 - backslashes) === '\\') backslashes += 1
  return backslashes % 2 === 0 ? `${written.slice(0, -1)}\\!` : written
}

/** The text after `prefix`, or null for anything that isn't a text with that prefix. */
export function textAfter(prefix: string, value: unknown): string | null {
  return typeof value === 'string' && value.startsWith(prefix) ? value.slice(prefix.length) : null
}
