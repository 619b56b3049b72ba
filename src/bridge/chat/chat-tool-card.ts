/** What a chat shows for one tool call in place of its line. Every `href` is an address that the app may open. */
export type ChatToolCard = AskToolCard | ProposalToolCard | LinkToolCard

export type AskToolCard = {
  readonly type: 'ask'
  readonly toolCallId: string
  readonly title: string
  /** The quiet way out, besides the close button. */
  readonly dismissal: 'later' | 'skip' | null
  readonly skipLabel: string | null
  readonly justBuild: boolean
  /** The answer repeats it. */
  readonly setupStep: string | null
  readonly body: AskBody
  /** Only a saved thread knows it. */
  readonly answer: { readonly text: string } | null
}

export type AskBody =
  | {
      readonly kind: 'yes_no'
      readonly yesLabel: string | null
      readonly noLabel: string | null
      /** "No" opens this page instead of answering. */
      readonly noLink: string | null
    }
  | { readonly kind: 'single_choice'; readonly options: readonly string[]; readonly allowOther: boolean }
  | {
      readonly kind: 'multiple_choice'
      readonly options: readonly string[]
      readonly allowAddYourOwn: boolean
      /** Rows instead of chips. */
      readonly rows: boolean
      readonly selected: readonly string[]
      readonly maxSelect: number | null
      readonly otherLabel: string | null
      readonly submitLabel: string | null
    }
  | { readonly kind: 'text'; readonly placeholder: string; readonly multiline: boolean }

/** "pending": the tool call has no result yet. "staged": the server holds an action that waits for a decision. */
export type ProposalToolCard = { readonly type: 'proposal'; readonly title: string; readonly label: string } & (
  | { readonly state: 'pending' }
  | { readonly state: 'staged'; readonly actionId: string }
  | { readonly state: 'choose-folder'; readonly decks: DecksChoice }
  | { readonly state: 'refused'; readonly error: string | null }
)
export type StagedCard = Extract<ProposalToolCard, { readonly state: 'staged' }>

/** Which folder holds the company's slide decks. The server stages the deck once one is chosen. */
export type DecksChoice = {
  readonly toolCallId: string
  readonly question: string
  readonly folders: readonly { readonly id: string; readonly label: string; readonly href: string | null }[]
}

export type LinkToolCard = {
  readonly type: 'link'
  readonly label: string
  readonly href: string | null
  readonly description: string | null
}
