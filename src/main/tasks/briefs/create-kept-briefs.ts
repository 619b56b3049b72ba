/*
 * Keeps each person's unsaved texts in a store and gives them back later. A keep checks the
 * person, joins a queue and settles once a write has taken it; reads, writes and recovery share
 * one promise chain, so none of them works on records that another is changing. The first `list`
 * for a person also brings back texts that were put by earlier. The functions at the bottom are
 * pure and compute the next records from the present ones.
 */
import { randomUUID } from 'node:crypto'
import { errorName } from '../../../bridge/error-name'
import { type KeptBrief, type KeptRecord, keptBriefSchema, type UnsentKind } from '../../../bridge/tasks/kept-brief'
import type { KeptTexts } from '../../backend/create-unsent-texts'
import type { Log } from '../../backend/logger'
import type { OnShutdown } from '../../backend/quit-hooks'
import { createKeptEntries, type TextStore } from './kept-entries'

/** The length of one person's records as JSON. */
export const KEPT_BRIEFS_TOTAL_MAX = 20_000_000
/**
 * These events are logged as warnings, and the rest, apart from `typed`, as information.
 */
const WARNING_EVENTS = new Set<Keep['event']>(['paused', 'failed', 'set-aside'])

type Deps = {
  readonly store: TextStore
  /** False without a keychain or while the file can't be used: the texts then last until the app quits. */
  readonly onDisk: () => Promise<boolean>
  readonly userId: () => Promise<string | null>
  readonly onPaused: () => void
  readonly onShutdown: OnShutdown
  readonly log: Log
  readonly now: () => number
}
type Keep = Parameters<KeptTexts['keep']>[0]
/**
 * A queued keep with the two ends of the promise that its caller awaits. Whoever takes it off the
 * queue must settle it, or the caller and the shutdown wait forever.
 */
type Waiting = { readonly request: Keep; readonly resolve: () => void; readonly reject: (why: unknown) => void }

/**
 * Keeps unsaved text across failed saves, crashes and restarts. All work on the entries runs on one chain, and the
 * keeps that arrive while a write runs are written together by the next.
 */
