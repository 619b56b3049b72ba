// One open chat, and the pure steps that change it. A turn is one message with its answer:
//
//   sending -> streaming -> ended     the start was accepted, and the "ended" piece came
//   sending -> ended                  the start was refused, cancelled or rejected
//   sending -> gone                   it was stopped before its request went out
//
// Pieces can come before the start's answer, even the last one.
import type { AskRow } from '../../../bridge/answers/ask-row'
import type { AnswerMessage } from '../../../bridge/answers/stream-piece'
import type { NotAttached } from '../../../bridge/chat/attachments'
import type { CardAnswer } from '../../../bridge/chat/card-answer'
import type { ChatAgent } from '../../../bridge/chat/chat-agent'
import type { ChatStart } from '../../../bridge/chat/chat-answers'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { isSlackRequest } from '../../../bridge/chat/slack-request'
import { phaseOf, type TurnPhase } from '../../shared/conversation/fold-pieces'
import type { Face } from '../../shared/faces/face-of'
import { CHAT_ERROR_COPY } from '../chat-copy'
import { chatRefusalMessage } from './chat-refusal-message'
import type { ChatWorkspace } from './chat-workspace'
import type { StagedFile } from './staged-files'

export const CLOSED_REASONS = ['not-found', 'forbidden', 'workspace-archived', 'not-provisioned'] as const
export type ClosedReason = (typeof CLOSED_REASONS)[number]

/** After these the thread can't go on, so the chat's next message starts a new one. */
const RESTARTS: readonly string[] = [...CLOSED_REASONS, 'agent-not-available']

/** The agent that joins with the next message, and answers it. */
export type HandOffPick = { readonly agentId: string; readonly name: string }

export type TurnProblem = { readonly text: string; readonly openInVemra: boolean }

export type ChatTurn = {
  readonly requestId: string
  readonly message: string
  readonly card: CardAnswer | null
  readonly files: readonly StagedFile[]
  readonly handoff: HandOffPick | null
  readonly pieces: readonly AnswerMessage[]
  readonly phase: TurnPhase
  readonly stopping: boolean
  readonly startSettled: boolean
  /** Stopped before its answer began. Nobody knows whether the server has the message. */
  readonly cancelledEarly: boolean
  readonly refusal: TurnProblem | null
  /** The server certainly didn't take the message. */
  readonly notSent: boolean
  /** All of it went back into the box, and is the person's to keep or delete. */
  readonly returned: boolean
}

export type SavedHistory =
  | { readonly status: 'loading' | 'failed' }
  | { readonly status: 'closed'; readonly reason: ClosedReason }
  | {
      readonly status: 'ready'
      readonly rows: readonly AskRow[]
      readonly hasOlder?: boolean
      /** The list's `lastMessageAt` when these rows were asked for. */
      readonly listedAt: string | null
      /** The last catch-up failed. */
      readonly behind: boolean
    }

/** Everybody who may have written in a chat, but for the viewer. Of two with one id, the first counts. */
export type ChatSenders = {
  readonly lead: Face & { readonly id: string | null }
  readonly agents: readonly Pick<ChatAgent, 'id' | 'name' | 'picture'>[]
  readonly people: readonly { readonly userId: string; readonly name: string }[]
}

export type OpenChat = {
  /** Null until the first message has made the thread. */
  readonly threadId: string | null
  readonly webLink: string | null
  /** Null, like `agentId`, for the manager agent. */
  readonly agentName: string | null
  readonly agentId: string | null
  /** The thread's last known name. */
  readonly title: string | null
  /** Where it was begun, however late its thread comes. Null until its thread is asked for or a message is sent. */
  readonly workspace: ChatWorkspace | null
  /** As its workspace told them while it was the chosen one. */
  readonly senders: ChatSenders | null
  /** Colleagues or further agents were added here, perhaps before the list says so. */
  readonly withOthers: boolean
  /** Null for a chat that was started here, until it first catches up. */
  readonly saved: SavedHistory | null
  /** What was sent from this page and isn't among the saved rows yet, oldest first. */
  readonly turns: readonly ChatTurn[]
  readonly notices: readonly string[]
  readonly draft: string
  readonly files: readonly StagedFile[]
  readonly handoff: HandOffPick | null
  /** Goes with the message that makes the thread. */
  readonly draftModel: string | null
  /** Its next message starts the view over. */
  readonly restarted: boolean
}

export const EMPTY_CHAT: OpenChat = {
  threadId: null,
  webLink: null,
  agentName: null,
  agentId: null,
  title: null,
  workspace: null,
  senders: null,
  withOthers: false,
  saved: null,
  turns: [],
  notices: [],
  draft: '',
  files: [],
  handoff: null,
  draftModel: null,
  restarted: false,
}

/** What would be lost with the chat: what its composer holds, and each message that may stand nowhere else. */
export function holdsOnlyCopy(chat: OpenChat): boolean {
  return holdsInput(chat) || Boolean(activeTurn(chat)) || chat.turns.some(mayBeLost)
}

/** A message that failed. It may have arrived, which the next read of the thread tells. */
export const isOnlyHere = ({ refusal, returned }: ChatTurn) => refusal !== null && !returned

export const mayBeLost = (turn: ChatTurn) => isOnlyHere(turn) || turn.cancelledEarly

export function holdsInput({ draft, files, handoff }: Pick<OpenChat, 'draft' | 'files' | 'handoff'>): boolean {
  return draft.trim() !== '' || files.length > 0 || handoff !== null
}

/** A turn runs until its start has answered too: before that, a new chat doesn't know its thread. */
export function activeTurn({ turns }: Pick<OpenChat, 'turns'>): ChatTurn | undefined {
  return turns.find(({ phase, startSettled }) => phase !== 'ended' || !startSettled)
}

