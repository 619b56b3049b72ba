/** What a chat shows for one tool call in place of its line. Streams and saved rows only pass it on. */
export type ChatToolCard = {
  readonly type: string
  /** An ask card's. */
  readonly toolCallId?: string
  readonly answer?: { readonly text: string } | null
}
