import { type StartTimer, within } from '../../../bridge/time/start-timer'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import type { KeptTextStore } from './create-kept-text-store'
import { KEPT_WORDS } from './kept-text-copy'
import { type Confirmed, type KeptPlace, type KeptTextState, ownText, placeKey, sendableText } from './kept-text-state'

/** A save and the check after it must fit into the editor's ten seconds. */
const CHECK_LIMIT_MS = 4_000
export const SETTLE_LIMIT_MS = 5_000

const SUPERSEDED = (word: string) => `This ${word} was opened again or replaced, so the earlier save wasn’t sent.`
const UNREACHABLE: WebAnswer = { kind: 'unreachable' }

/** How one kind of place is read and saved. */
export type KeptSaveDoor = {
  readonly read: (place: KeptTextState) => Promise<Confirmed | null>
  readonly save: (place: KeptTextState, content: string, lastEditedAt: string | null) => Promise<WebAnswer>
  /** What the server holds, if the answer confirms the save. */
  readonly confirmed: (answer: WebAnswer, content: string) => Confirmed | null
  readonly isConflict: (answer: WebAnswer) => boolean
  /** Whether nobody has ever written the place, so that there is nothing to overwrite. */
  readonly unwritten: (current: Confirmed, place: KeptTextState) => boolean
  /** For the editor, when its save turns out to have landed. */
  readonly savedAnswer: (current: Confirmed, place: KeptTextState) => WebAnswer
  /** For the editor, when saving is paused. */
  readonly conflictAnswer: (answer: WebAnswer, current: Confirmed | null, place: KeptTextState) => WebAnswer
}

type Sender = () => Promise<WebAnswer>
type SaveRequest = { readonly place: KeptPlace; readonly session: object | null; readonly generation: number }
type Deps = { readonly store: KeptTextStore; readonly door: KeptSaveDoor; readonly startTimer: StartTimer }

/**
 * Sends the saves of each place one at a time, and keeps the store in step. After a doubtful answer it looks at what
 * the server holds. A conflict with this window's own earlier save is retried once; any other pauses the place.
 */