export type SentMessage = Pick<ChatTurn, 'requestId' | 'message' | 'card' | 'files' | 'handoff'>

export function addTurn(chat: OpenChat, sent: SentMessage): OpenChat {
  const turn: ChatTurn = {
    ...sent,
    pieces: [],
    phase: 'sending',
    stopping: false,
    startSettled: false,
    cancelledEarly: false,
    refusal: null,
    notSent: false,
    returned: false,
  }
  if (!chat.restarted) return { ...chat, turns: [...chat.turns, turn] }
  return { ...chat, restarted: false, title: null, saved: null, notices: [], turns: [turn] }
}

export function changeTurn(chat: OpenChat, requestId: string, change: Partial<ChatTurn>): OpenChat {
  return { ...chat, turns: chat.turns.map((turn) => (turn.requestId === requestId ? { ...turn, ...change } : turn)) }
}

export function addPiece(chat: OpenChat, message: AnswerMessage): OpenChat {
  const turn = chat.turns.find(({ requestId }) => requestId === message.requestId)
  if (!turn || turn.phase === 'ended') return chat
  return changeTurn(chat, turn.requestId, { pieces: [...turn.pieces, message], phase: phaseOf([message]) })
}

/** Applies the answer of a start, or "failed" for a call that was rejected. */
export function startAnswered(chat: OpenChat, requestId: string, answer: ChatStart | 'failed'): OpenChat {
  const turn = chat.turns.find((candidate) => candidate.requestId === requestId)
  if (!turn) return chat
  const settle = (from: OpenChat, change: Partial<ChatTurn>) =>
    changeTurn(from, requestId, { startSettled: true, phase: 'ended', ...change })

  if (answer === 'failed') {
    return backInTheBox(settle(chat, { refusal: { text: CHAT_ERROR_COPY.couldNotSend, openInVemra: false } }), turn)
  }
  if (answer.status === 'streaming') {
    const { threadId, webLink } = answer
    return settle(
      { ...chat, threadId: threadId.toLowerCase(), webLink },
      { phase: turn.phase === 'ended' ? 'ended' : 'streaming' },
    )
  }

  const created = 'created' in answer ? answer.created : null
  const onThread = created ? { ...chat, threadId: created.threadId.toLowerCase(), webLink: created.webLink } : chat
  if (answer.status === 'cancelled') {
    return answer.neverSent ? takeBack(onThread, turn) : settle(onThread, { cancelledEarly: true })
  }

  const { status } = answer
  const notSent = status !== 'unavailable'
  let refused = settle(RESTARTS.includes(status) ? restart(onThread, status) : onThread, {
    refusal: {
      text: chatRefusalMessage(answer),
      openInVemra: status === 'unavailable' || status === 'card-answer-refused',
    },
    notSent,
  })
  if (!notSent) return refused
  // It was sent nowhere, and goes to the workspace that the person is now asked to choose.
  if (status === 'needs-workspace' && !chat.workspace?.id) refused = { ...refused, workspace: null }
  return backInTheBox(refused, answer.status === 'not-attached' ? withFailedFile(turn, answer) : turn)
}

/** When the server names no file, any of them may be the one. */
function withFailedFile(turn: ChatTurn, { fileName }: NotAttached): ChatTurn {
  const files = turn.files.map((staged) => ({ ...staged, failed: fileName === null || staged.file.name === fileName }))
  return { ...turn, files }
}

/** Only into an empty place: what the person has typed or picked since then wins. */
function backInTheBox(chat: OpenChat, turn: ChatTurn): OpenChat {
  const takesText = chat.draft.trim() === ''
  const takesFiles = chat.files.length === 0
  const isWhole = (takesText || turn.message === '') && (takesFiles || turn.files.length === 0)
  const marked = changeTurn(chat, turn.requestId, { returned: turn.card !== null || isWhole })
  if (turn.card) return marked
  return {
    ...marked,
    draft: takesText ? turn.message : chat.draft,
    files: takesFiles ? turn.files : chat.files,
    handoff: chat.handoff ?? turn.handoff,
  }
}

/** As if it hadn't been sent. Many type on without looking, so a blank stands between the message and what they type. */
function takeBack(chat: OpenChat, { requestId, message, card, files, handoff }: ChatTurn): OpenChat {
  const without = { ...chat, turns: chat.turns.filter((turn) => turn.requestId !== requestId) }
  // A question's card takes its answer again. What is typed behind a request to Slack would be posted with it.
  if (card || isSlackRequest(message)) return without
  return {
    ...without,
    draft: message === '' ? chat.draft : `${message} ${chat.draft}`,
    files: [...files, ...chat.files],
    handoff: chat.handoff ?? handoff,
  }
}

/** Lets go of the thread. The agent stays only where nothing but the thread is gone. */
export function restart(chat: OpenChat, reason: string): OpenChat {
  return {
    ...chat,
    ...(reason !== 'not-found' && { agentId: null, agentName: null }),
    threadId: null,
    webLink: null,
    withOthers: false,
    saved: chat.saved?.status === 'ready' ? chat.saved : null,
    restarted: true,
  }
}

/** The chat as the chosen workspace lists it. The same record when nothing differs. */
export function takeListName(chat: OpenChat, threads: readonly ChatThreadRow[], chosen: ChatWorkspace): OpenChat {
  const thread = threads.find(({ threadId }) => threadId === chat.threadId)
  if (!thread) return chat
  const agentName = thread.agentName ?? chat.agentName
  const isSame = agentName === chat.agentName && thread.title === chat.title && chat.workspace?.id === chosen.id
  return isSame ? chat : { ...chat, agentName, title: thread.title, workspace: chosen }
}
