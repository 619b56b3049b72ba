// The ways in which the composer changes a draft, besides typing.

/** The at sign starts a word, so an email address is no mention. */
const MENTION = /(?<![^\s(])@([\p{L}\p{M}\p{N}._'’-]*)$/u
const MAX_MENTION_LENGTH = 40

/** `start` is the position of the at sign, and `query` what was typed after it. */
export type Mention = { readonly start: number; readonly query: string }
export type DraftEdit = { readonly text: string; readonly caret: number }

/** The mention that ends at the caret. */
export function mentionAt(text: string, caret: number): Mention | null {
  const query = MENTION.exec(text.slice(Math.max(0, caret - MAX_MENTION_LENGTH - 2), caret))?.[1]
  return query === undefined || query.length > MAX_MENTION_LENGTH ? null : { start: caret - query.length - 1, query }
}

export function withoutMention(draft: string, { start, query }: Mention): DraftEdit {
  return { text: draft.slice(0, start) + draft.slice(start + 1 + query.length), caret: start }
}

export function withPersonMention(draft: string, { start, query }: Mention, name: string): DraftEdit {
  const upToCaret = `${draft.slice(0, start)}@${name} `
  return { text: upToCaret + draft.slice(start + 1 + query.length).replace(/^ /, ''), caret: upToCaret.length }
}

export function withAddedText(draft: string, text: string): string {
  return append(draft, text.trim())
}

/** Adds a markdown link. Neither the title nor the address can end it early. */
export function withCortexDocument(draft: string, title: string, link: string): string {
  const label = title.replace(/\s+/g, ' ').replace(/[\\[\]<>`*_~]/g, '\\$&')
  const address = link.replaceAll('(', '%28').replaceAll(')', '%29')
  return append(draft, `[${label}](${address}) `)
}

function append(draft: string, text: string): string {
  return /\S$/.test(draft) ? `${draft} ${text}` : draft + text
}
