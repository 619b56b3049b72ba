import type { AnswerMessage } from '../../../bridge/answers/stream-piece'
import type { CardAnswer } from '../../../bridge/chat/card-answer'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import { isSlackRequest } from '../../../bridge/chat/slack-request'
import { lateNoteFromHere, withSubject } from '../../shared/navigation/late-notes'
import { beginWork } from '../../shared/unsent/begin-work'
import { holdUntilSent } from '../../shared/unsent/unsent-work'
import { CHAT_COPY } from '../chat-copy'
import { withAddedText } from '../composer/draft-text'
import { barTitle } from '../faces/chat-names'
import { changeChat, entryOf, isOnScreen, keep } from './chat-desk'
import { chosenWorkspace } from './chat-workspace'
import type { ChatApi, ChatStateCell } from './create-chat-state'
import { activeTurn, addPiece, addTurn, changeTurn, type OpenChat, type SentMessage, startAnswered } from './open-chat'
import { readStagedFiles } from './staged-files'

type Deps = {
  readonly api: ChatApi
  readonly cell: ChatStateCell
  readonly newId: () => string
  /** The thread has probably moved on. Also called for a chat that was closed while its answer ran. */
  readonly onTurnEnded: () => void
  /**
   * The server took a message that answers one of the agent's questions or, without an id, all that are open. Returns
   * what was typed into them.
   */
  readonly onAnswered: (threadId: string, toolCallId: string | null) => readonly string[]
}

/** Sends messages, and adds their answers to the open chats. One turn runs in a chat at a time. */
export function createChatTurns({ api, cell, newId, onTurnEnded, onAnswered }: Deps) {
  /** The requests whose files are still being read. Main doesn't know them yet, so they are stopped here. */
  const readingFiles = new Set<string>()

  /** Says whether the message was taken. If not, nothing has changed. `keepDraft` is for a text that wasn't typed. */
  function send(key: string, text: string, { keepDraft = false } = {}): boolean {
    const open = entryOf(cell.get().desk, key)?.chat
    if (!open || activeTurn(open)) return false
    const chat = { ...open, workspace: open.workspace ?? chosenWorkspace() }
    // Without its thread it would start anew in the chosen workspace, which is another company.
    const elsewhere = cell.elsewhereOf(chat)
    if (elsewhere !== null && chat.threadId === null) {
      const notice = CHAT_COPY.belongsElsewhere(elsewhere)
      cell.updateChat(key, (now) => ({ ...now, notices: [...now.notices.filter((one) => one !== notice), notice] }))
      return false
    }
    const message = text.trim()
    const files = keepDraft ? [] : chat.files.map((staged) => ({ ...staged, failed: false }))
    const handoff = keepDraft ? null : chat.handoff
    // A hand-off carries text only.
    if (files.length > 0 ? handoff : !message) return false
    const requestId = newId()
    const sent = { requestId, message, card: null, files, handoff }
    const withTurn = addTurn(chat, sent)
    begin(key, keepDraft ? withTurn : { ...withTurn, draft: '', files: [], handoff: null })
    void holdUntilSent(settle(key, sent, startMessage({ ...chat, files, handoff }, requestId, message)))
    return true
  }

  async function startMessage(chat: OpenChat, requestId: string, message: string): Promise<ChatStart> {
    const { threadId, files, handoff, agentId, draftModel } = chat
    const workspaceId = chat.workspace?.id
    if (handoff) return api.handOff(threadId, requestId, message, handoff.agentId, workspaceId)
    const options = threadId
      ? undefined
      : { agentId: agentId ?? undefined, modelId: draftModel ?? undefined, workspaceId }
    if (files.length === 0) {
      return options ? api.start(null, requestId, message, options) : api.start(threadId, requestId, message)
    }

    const { isOver } = beginWork()
    readingFiles.add(requestId)
    const read = await readStagedFiles(files)
    const wasStopped = !readingFiles.delete(requestId)
    if (wasStopped || isOver()) return { status: 'cancelled', neverSent: true, created: null }
    if (read.status !== 'ok') return { ...read, created: null }
    return api.start(threadId, requestId, message, { ...options, files: read.files })
  }

  /** Like `send`, but the composer keeps what it holds. */
  function answerCard(key: string, text: string, card: CardAnswer): boolean {
    const chat = entryOf(cell.get().desk, key)?.chat
    const message = text.trim()
    if (!chat?.threadId || !message || activeTurn(chat)) return false
    const requestId = newId()
    const sent = { requestId, message, card, files: [], handoff: null }
    begin(key, addTurn(chat, sent))
    void holdUntilSent(settle(key, sent, api.answerCard(chat.threadId, requestId, message, card)))
    return true
  }

  function begin(key: string, withTurn: OpenChat) {
    cell.updateDesk((desk) => changeChat(keep(desk, key), key, () => withTurn))
  }

  async function settle(key: string, { requestId, message, card }: SentMessage, start: Promise<ChatStart>) {
    const say = lateNoteFromHere()
    const answer = await start.catch((error) => {
      console.error('chat.start_failed', error)
      return 'failed' as const
    })
    cell.updateChat(key, (chat) => startAnswered(chat, requestId, answer))
    const chat = cell.chatOf(key)
    if (!chat || !activeTurn(chat)) onTurnEnded()
    if (answer !== 'failed' && answer.status === 'streaming' && !isSlackRequest(message)) {
      const typed = onAnswered(answer.threadId.toLowerCase(), card?.toolCallId ?? null)
      const unsent = typed.filter((text) => !card && !message.includes(text)).join(' ')
      if (unsent) cell.updateChat(key, (now) => ({ ...now, draft: withAddedText(now.draft, unsent) }))
    }
    const refusal = chat?.turns.find((turn) => turn.requestId === requestId)?.refusal
    if (refusal && !isOnScreen(cell.get().desk, key)) say(withSubject(refusal.text, barTitle(chat, [])))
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
    const { chats, closed } = cell.get().desk
    const entry = [...chats, ...closed].find(({ chat }) => chat.turns.some((turn) => turn.requestId === requestId))
    if (entry) cell.updateChat(entry.key, (chat) => addPiece(chat, message), piece.kind === 'text' ? 'soon' : 'now')
    if (piece.kind === 'ended') onTurnEnded()
  }

  return { send, answerCard, stop, receive }
}
