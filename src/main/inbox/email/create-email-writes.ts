import type {
  EmailNotMade,
  EmailWrite,
  EmailWriteKind,
  FinishedWrite,
  ShortDraft,
} from '../../../bridge/inbox/email-drafts'

const ENDS_THE_DRAFT: ReadonlySet<EmailWriteKind> = new Set(['send', 'discard'])

type Why = EmailNotMade['why']
type WriteOut = { readonly writeId: number; readonly kind: EmailWriteKind; readonly giveUp: (why: Why) => void }

type Lane = {
  readonly draftId: string
  readonly out: Set<WriteOut>
  scope: string
  draft: ShortDraft | null
  done: { readonly writeId: number; readonly record: FinishedWrite; readonly mark: number } | null
  /** Settles after the newest write, with the record of the newest one that ran. It never rejects. */
  tail: Promise<FinishedWrite | null>
}

export type WriteAsk<Result> = {
  readonly lane: string
  readonly scope: string
  readonly draftId: string
  readonly draft: ShortDraft | null
  readonly kind: EmailWriteKind
  /** Gets the record of the write that it waited behind. */
  readonly run: (before: FinishedWrite | null) => Promise<Result>
  /** Gets null when `run` threw. */
  readonly finish: (result: Result | null) => FinishedWrite
  readonly notMade: (why: Why) => Result
  /** How long it may wait for its turn. */
  readonly waitMs?: number
}

/** Runs each draft's writes in the order asked, and keeps the last result until a page has shown it. */
export function createEmailWrites() {
  let lanes = new Map<string, Lane>()
  /** By draft. They outlive `clear`, so that a write never overtakes one from an earlier sign-in. */
  const chainEnds = new Map<string, Promise<unknown>>()
  let writesAsked = 0
  let settleClock = 0

  function newLane(draftId: string, scope: string): Lane {
    const tail = Promise.resolve(chainEnds.get(draftId)).then(() => null)
    return { draftId, scope, draft: null, out: new Set(), done: null, tail }
  }

  function forgetDone(matches: (lane: Lane, done: NonNullable<Lane['done']>) => boolean) {
    for (const [key, lane] of lanes) {
      if (!lane.done || !matches(lane, lane.done)) continue
      lane.done = null
      if (lane.out.size === 0) lanes.delete(key)
    }
  }

  function extendChain(lane: Lane, tail: Lane['tail']) {
    lane.tail = tail
    chainEnds.set(lane.draftId, tail)
    void tail.then(() => chainEnds.get(lane.draftId) === tail && chainEnds.delete(lane.draftId))
  }

  /** Null when a send or a discard is asked while one is out. */
  function ask<Result>(asked: WriteAsk<Result>): Promise<Result> | null {
    const { kind, waitMs } = asked
    const lane = lanes.get(asked.lane) ?? newLane(asked.draftId, asked.scope)
    if (ENDS_THE_DRAFT.has(kind) && [...lane.out].some((write) => ENDS_THE_DRAFT.has(write.kind))) return null
    lane.scope = asked.scope
    lane.draft = asked.draft ?? lane.draft

    const writeId = ++writesAsked
    const isChained = lane.out.size > 0
    const predecessor = lane.tail
    let resolve: (answer: Result | Promise<Result>) => void
    const result = new Promise<Result>((settle) => {
      resolve = settle
    })
    let state: 'waiting' | 'started' | 'given-up' = 'waiting'
    const timer = waitMs === undefined ? undefined : setTimeout(() => giveUp('expired'), waitMs)

    function giveUp(why: Why) {
      if (state !== 'waiting') return
      state = 'given-up'
      clearTimeout(timer)
      resolve(asked.notMade(why))
    }
    void predecessor.then((before) => {
      if (state !== 'waiting') return
      state = 'started'
      clearTimeout(timer)
      resolve(Promise.resolve(isChained ? before : null).then(asked.run))
    })

    const write = { writeId, kind, giveUp }
    lane.out.add(write)
    lanes.set(asked.lane, lane)

    function keep(answer: Result | null) {
      const record = asked.finish(answer)
      lane.out.delete(write)
      if (!lane.done || lane.done.writeId < writeId) lane.done = { writeId, record, mark: ++settleClock }
      return record
    }
    const kept = result.then(keep, () => keep(null))
    extendChain(
      lane,
      kept.then((record) => (state === 'started' ? record : predecessor)),
    )
    return result
  }

  return {
    ask,

    held: (scope: string): EmailWrite[] =>
      [...lanes.values()]
        .filter((lane) => lane.scope === scope)
        .flatMap(({ draftId, draft, done, out }): EmailWrite[] => [
          ...(done ? [{ phase: 'done' as const, draftId, draft, writeId: done.writeId, ...done.record }] : []),
          ...[...out].map(({ writeId, kind }) => ({ phase: 'out' as const, draftId, draft, writeId, kind })),
        ]),

    shown: (draftId: string, writeId: number) =>
      forgetDone((lane, done) => lane.draftId === draftId && done.writeId === writeId),

    /** Take it before a list is read, and pass it to `listed`. */
    listing: () => settleClock,

    /** Forgets the results of drafts that a later list showed to be gone. */
    listed: (mark: number, scope: string, draftIds: readonly string[]) =>
      forgetDone((lane, done) => lane.scope === scope && done.mark <= mark && !draftIds.includes(lane.draftId)),

    /** A send or a discard of the draft is out, or waits for its turn. */
    isEnding: (draftId: string) =>
      [...lanes.values()].some(
        (lane) => lane.draftId === draftId && [...lane.out].some(({ kind }) => ENDS_THE_DRAFT.has(kind)),
      ),

    cancelWaiting() {
      for (const { out } of lanes.values()) for (const write of out) write.giveUp('cancelled')
    },

    idle: () => Promise.all(chainEnds.values()),

    clear() {
      lanes = new Map()
    },
  }
}
