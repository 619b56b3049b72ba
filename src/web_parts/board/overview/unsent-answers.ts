// What the web app's boards also have, and the app is never sent. The gallery shows these cards with data.

export type DecisionQueueItem = {
  readonly id: string
  readonly severity: string
  readonly href: string
  readonly title: string
  readonly agentName: string
  readonly actionType: string
  readonly createdAt: string
  readonly productName?: string
}

export type Decision = {
  readonly id: string
  readonly urgency: string
  readonly title: string
  readonly agentName: string
  readonly createdAt: string
}

export type PulseEvent = {
  readonly kind: 'event'
  readonly id: string
  readonly category: string
  readonly severity: string
  readonly source: string
  readonly headline: string
  readonly action: { readonly label: string; readonly tone: string }
  readonly footer: string
  readonly metrics?: readonly { readonly label: string; readonly value: string; readonly tone: string }[]
  readonly body?: string
  readonly draftPreview?: string
  readonly taskTags?: readonly { readonly code: string; readonly title: string }[]
  /** Tasks beyond those listed. */
  readonly extraTaskCount?: number
}

export type PulseFeedAnswer = {
  readonly entries: readonly (PulseEvent | { readonly kind: 'other' })[]
  readonly header: { readonly anyConnected: boolean; readonly eventsLabel: string }
}

export type ActivityTile = {
  readonly items: readonly { readonly label: string; readonly value: string }[]
  readonly badge: { readonly label: string; readonly tone: string }
  /** The headline figure, and the words beside it. */
  readonly big: string
  readonly unit: string
}
/** By source id. */
export type ActivityTiles = Readonly<Record<string, ActivityTile | undefined>>
