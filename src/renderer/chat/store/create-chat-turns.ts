import type { AnswerMessage } from '../../../bridge/answers/stream-piece'
import type { CardAnswer } from '../../../bridge/chat/card-answer'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import { lateNoteFromHere, withSubject } from '../../shared/navigation/late-notes'
import { beginWork } from '../../shared/unsent/begin-work'
import { holdUntilSent } from '../../shared/unsent/unsent-work'
import { CHAT_COPY } from '../chat-copy'
import { changeChat, isOnScreen, keep, keepInputOf } from './chat-desk'
import type { ChatApi, ChatStateCell } from './create-chat-state'
import { activeTurn, addPiece, addTurn, changeTurn, type OpenChat, startAnswered } from './open-chat'
import { readStagedFiles } from './staged-files'

type Deps = {
  readonly api: ChatApi
  readonly cell: ChatStateCell
  readonly newId: () => string
  /** The thread has probably moved on. Also called for a chat that was closed while its answer ran. */
  readonly onTurnEnded: () => void
}

/** Sends messages, and adds their answers to the open chats. One turn runs in a chat at a time. */
export function createChatTurns({ api, cell, newId, onTurnEnded }: Deps) {
  /** The requests whose files are still being read. Main doesn't know them yet, so they are stopped here. */
  const readingFiles = new Set<string>()

  /** Says whether the message was taken. If not, nothing has changed. `keepDraft` is for a text that wasn't typed. */
  function send(key: string, text: string, { keepDraft = false } = {}): boolean {
    const chat = cell.chatOf(key)
    if (!chat || activeTurn(chat)) return false
    // Without its thread it would start anew in the chosen workspace, which is another company.
    if (chat.elsewhere !== null && chat.threadId === null) {
      const notice = CHAT_COPY.belongsElsewhere(chat.elsewhere)
      cell.updateChat(key, (now) => ({ ...now, notices: [...now.notices.filter((one) => one !== notice), notice] }))
      return false
    }
    const message = text.trim()
    const files = keepDraft ? [] : chat.files.map((staged) => ({ ...staged, failed: false }))
    const handoff = keepDraft ? null : chat.handoff
    // A hand-off carries text only.
    if (files.length > 0 ? handoff : !message) return false
    const requestId = newId()
    const withTurn = addTurn(chat, { requestId, message, card: null, files, handoff })
    begin(key, keepDraft ? withTurn : { ...withTurn, draft: '', files: [], handoff: null })
    void holdUntilSent(settle(key, requestId, startMessage({ ...chat, files, handoff }, requestId, message)))
    return true
  }

  async function startMessage(chat: OpenChat, requestId: string, message: string): Promise<ChatStart> {
    const { threadId, handoff, agentId, draftModel } = chat
    if (handoff) return api.handOff(threadId, requestId, message, handoff.agentId)
    const options = threadId ? undefined : { agentId: agentId ?? undefined, modelId: draftModel ?? undefined }
    if (chat.files.length === 0) {
      return options ? api.start(null, requestId, message, options) : api.start(threadId, requestId, message)
    }

    const { workspaceId, isOver } = beginWork()
    readingFiles.add(requestId)
    const read = await readStagedFiles(chat.files)
    const wasStopped = !readingFiles.delete(requestId)
    if (wasStopped || isOver()) return { status: 'cancelled', created: null }
    if (read.status !== 'ok') return { ...read, created: null }
    return api.start(threadId, requestId, message, { ...options, ...(!threadId && { workspaceId }), files: read.files })
  }

  /** Like `send`, but the composer keeps what it holds. */
  function answerCard(key: string, text: string, card: CardAnswer): boolean {
    const chat = cell.chatOf(key)
    const message = text.trim()
    if (!chat?.threadId || !message || activeTurn(chat)) return false
    const requestId = newId()
    begin(key, addTurn(chat, { requestId, message, card, files: [], handoff: null }))
    void holdUntilSent(settle(key, requestId, api.answerCard(chat.threadId, requestId, message, card)))
    return true
  }

  function begin(key: string, withTurn: OpenChat) {
    cell.updateDesk((desk) => changeChat(keep(desk, key), key, () => withTurn))
  }

  async function settle(key: string, requestId: string, start: Promise<ChatStart>) {
    const say = lateNoteFromHere()
    const sentFrom = cell.chatOf(key)
    const answer = await start.catch((error) => {
      console.error('chat.start_failed', error)
      return 'failed' as const
    })
    cell.updateChat(key, (chat) => startAnswered(chat, requestId, answer))
    const chat = cell.chatOf(key)
    if (chat && !activeTurn(chat)) onTurnEnded()
    if (sentFrom && !isOnScreen(cell.get().desk, key)) {
      const after = chat ?? startAnswered(sentFrom, requestId, answer)
      const refusal = after.turns.find((turn) => turn.requestId === requestId)?.refusal
      if (refusal) say(withSubject(refusal.text, after.title ?? after.agentName))
      // The text and the files of a message that wasn't taken wait for the chat to be opened again.
      if (!chat && refusal) cell.updateDesk((desk) => keepInputOf(desk, after))
    }
  }

  function stop(key: string) {
    const turn = activeTurn(cell.chatOf(key) ?? { turns: [] })
    if (!turn || turn.stopping) return
    const mark = (stopping: boolean) => cell.updateChat(key, (chat) => changeTurn(chat, turn.requestId, { stopping }))
    mark(true)
    if (readingFiles.delete(turn.requestId)) return
    api.cancel(turn.requestId).catch((error) => {
      console.error('chat.cancel_failed', error)
      mark(false) // The answer goes on, and the button works again.
    })
  }

  function receive(message: AnswerMessage) {
    const { requestId, piece } = message
    const entry = cell.get().desk.chats.find(({ chat }) => chat.turns.some((turn) => turn.requestId === requestId))
    if (entry) cell.updateChat(entry.key, (chat) => addPiece(chat, message), piece.kind === 'text' ? 'soon' : 'now')
    if (piece.kind === 'ended') onTurnEnded()
  }

  return { send, answerCard, stop, receive }
}
