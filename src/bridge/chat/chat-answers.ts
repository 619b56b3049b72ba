import type { AskRow } from '../answers/ask-row'
import type { Refusal } from '../service-answer'
import type { ChatFile, NotAttached } from './attachments'
import type { Conversation } from './chat-thread'

/** Chat never answers "not-available": its word for a missing route is "unsupported". */
export type ChatRefusal =
  | Extract<Refusal, { readonly status: 'unavailable' | 'needs-workspace' }>
  | { readonly status: 'signed-out' | 'not-configured' | 'not-found' }
  | { readonly status: 'forbidden' | 'workspace-archived' | 'not-provisioned' }

/** `message` is the server's text for the person. It can be empty. */
export type ExplainedRefusal = { readonly status: 'agent-not-available' | 'out-of-credits'; readonly message: string }

/** Only after "unavailable" may the message have reached the server. */
export type StartFailure =
  | ChatRefusal
  | ExplainedRefusal
  | NotAttached
  | { readonly status: 'model-not-set' | 'not-sent' | 'card-answer-refused' }
  /** `neverSent`: it was stopped before its own request went out. Without it, nobody knows. */
  | { readonly status: 'cancelled'; readonly neverSent?: true }
  | { readonly status: 'hand-off-refused'; readonly reason: 'too-long' | 'files' | 'not-supported' }

/** The answer to sending a message. `created` is the thread that this very call made before it failed. */
export type ChatStart =
  | ({ readonly status: 'streaming' } & Conversation)
  | { readonly status: 'not-started' }
  | (StartFailure & { readonly created: Conversation | null })

export type ChatThreadRead = Conversation & {
  readonly status: 'ok'
  readonly title: string | null
  readonly rows: readonly AskRow[]
  /** There may be messages before these. */
  readonly hasOlder?: boolean
}

/** The agent and the model are for the message that makes a thread. A thread that exists ignores them. */
export type StartOptions = {
  readonly agentId?: string
  readonly modelId?: string
  readonly files?: readonly ChatFile[]
  /** Where the person pressed "Send", for a new chat. */
  readonly workspaceId?: string
}