export function createKeptSaves({ store, door, startTimer }: Deps) {
  const tails = new Map<string, Promise<unknown>>()
  const { keptBrief } = store

  const requestFor = (place: KeptPlace): SaveRequest => ({
    place,
    session: store.session(),
    generation: keptBrief(place).generation,
  })
  const isSameSession = ({ session }: SaveRequest) => session !== null && session === store.session()
  const isCurrent = (request: SaveRequest) =>
    isSameSession(request) && request.generation === keptBrief(request.place).generation

  function inOrder<Result>(place: KeptPlace, task: () => Promise<Result>): Promise<Result> {
    const key = placeKey(place)
    const result = (tails.get(key) ?? Promise.resolve()).then(task)
    const leave = () => tails.get(key) === tail && tails.delete(key)
    const tail: Promise<unknown> = result.then(leave, leave)
    tails.set(key, tail)
    return result
  }

  function whileSending<Result>(place: KeptPlace, task: () => Promise<Result>): Promise<Result> {
    const endSending = store.beginSending(place)
    return inOrder(place, () => task().finally(endSending))
  }

  /** Null when the server doesn't tell in time. */
  const readServer = (place: KeptPlace) =>
    within(
      door.read(keptBrief(place)).catch(() => null),
      CHECK_LIMIT_MS,
      startTimer,
    )

  async function send(request: SaveRequest, content: string, sender: Sender, mayRetry: boolean): Promise<WebAnswer> {
    const { place } = request
    store.briefSent(place, content)
    const answer = await sender().catch((error) => {
      if (isCurrent(request)) store.briefFailed(place)
      throw error
    })
    if (!isCurrent(request)) return answer
    const confirmed = door.confirmed(answer, content)
    if (confirmed) {
      store.briefSaved(place, content, confirmed)
      return answer
    }
    if (answer.kind === 'answer' && [403, 404].includes(answer.status)) store.keptBriefGone(place)
    const isRefusal = answer.kind === 'answer' && answer.status >= 400 && answer.status < 500
    if (!isRefusal || door.isConflict(answer)) return checkServer(request, content, answer, mayRetry)
    store.briefRefused(place, content)
    store.briefFailed(place)
    return answer
  }

  async function checkServer(request: SaveRequest, content: string, answer: WebAnswer, mayRetry: boolean) {
    const { place } = request
    const current = await readServer(place)
    if (!isCurrent(request)) return answer
    const record = keptBrief(place)
    if (current?.contentMarkdown === content) {
      store.briefSaved(place, content, current, 'answer-recovered')
      return door.savedAnswer(current, record)
    }
    if (!door.isConflict(answer)) {
      store.briefFailed(place)
      return answer
    }
    if (mayRetry && current && record.text) {
      const isOwn = ownText(record.text, current.contentMarkdown) || door.unwritten(current, record)
      if (isOwn) return send(request, content, () => door.save(record, content, current.lastEditedAt), false)
    }
    if (current) store.briefRefused(place, content)
    store.briefPaused(place)
    return door.conflictAnswer(answer, current, record)
  }

  async function sendKept(request: SaveRequest, retry: boolean) {
    const { place } = request
    if (!isCurrent(request) || !sendableText(keptBrief(place))) return
    const base = keptBrief(place).confirmed ?? (retry ? await readServer(place) : null)
    const record = keptBrief(place)
    const text = sendableText(record)
    if (!isCurrent(request) || !text) return
    if (!base) return store.briefFailed(place)
    // The save landed in an earlier run, which ended before the answer came.
    if (!record.confirmed && base.contentMarkdown === text.content) {
      return store.briefSaved(place, text.content, base, 'answer-recovered')
    }
    const isStored = base.contentMarkdown === text.content && text.sent.length === 0
    if (isStored) return store.briefSaved(place, text.content, base)
    if (!ownText(text, base.contentMarkdown)) return store.briefPaused(place)
    await send(request, text.content, () => door.save(record, text.content, base.lastEditedAt), true)
  }

  async function overwrite(request: SaveRequest, content: string, asideId: string | null) {
    const { place } = request
    const current = isSameSession(request) ? await readServer(place) : null
    if (!current || !isSameSession(request)) return false
    const confirmed = door.confirmed(await door.save(keptBrief(place), content, current.lastEditedAt), content)
    if (!confirmed || !isSameSession(request)) return false
    // The editor goes on with its text, unless another one has opened since.
    if (asideId === null && isCurrent(request)) store.briefSaved(place, content, confirmed, 'kept-mine')
    else store.briefKeptMine(place, content, confirmed, asideId)
    return true
  }

  return {
    /** An editor's save. `first` sends the editor's own request, and the result is the editor's answer. */
    save(place: KeptPlace, content: string, first: Sender): Promise<WebAnswer> {
      const request = requestFor(place)
      return whileSending(place, async () => {
        if (!isSameSession(request)) return UNREACHABLE
        const record = keptBrief(place)
        if (record.replaced) return door.conflictAnswer(UNREACHABLE, null, record)
        if (isCurrent(request)) return send(request, content, first, true)
        return webJson(422, { error: 'superseded', userMessage: SUPERSEDED(KEPT_WORDS[place.kind]) })
      })
    },

    /** Another write of the place, in its order. `then` runs before the next task, unless the person has changed. */
    other(place: KeptPlace, change: Sender, then?: (answer: WebAnswer) => void): Promise<WebAnswer> {
      const request = requestFor(place)
      return inOrder(place, async () => {
        const answer = isSameSession(request) ? await change() : UNREACHABLE
        if (isSameSession(request)) then?.(answer)
        return answer
      })
    },

    /** Sends the kept text, if it can be sent. With `retry`, an unknown base is read first. Never rejects. */
    async flush(place: KeptPlace, retry = false): Promise<void> {
      if (!sendableText(keptBrief(place))) return
      const request = requestFor(place)
      await whileSending(place, () => sendKept(request, retry)).catch((error) =>
        console.error('tasks.kept_flush_failed', error),
      )
    },

    /** Saves the person's version over the server's. It is the only way to replace what somebody else wrote. */
    keepMine(place: KeptPlace, content: string, asideId: string | null): Promise<boolean> {
      const request = requestFor(place)
      return whileSending(place, () => overwrite(request, content, asideId)).catch((error) => {
        console.error('tasks.kept_keep_mine_failed', error)
        return false
      })
    },

    isIn: async (place: KeptPlace, workspace: string) => (await door.read({ ...keptBrief(place), workspace })) !== null,

    async settled(place: KeptPlace): Promise<void> {
      const key = placeKey(place)
      const emptied = async () => {
        while (tails.has(key)) await tails.get(key)
      }
      if (tails.has(key)) await within(emptied(), SETTLE_LIMIT_MS, startTimer)
    },

    /** The next person's saves don't wait for the previous person's. */
    reset: () => tails.clear(),
  }
}
