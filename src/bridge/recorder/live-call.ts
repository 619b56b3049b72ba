export type LiveLine = {
  readonly id: string
  /** Seconds from the start of the recording to the line's first word. */
  readonly startedAt: number
  readonly text: string
  readonly speaker: string
  /** Until then the same id comes again with more words. */
  readonly final: boolean
}

/** Something that the in-call agent noticed. */
export type RaisedItem = {
  readonly id: string
  readonly kind: 'action' | 'decision' | 'question' | 'risk'
  readonly title: string
  readonly detail?: string
  /** Seconds into the call. */
  readonly at: number
}

export type LiveCall = {
  readonly meetingId: string
  /** In the order in which the lines began. */
  readonly transcript: readonly LiveLine[]
  /** Null when the engine has no in-call agent. */
  readonly raised: readonly RaisedItem[] | null
}

/** Main pushes these in place of the whole call, so that a long transcript crosses the bridge only once. */
export type LiveCallUpdate =
  | { readonly type: 'reset'; readonly live: LiveCall | null }
  | { readonly type: 'line'; readonly line: LiveLine }
  | { readonly type: 'raised'; readonly item: RaisedItem }

/** Returns the same value when the update changes nothing. */
export function applyLiveCallUpdate(live: LiveCall | null, update: LiveCallUpdate): LiveCall | null {
  if (update.type === 'reset') return update.live
  if (!live) return null
  if (update.type === 'raised') {
    if (!live.raised || live.raised.some(({ id }) => id === update.item.id)) return live
    return { ...live, raised: [...live.raised, update.item] }
  }
  const { transcript } = live
  const { line } = update
  const index = transcript.findLastIndex(({ id }) => id === line.id) // A line that changes is near the end.
  return { ...live, transcript: index === -1 ? transcript.concat(line) : transcript.with(index, line) }
}

const LAST_LINES = 3

/** The lines that the notch shows: the last few of this meeting in which something was said. */
export function lastLinesOf(live: LiveCall | null, meetingId: string): readonly LiveLine[] {
  if (live?.meetingId !== meetingId) return []
  const lines: LiveLine[] = []
  // From the end, because this runs for every new word of a long call.
  for (let index = live.transcript.length - 1; index >= 0 && lines.length < LAST_LINES; index--) {
    const line = live.transcript[index]
    if (line?.text.trim()) lines.unshift(line)
  }
  return lines
}

/** Each named speaker once, in the order in which they first spoke. */
export function speakersOf(lines: readonly LiveLine[]): string[] {
  return [...new Set(lines.map(({ speaker }) => speaker.trim()))].filter(Boolean)
}