export function createKeptBriefs({ store, onDisk, userId, onPaused, onShutdown, log, now }: Deps) {
  const entries = createKeptEntries(store, log)
  /** An editor's last keep may arrive after the sign-out. */
  const seenSignedIn = new Set<string>()
  // Filled before the recovery runs, so it is tried once per person in a run, even if it fails.
  const recovered = new Set<string>()
  const inFlight = new Set<Promise<unknown>>()
  const queue: Waiting[] = []
  let chain: Promise<unknown> = Promise.resolve()

  // The caller gets `result` with its failure, while the chain continues from a copy that can't
  // reject. Without that copy, one failed write would stop all later work.
  function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
    const result = chain.then(work)
    chain = result.catch(() => {}) // Whoever queued the work hears why it failed.
    return result
  }

  // Everyone found signed in is remembered here, and `keep` relies on that after a sign-out.
  async function signedInPerson() {
    const id = await userId()
    if (id !== null) seenSignedIn.add(id)
    return id
  }

  async function keep(request: Keep) {
    // For a person already seen there is no await here, so the keep joins the queue in the same
    // turn and keeps its order among others.
    const isKnown = seenSignedIn.has(request.userId) || (await signedInPerson()) === request.userId
    if (!isKnown) throw new Error('Not a person signed in here')
    // Comes before the write, so the pause is reported even if keeping the text fails.
    if (request.event === 'paused') onPaused()
    await new Promise<void>((resolve, reject) => {
      queue.push({ request, resolve, reject })
      // Each keep queues a run, but the first run takes everything that is waiting. Later runs may
      // find the queue empty and then do nothing.
      void inTurn(writeQueued)
    })
    // Reached only after the write worked. A refused or failed keep rejects above and isn't logged
    // as kept.
    logKept(request)
    return { onDisk: await onDisk() }
  }

  // Empties the queue in one step, then makes one write per person. A failure rejects that
  // person's keeps and leaves the others' alone.
  async function writeQueued() {
    const taken = queue.splice(0)
    for (const person of new Set(taken.map(({ request }) => request.userId))) {
      const group = taken.filter(({ request }) => request.userId === person)
      try {
        const { records, write } = await entries.open(person)
        const { next, refused } = applyWithinCap(records, group)
        await write(next)
        // Settled after the write, so if the write fails, the refused keeps hear that error
        // instead.
        for (const waiting of refused) waiting.reject(new Error('More unsaved text than the app keeps'))
        for (const waiting of group) if (!refused.includes(waiting)) waiting.resolve()
      } catch (error) {
        for (const waiting of group) waiting.reject(error)
      }
    }
  }

  // First tries all keeps together, so a group that ends within the cap is accepted whole,
  // whatever its steps reach. Otherwise they are applied one by one, and those that don't fit are
  // refused.
  function applyWithinCap(records: readonly KeptRecord[], group: readonly Waiting[]) {
    const refused: Waiting[] = []
    const all = group.reduce((soFar, { request }) => changed(soFar, request.brief), records)
    if (lengthOf(all) <= KEPT_BRIEFS_TOTAL_MAX) return { next: all, refused }
    let next = records
    for (const waiting of group) {
      const tried = changed(next, waiting.request.brief)
      const length = lengthOf(tried)
      // Over the cap, a keep that doesn't lengthen the records still passes. With 20,000,500
      // characters kept, one that leads to 20,000,400 is taken and one that leads to 20,000,600 is
      // refused. Otherwise people could not clear text to make room.
      if (length <= KEPT_BRIEFS_TOTAL_MAX || length <= lengthOf(next)) {
        next = tried
      } else {
        log.error('tasks.kept_briefs_full', { length })
        refused.push(waiting)
      }
    }
    return { next, refused }
  }

  // Logs lengths and never the text. `sinceMs` is null without a text, and 0 if the clock has gone
  // back past `since`.
  function logKept({ event, brief: { kind, text, aside } }: Keep) {
    if (event === 'typed') return
    log[WARNING_EVENTS.has(event) ? 'warn' : 'info']('tasks.brief_kept', {
      event,
      kind,
      why: text?.why ?? null,
      chars: text?.content.length ?? 0,
      aside: aside.length,
      asideChars: aside.reduce((sum, { content }) => sum + content.length, 0),
      sinceMs: text && Math.max(0, Math.round(now() - text.since)),
    })
  }

  // The merged records are written before the put-by ones are dropped, so a failure between the
  // two leaves them in both places and not in neither. Doing it again adds no copies, because
  // `beside` skips content that is already held.
  async function recover(person: string) {
    try {
      const { records, write } = await entries.open(person)
      const putBy = await entries.openPutBy(person)
      if (putBy.records.length === 0) return
      const merged = putBy.records.reduce(beside, records)
      await write(merged)
      await putBy.dropRecords()
      log.info('tasks.kept_briefs_recovered', { added: merged.length - records.length })
    } catch (error) {
      log.error('tasks.kept_briefs_not_recovered', { error: errorName(error) })
    }
  }

  // Reads in turn, so it sees the keeps that were queued before it.
  const recordsOf = async (person: string) => (await inTurn(() => entries.open(person))).records

  /** Also waits for the keeps that start meanwhile. */
  async function settled() {
    // `allSettled` looks at the set once, so the loop checks again for keeps added during the
    // wait.
    while (inFlight.size > 0) await Promise.allSettled(inFlight)
  }
  onShutdown(settled)

  // Tracks the promise that `finally` returns. It leaves the set before it settles, which lets the
  // loop in `settled` end.
  function keepTracked(request: Keep) {
    const kept = keep(request).finally(() => inFlight.delete(kept))
    inFlight.add(kept)
    return kept
  }

  return {
    keep: keepTracked,

    /** Drops what the signed-in person typed into the description of a task that they have deleted. */
    async dropDescription(taskId: string) {
      const person = await signedInPerson()
      if (person === null) return
      const kept = (await recordsOf(person)).find(
        ({ kind, placeId }) => kind === 'task-description' && placeId === taskId,
      )
      // With no text and nothing aside, `changed` removes the record. Going through `keepTracked`
      // makes the shutdown wait for the removal too.
      if (kept) await keepTracked({ userId: person, brief: { ...kept, text: null, aside: [] }, event: 'took-newer' })
    },

    async list(): Promise<readonly KeptBrief[]> {
      const person = await signedInPerson()
      if (person === null) throw new Error('Nobody is signed in')
      // Queued before the read below, so this list already includes what was recovered. `recover`
      // catches its own errors, so a failure there doesn't fail the list.
      if (!recovered.has(person)) {
        recovered.add(person)
        void inTurn(() => recover(person))
      }
      return (await recordsOf(person)).filter(isBrief)
    },

    /** For the service that sends them. */
    unsent: async (person: string, kind: UnsentKind) =>
      (await recordsOf(person)).filter((record) => record.kind === kind),
    onDisk,
  }
}

/**
 * Tells by the kind alone which records `list` may show.
 */
const isBrief = (record: KeptRecord): record is KeptBrief => keptBriefSchema.shape.kind.safeParse(record.kind).success

/** The records with `brief` in its place. One that holds no text at all is dropped. */
function changed(records: readonly KeptRecord[], brief: KeptRecord): readonly KeptRecord[] {
  // A known record is replaced where it stands and a new one goes to the end: with `[a, b]`, an
  // empty `a` gives `[b]`. The input stays untouched, which `applyWithinCap` needs to compare the
  // records before and after.
  const index = records.findIndex((record) => isSameBrief(record, brief))
  const kept = brief.text === null && brief.aside.length === 0 ? [] : [brief]
  return index < 0 ? [...records, ...kept] : records.toSpliced(index, 1, ...kept)
}

/** Sets the texts of a recovered record aside. They never replace what is kept now. */
function beside(records: readonly KeptRecord[], found: KeptRecord): readonly KeptRecord[] {
  const kept = records.find((record) => isSameBrief(record, found))
  if (!kept && !isBrief(found)) return [...records, found] // Its box shows no copies.
  const current = kept ?? { ...found, text: null, aside: [] }
  // Compares by content, since ids can't match for a recovered main text: it gets a new one below.
  const held = new Set([current.text, ...current.aside].map((text) => text?.content))
  const own = found.text ? [{ id: randomUUID(), content: found.text.content, since: found.text.since }] : []
  const brought = [...found.aside, ...own].filter(({ content }) => !held.has(content))
  return changed(records, { ...current, aside: [...current.aside, ...brought] })
}

/**
 * Both parts are needed, because a task and a space may share an id.
 */
function isSameBrief(one: KeptRecord, other: KeptRecord): boolean {
  return one.kind === other.kind && one.placeId === other.placeId
}

/**
 * Counts UTF-16 units of the JSON, so keys, quotes and escapes count too, and the result isn't a
 * size in bytes.
 */
function lengthOf(records: readonly KeptRecord[]): number {
  return JSON.stringify(records).length
}
