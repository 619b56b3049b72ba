// A comment is plain text with four kinds of token: mentions, pictures, links and bare addresses. Nothing else of
// markdown is read. While it is written, it is a draft: text in which a mention reads "@Name", and a list of picks.

import { isChatLink } from '../../../../bridge/is-chat-link'
import { COMMENT_PICTURE_SRC } from '../../../../bridge/tasks/task-conversation'

export type CommentPart =
  | { readonly kind: 'text'; readonly text: string }
  | { readonly kind: 'mention'; readonly name: string; readonly userId: string }
  | { readonly kind: 'picture'; readonly alt: string; readonly file: string }
  | { readonly kind: 'link'; readonly text: string; readonly href: string }

/** `start` is the offset of its at sign. */
export type MentionPick = { readonly userId: string; readonly name: string; readonly start: number }
export type CommentDraft = { readonly text: string; readonly picks: readonly MentionPick[] }

// No part of a token may hold its own opening bracket. That keeps the scan linear, whatever was typed.
const MENTION = /\[@(?<name>[^[\]\n]+)\]\(mention:(?<userId>[\w-]+)\)/g
const PICTURE = /!\[(?<alt>[^[\]\n]*)\]\((?<src>[^\s()]+)\)/
const LINK = /\[(?<text>[^[\]\n]+)\]\((?<href>[^\s()]+)\)/
const BARE_ADDRESS = /https?:\/\/(?:(?!\[@|!\[)[^\s<>])+/
const TOKEN = new RegExp([MENTION, PICTURE, LINK, BARE_ADDRESS].map(({ source }) => source).join('|'), 'g')
const TRAILING_PUNCTUATION = new Set('.,;:!?)]}\'"’”…')

const MENTION_QUERY_MAX = 40

export function commentParts(body: string, taskId: string): CommentPart[] {
  const parts: CommentPart[] = []
  let textStart = 0
  const endTextAt = (end: number) => end > textStart && parts.push({ kind: 'text', text: body.slice(textStart, end) })
  for (const token of body.matchAll(TOKEN)) {
    const read = readToken(token, taskId)
    if (!read) continue // It stays in the text around it.
    endTextAt(token.index)
    parts.push(read.part)
    textStart = token.index + read.length
  }
  endTextAt(body.length)
  return parts
}

function readToken(token: RegExpExecArray, taskId: string): { part: CommentPart; length: number } | null {
  const { name, userId, alt = '', src, text, href } = token.groups ?? {}
  const { length } = token[0]
  if (name && userId) return { part: { kind: 'mention', name, userId: userId.toLowerCase() }, length }
  if (src) {
    const [, owner, file] = COMMENT_PICTURE_SRC.exec(src) ?? []
    return file && owner?.toLowerCase() === taskId.toLowerCase()
      ? { part: { kind: 'picture', alt, file }, length }
      : null
  }
  if (text && href) return isChatLink(href) ? { part: { kind: 'link', text, href }, length } : null

  let end = length
  while (TRAILING_PUNCTUATION.has(token[0].charAt(end - 1))) end -= 1
  const address = token[0].slice(0, end)
  return isChatLink(address) ? { part: { kind: 'link', text: address, href: address }, length: end } : null
}

/** Only a pick becomes a mention: a name that was merely typed stays text. */
export function commentBody(text: string, picks: readonly MentionPick[]): string {
  let body = ''
  let cursor = 0
  for (const pick of picks.filter((one) => pickStands(text, one)).sort((a, b) => a.start - b.start)) {
    if (pick.start < cursor) continue
    const gap = text[pick.start - 1] === '!' ? ' ' : '' // "![" would begin a picture.
    body += `${text.slice(cursor, pick.start)}${gap}[@${pick.name}](mention:${pick.userId})`
    cursor = endOf(pick)
  }
  return body + text.slice(cursor)
}

export function commentDraft(body: string): CommentDraft {
  const picks: MentionPick[] = []
  let text = ''
  let cursor = 0
  for (const token of body.matchAll(MENTION)) {
    const { name = '', userId = '' } = token.groups ?? {}
    text += body.slice(cursor, token.index)
    picks.push({ userId: userId.toLowerCase(), name, start: text.length })
    text += `@${name}`
    cursor = token.index + token[0].length
  }
  return { text: text + body.slice(cursor), picks }
}

function pickStands(text: string, { name, start }: MentionPick): boolean {
  return text.startsWith(`@${name}`, start)
}

/** The mention that is being typed before the caret. */
export function mentionQuery(text: string, caret: number): { readonly start: number; readonly query: string } | null {
  const start = text.slice(0, caret).lastIndexOf('@')
  if (start < 0 || /\S/.test(text.charAt(start - 1))) return null
  const query = text.slice(start + 1, caret)
  return query.length > MENTION_QUERY_MAX || /\n|\s\s/.test(query) ? null : { start, query }
}

/** The one edit that turns `before` into `after`. */
export function changeBetween(before: string, after: string) {
  const shorter = Math.min(before.length, after.length)
  let from = 0
  while (from < shorter && before[from] === after[from]) from += 1
  let sameEnd = 0
  while (sameEnd < shorter - from && before.at(-1 - sameEnd) === after.at(-1 - sameEnd)) sameEnd += 1
  return { from, removed: before.length - from - sameEnd, added: after.length - from - sameEnd }
}

/** Moves the picks through an edit. One that the edit touches is dropped. */
export function shiftPicks(picks: readonly MentionPick[], from: number, removed: number, added: number): MentionPick[] {
  return picks.flatMap((pick) => {
    if (endOf(pick) <= from) return [pick]
    return pick.start >= from + removed ? [{ ...pick, start: pick.start + added - removed }] : []
  })
}

function endOf({ start, name }: MentionPick): number {
  return start + name.length + 1
}
