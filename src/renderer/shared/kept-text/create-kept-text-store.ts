import { createListeners } from '../../../bridge/create-listeners'
import type { KeepRequest, KeptBrief } from '../../../bridge/tasks/kept-brief'
import type { StartTimer } from '../../../bridge/time/start-timer'
import {
  type Confirmed,
  holdsText,
  type KeptEvent,
  type KeptPlace,
  type KeptTextState,
  placeKey,
  stateOf,
} from './kept-text-state'
import type { Opened, Sources, Transition } from './kept-text-transitions'
import * as rules from './kept-text-transitions'

/** Typed text reaches main within this time, also while the typing goes on. */
const KEEP_WAIT_MS = 300
const RETRY_MS = 1_000
const RETRY_LONGEST_MS = 30_000
/** How many places without unsaved text are remembered. */
const IDLE_LIMIT = 20

export type KeptTextStore = ReturnType<typeof createKeptTextStore>

type Deps = Sources & {
  readonly keepBrief: (request: KeepRequest) => Promise<{ readonly onDisk: boolean }>
  readonly keptBriefs: () => Promise<readonly KeptBrief[]>
  readonly startTimer: StartTimer
}

/** Everything that belongs to one person. Another person gets another one, so nothing can pass between them. */
type Person = {
  readonly userId: string | null
  readonly records: Map<string, KeptTextState>
  /** The places whose last keep failed. */
  readonly notKept: Set<string>
  /** The places that were deleted, or that the person can't change any more. */
  readonly gone: Set<string>
  /** Until main's list is merged nothing is sent to main: it would overwrite what an earlier run kept. */
  isLoaded: boolean
  hasReadFailed: boolean
}

