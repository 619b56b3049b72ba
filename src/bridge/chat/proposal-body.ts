/** What an action will do, ready to show. `why` is the agent's reason. */
export type ProposalBody =
  EmailBody | RecapBody | SlackBody | TaskBody | ScorecardBody | DeckBody | ImportBody | PandaDocBody

export type BodyRow = { readonly label: string; readonly value: string }

export type EmailBody = {
  readonly kind: 'email'
  readonly to: string | null
  readonly cc: readonly string[]
  readonly subject: string | null
  readonly text: string | null
  readonly why: string | null
}

export type RecapBody = {
  readonly kind: 'recap'
  readonly to: string | null
  readonly subject: string | null
  readonly markdown: string | null
  readonly recipientMissing: boolean
  readonly draft: RecapDraft
}

/** What the edit form starts from. `recipient` is null unless the agent's draft lacked one. */
export type RecapDraft = { readonly subject: string; readonly markdown: string; readonly recipient: string | null }

export type SlackBody = {
  readonly kind: 'slack'
  readonly channel: string | null
  /** With mentions as plain names. */
  readonly text: string | null
  readonly draft: SlackDraft
}

export type SlackDraft = {
  /** Exactly as it would be posted. */
  readonly text: string
  /** False for an older draft, which must be saved before it is approved. */
  readonly stored: boolean
  readonly isDm: boolean
  readonly name: string | null
}

export type TaskBody = {
  readonly kind: 'task'
  readonly title: string | null
  readonly description: string | null
  readonly rows: readonly BodyRow[]
  /** Why the proposed owner couldn't be matched, and what happens instead. */
  readonly ownerNotice: string | null
  readonly ownerChoice: OwnerChoice | null
}

export type OwnerChoice = { readonly assigneeUserId: string | null; readonly assigneeName: string | null }

export type ScorecardBody = {
  readonly kind: 'scorecard'
  readonly name: string | null
  readonly summary: string | null
  readonly why: string | null
  readonly create: boolean
  /** Approving also builds a board. */
  readonly boardCreate: boolean
}

export type DeckBody = {
  readonly kind: 'deck'
  readonly title: string | null
  readonly template: string
  readonly reportingWindow: string | null
  /** The slides' headings. Empty for a branded template. */
  readonly outline: readonly string[]
  readonly why: string | null
}

/** `plan` is null while the preview is being prepared. */
export type ImportBody = { readonly kind: 'import'; readonly title: string; readonly plan: ImportPlan | null }

export type ImportPlan = {
  readonly destination: string
  readonly sourceScope: string | null
  /** A re-import of the changed tasks only. */
  readonly delta: boolean
  readonly changedTasks: number | null
  readonly warning: string | null
  readonly counts: readonly BodyRow[]
  readonly docsPartial: boolean
  readonly oversizedLists: number
  readonly sampleTasks: readonly { readonly title: string; readonly status: string }[]
  readonly errors: readonly string[]
  /** How many errors aren't listed. */
  readonly moreErrors: number
  readonly nothingToImport: boolean
  readonly statusField: StatusFieldChoice | null
}

export type StatusFieldChoice = {
  readonly candidates: readonly { readonly gid: string; readonly name: string }[]
  readonly selected: string | null
}

export type PandaDocBody = {
  readonly kind: 'pandadoc'
  /** Null when it couldn't be read. */
  readonly preview: {
    readonly countLine: string
    readonly titles: readonly string[]
    /** The viewer may not see titles, clients and dates. */
    readonly withheld: boolean
    readonly datesLine: string | null
    readonly clientDates: readonly string[]
  } | null
}
