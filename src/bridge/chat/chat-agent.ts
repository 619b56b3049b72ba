/** An agent of the workspace, as chats and faces show it. */
export type ChatAgent = {
  /** In lower case. */
  readonly id: string
  readonly name: string
  readonly description: string | null
  readonly initials: string
  readonly picture: string | null
  /** The default agent, which answers when no other was addressed. */
  readonly isManager: boolean
}
