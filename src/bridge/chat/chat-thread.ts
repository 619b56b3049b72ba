export const CHAT_TITLE_MAX_LENGTH = 120
/** How many agents a new chat may have besides its lead. */
export const CHAT_MAX_OTHER_AGENTS = 4

/** A thread, and its page in the web app. */
export type Conversation = { readonly threadId: string; readonly webLink: string | null }

/** A client of the workspace. The screens call it a project. */
export type ChatClient = { readonly id: string; readonly name: string; readonly colour: string | null }
export type ClientSpace = { readonly id: string; readonly name: string; readonly clients: readonly ChatClient[] }

/** One row of the thread list. The optional fields are absent when the server doesn't know them. */
export type ChatThreadRow = {
  /** In lower case. */
  readonly threadId: string
  readonly title: string | null
  readonly lastMessageAt: string | null
  readonly agentName: string | null
  readonly agentId: string | null
  /** A data URL. */
  readonly agentPicture: string | null
  readonly client: ChatClient | null
  readonly lastMessage?: string | null
  /** A person has renamed it. */
  readonly titleIsCustom?: boolean
  readonly otherAgents?: readonly { readonly id: string; readonly name: string; readonly picture: string | null }[]
  /** Without the person who asks. */
  readonly people?: readonly { readonly userId: string; readonly name: string }[]
}

/** Somebody who can be added to a chat. `userId` is in lower case. */
export type ChatPerson = { readonly userId: string; readonly displayName: string; readonly email: string | null }
