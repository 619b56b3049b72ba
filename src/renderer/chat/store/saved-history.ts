// A chat shows its saved rows, then the turns sent from this page. Each read of the thread moves turns from the second
// into the first, and every message must show exactly once on the way.
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { ChatRefusal, ChatThreadRead } from '../../../bridge/chat/chat-answers'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { foldPieces } from '../../shared/conversation/fold-pieces'
import { activeTurn, type ChatTurn, CLOSED_REASONS, mayBeLost, type OpenChat, restart } from './open-chat'
import type { StagedFile } from './staged-files'

/** "failed": the call was rejected. */
export type ThreadAnswer = ChatThreadRead | ChatRefusal | { readonly status: 'failed' }

/** How things stood when a read went out. */
export type HistoryRead = {
  readonly threadId: string
  readonly listedAt: string | null
  /** The request ids of the turns that had ended. Only these can the answer hold in full. */
  readonly drop: readonly string[]
}

export function endedTurnIds(chat: OpenChat): string[] {
  const running = activeTurn(chat)
  return chat.turns.filter((turn) => turn !== running).map(({ requestId }) => requestId)
}

/** The first read of a thread, or its retry. */
export function threadRead(chat: OpenChat, read: HistoryRead, answer: ThreadAnswer): OpenChat {
  if (chat.threadId !== read.threadId || chat.saved?.status !== 'loading') return chat
  if (answer.status === 'ok') return withHistory(chat, read, answer)
  const reason = CLOSED_REASONS.find((closed) => closed === answer.status)
  return reason
    ? { ...restart(chat, reason), saved: { status: 'closed', reason } }
    : { ...chat, saved: { status: 'failed' } }
}

export function needsCatchUp(chat: OpenChat, { lastMessageAt }: ChatThreadRow): boolean {
  const { saved } = chat
  if (activeTurn(chat)) return false
  if (saved === null) return lastMessageAt !== null
  return saved.status === 'ready' && (saved.behind || saved.listedAt !== lastMessageAt)
}

/** A quiet read after the list has shown that the thread moved on. */
export function threadCaughtUp(chat: OpenChat, read: HistoryRead, answer: ThreadAnswer): OpenChat {
  const { saved } = chat
  if (chat.threadId !== read.threadId || (saved && saved.status !== 'ready')) return chat
  if (answer.status === 'ok') return withHistory(chat, read, answer)
  return saved && !saved.behind ? { ...chat, saved: { ...saved, behind: true } } : chat
}

function withHistory(chat: OpenChat, { drop, listedAt }: HistoryRead, answer: ChatThreadRead): OpenChat {
  const savedCopies = findSavedCopies(chat, answer.rows)
  const lastSaved = chat.turns.findLastIndex(
    (turn) => drop.includes(turn.requestId) && isSavedInFull(turn, savedCopies.get(turn) ?? [], answer.rows),
  )
  // Turns before that one leave with it. They would otherwise show below messages that came after them. A message that
  // the server refused, or that never reached it, stays until it is sent again: it may be nowhere else.
  const neverCame = (turn: ChatTurn) => (turn.notSent && turn.refusal) || (mayBeLost(turn) && !savedCopies.has(turn))
  const isSentAgain = ({ message, files, returned }: ChatTurn, at: number) =>
    chat.turns.some((later, laterAt) => {
      const holds = ({ file }: StagedFile) =>
        later.files.some((other) => other.file.name === file.name && other.file.size === file.size)
      return laterAt > at && !later.notSent && later.message === message && (returned || files.every(holds))
    })
  const turns = chat.turns.filter((turn, at) => at > lastSaved || (neverCame(turn) && !isSentAgain(turn, at)))
  const shownAsTurns = new Set(turns.flatMap((turn) => savedCopies.get(turn) ?? []))
  return {
    ...chat,
    turns,
    webLink: answer.webLink,
    title: answer.title,
    saved: {
      status: 'ready',
      rows: answer.rows.filter((row) => !shownAsTurns.has(row)),
      ...(answer.hasOlder && { hasOlder: true }),
      listedAt,
      behind: false,
    },
  }
}

/** Each turn's question and answer among the new rows. The server keeps no request ids, so the text has to do. */
function findSavedCopies({ saved, turns }: OpenChat, rows: readonly AskRow[]): Map<ChatTurn, readonly AskRow[]> {
  const knownIds = new Set(saved?.status === 'ready' ? saved.rows.map(({ id }) => id) : [])
  const copies = new Map<ChatTurn, readonly AskRow[]>()
  let before = rows.length
  for (const turn of turns.toReversed()) {
    const start = rows.findLastIndex(
      (row, at) => at < before && row.kind === 'question' && row.text === turn.message && !knownIds.has(row.id),
    )
    if (turn.notSent || start < 0) continue
    const end = rows.findIndex((row, at) => at > start && row.kind === 'question')
    copies.set(turn, rows.slice(start, end < 0 ? undefined : end))
    before = start
  }
  return copies
}

/** A turn that went wrong shows more than its saved rows do: the text before a break, an error, that it was stopped. */
function isSavedInFull(turn: ChatTurn, copy: readonly AskRow[], rows: readonly AskRow[]): boolean {
  const { ended, markdown } = foldPieces(turn.pieces)
  if (ended === 'finished') return true
  const savedTexts = copy.flatMap((row) => (row.kind === 'answer' && row.markdown !== '' ? row.markdown : []))
  // "You stopped this answer" shows until somebody writes again, unless the server got further than this page.
  const isJustStopped = ended === 'cancelled' && copy.at(-1) === rows.at(-1) && savedTexts.join('\n\n') === markdown
  return savedTexts.length > 0 && !isJustStopped
}