/** Holds the text that the server hasn't confirmed, one record per place, and mirrors it into main's encrypted store. */
export function createKeptTextStore({ keepBrief, keptBriefs, startTimer, ...sources }: Deps) {
  const people = new Map<string, Person>()
  const timers = new Map<string, () => void>()
  const listeners = createListeners()
  let person = newPerson(null)
  let workspace: string | null = null
  let onDisk = true
  let loading: Promise<void> | null = null
  /** Identifies one signed-in stretch, from start to stop. Null while stopped. */
  let session: object | null = {}
  let shown: string | null = null
  let snapshot = takeSnapshot()

  function takeSnapshot() {
    const records: readonly KeptTextState[] = [...person.records.values()]
    const notKept: ReadonlySet<string> = new Set(person.notKept)
    const gone: ReadonlySet<string> = new Set(person.gone)
    return { records, notKept, gone, shown, onDisk, cannotKeepYet: person.hasReadFailed }
  }

  function notify() {
    snapshot = takeSnapshot()
    listeners.notify()
  }

  /** Each holds a whole text, and somebody can open hundreds of places in a day. */
  function forgetOldest() {
    const idle = [...person.records].filter(([, record]) => !record.open && record.sending === 0 && !holdsText(record))
    for (const [key] of idle.slice(0, -IDLE_LIMIT)) person.records.delete(key)
  }

  const keptBrief = (place: KeptPlace) => person.records.get(placeKey(place)) ?? stateOf(place, workspace ?? '')

  function change(place: KeptPlace, rule: (state: KeptTextState) => Transition) {
    const state = keptBrief(place)
    const transition = rule(state)
    if (!transition) return
    const key = placeKey(place)
    person.records.set(key, { ...state, ...transition.patch })
    if (transition.patch.confirmed || transition.event === 'paused') person.gone.delete(key)
    notify()
    const { event } = transition
    if (event && event !== 'typed') tell(place, event)
    else if (event && !timers.has(key)) {
      const cancel = startTimer(KEEP_WAIT_MS, () => tell(place, event))
      timers.set(key, cancel)
    }
  }

  function tell(place: KeptPlace, event: KeptEvent) {
    const key = placeKey(place)
    timers.get(key)?.()
    timers.delete(key)
    const { userId, isLoaded, notKept } = person
    if (userId === null || !isLoaded) return
    const { kind, placeId, workspace: placeWorkspace, slug, title, text, aside } = keptBrief(place)
    keepBrief({ userId, brief: { kind, placeId, workspace: placeWorkspace, slug, title, text, aside }, event }).then(
      (answer) => {
        if (!notKept.delete(key) && answer.onDisk === onDisk) return
        onDisk = answer.onDisk
        notify()
      },
      (error) => {
        notKept.add(key)
        console.error('tasks.brief_not_kept', error)
        notify()
      },
    )
  }

  /** Sends at once what was waiting for its timer, or failed to be kept. */
  function tellAll() {
    for (const [key, record] of person.records) if (timers.has(key) || person.notKept.has(key)) tell(record, 'typed')
  }

  async function load(during: object) {
    for (let waitMs = RETRY_MS; session === during; waitMs = Math.min(waitMs * 2, RETRY_LONGEST_MS)) {
      try {
        const list = await keptBriefs()
        if (session === during) takeKeptBriefs(list)
        return
      } catch (error) {
        if (session !== during) return
        if (waitMs === RETRY_MS) console.error('tasks.kept_briefs_unread', error)
        person.hasReadFailed = true
        notify()
        await new Promise<void>((resolve) => startTimer(waitMs, resolve))
      }
    }
  }

  function takeKeptBriefs(list: readonly KeptBrief[]) {
    person.isLoaded = true
    person.hasReadFailed = false
    for (const kept of list) change(kept, (state) => rules.merged(state, kept, sources))
    for (const record of person.records.values()) if (holdsText(record)) tell(record, 'typed')
    notify()
  }

  /** The previous person's records wait here for their return: some may never have reached main. */
  function setKeptBriefsPerson(userId: string) {
    tellAll()
    for (const [key, record] of person.records) person.records.set(key, { ...record, open: false })
    person = people.get(userId) ?? newPerson(userId)
    people.set(userId, person)
    notify()
  }

  return {
    snapshot: () => snapshot,
    subscribe: listeners.add,
    keptBrief,
    keptBriefsNow: () => snapshot.records,
    keptBriefsLoaded: () => loading ?? Promise.resolve(),
    workspace: () => workspace,
    session: () => session,
    tellAll,

    startKeptBriefs(userId: string): Promise<void> {
      if (person.userId === userId && loading) return loading
      if (person.userId !== userId) setKeptBriefsPerson(userId)
      session = {}
      loading = person.isLoaded ? Promise.resolve() : load(session)
      return loading
    },
    /** Also holds back every queued save: the next request could go out under somebody else's sign-in. */
    stopKeptBriefs() {
      tellAll()
      session = null
      loading = null
    },
    setKeptBriefsWorkspace(next: string | null) {
      workspace = next
    },
    moveKeptBrief: (place: KeptPlace, to: string) =>
      change(place, () => ({ patch: { workspace: to }, event: 'typed' })),

    /** Returns the kept text that the editor must show in place of the server's, or null. */
    openKeptBrief(opened: KeptPlace & Opened, openedIn: string): string | null {
      change(opened, (state) => rules.opened(state, opened, openedIn, sources))
      return keptBrief(opened).text?.content ?? null
    },
    closeKeptBrief(place: KeptPlace) {
      change(place, ({ open }) => (open ? { patch: { open: false } } : null))
      if (timers.has(placeKey(place))) tell(place, 'typed')
      forgetOldest()
    },
    noteBriefText: (place: KeptPlace, content: string, baseContent: string, tooLong: boolean) =>
      change(place, (state) => rules.typed(state, { content, baseContent, tooLong }, sources)),
    noteBriefClean: (place: KeptPlace) => change(place, (state) => rules.cleaned(state, sources)),

    /** Counts a save as under way, until the returned function is called. */
    beginSending(place: KeptPlace) {
      const { records } = person
      const key = placeKey(place)
      change(place, ({ sending }) => ({ patch: { sending: sending + 1 } }))
      return () => {
        const record = records.get(key)
        if (record) records.set(key, { ...record, sending: record.sending - 1 })
        notify()
      }
    },
    briefSent: (place: KeptPlace, content: string) => change(place, (state) => rules.sent(state, content)),
    briefRefused: (place: KeptPlace, content: string) => change(place, (state) => rules.refused(state, content)),
    briefFailed: (place: KeptPlace) => change(place, (state) => rules.failed(state, sources)),
    explainFailure: (place: KeptPlace, reason: string) =>
      change(place, ({ failure }) => (failure === reason ? null : { patch: { failure: reason } })),
    briefPaused: (place: KeptPlace) => change(place, (state) => rules.paused(state, sources)),
    briefSaved: (place: KeptPlace, content: string, confirmed: Confirmed, event: KeptEvent = 'saved') =>
      change(place, (state) => rules.saved(state, { content, confirmed, event }, sources)),
    briefKeptMine: (place: KeptPlace, content: string, confirmed: Confirmed, asideId: string | null) =>
      change(place, (state) => rules.keptMine(state, { content, confirmed, asideId }, sources)),
    briefRestored: (place: KeptPlace, confirmed: Confirmed) =>
      change(place, (state) => rules.restored(state, confirmed, sources)),

    putBriefTextAside: (place: KeptPlace) => change(place, (state) => rules.putAside(state, sources)),
    dropBriefText: (place: KeptPlace) => change(place, rules.tookNewer),
    dropBriefAside: (place: KeptPlace, id: string) =>
      change(place, ({ aside }) => ({ patch: { aside: aside.filter((copy) => copy.id !== id) }, event: 'took-newer' })),
    keptBriefGone(place: KeptPlace) {
      if (person.gone.has(placeKey(place))) return
      person.gone.add(placeKey(place))
      notify()
    },
    /** The place's page is on screen. Returns what to call when it goes. */
    showKeptPlace(place: KeptPlace) {
      const key = placeKey(place)
      shown = key
      notify()
      return () => {
        if (shown !== key) return
        shown = null
        notify()
      }
    },
    dropKeptBrief: (place: KeptPlace) =>
      change(place, () => ({ patch: { text: null, aside: [] }, event: 'took-newer' })),
  }
}

function newPerson(userId: string | null): Person {
  return { userId, records: new Map(), notKept: new Set(), gone: new Set(), isLoaded: false, hasReadFailed: false }
}
