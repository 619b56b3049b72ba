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
type Asked = { readonly place: KeptPlace; readonly session: object | null; readonly generation: number }
type Deps = { readonly store: KeptTextStore; readonly door: KeptSaveDoor; readonly startTimer: StartTimer }

/**
 * Sends the saves of each place one at a time, and keeps the store in step. After a doubtful answer it looks at what
 * the server holds. A conflict with this window's own earlier save is retried once; any other pauses the place.
 */
export function createKeptSaves({ store, door, startTimer }: Deps) {
  const tails = new Map<string, Promise<unknown>>()
  const { keptBrief } = store

  const ask = (place: KeptPlace): Asked => ({
    place,
    session: store.session(),
    generation: keptBrief(place).generation,
  })
  const isAskers = ({ session }: Asked) => session !== null && session === store.session()
  const isCurrent = (asked: Asked) => isAskers(asked) && asked.generation === keptBrief(asked.place).generation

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

  async function send(asked: Asked, content: string, sender: Sender, mayRetry: boolean): Promise<WebAnswer> {
    const { place } = asked
    store.briefSent(place, content)
    const answer = await sender().catch((error) => {
      if (isCurrent(asked)) store.briefFailed(place)
      throw error
    })
    if (!isCurrent(asked)) return answer
    const confirmed = door.confirmed(answer, content)
    if (confirmed) {
      store.briefSaved(place, content, confirmed)
      return answer
    }
    const isRefusal = answer.kind === 'answer' && answer.status >= 400 && answer.status < 500
    if (isRefusal) store.briefRefused(place, content)
    if (!isRefusal || door.isConflict(answer)) return checkServer(asked, content, answer, mayRetry)
    store.briefFailed(place)
    return answer
  }

  async function checkServer(asked: Asked, content: string, answer: WebAnswer, mayRetry: boolean) {
    const { place } = asked
    const current = await readServer(place)
    if (!isCurrent(asked)) return answer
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
      if (isOwn) return send(asked, content, () => door.save(record, content, current.lastEditedAt), false)
    }
    store.briefPaused(place)
    return door.conflictAnswer(answer, current, record)
  }

  async function sendKept(asked: Asked, retry: boolean) {
    const { place } = asked
    if (!isCurrent(asked) || !sendableText(keptBrief(place))) return
    const base = keptBrief(place).confirmed ?? (retry ? await readServer(place) : null)
    const record = keptBrief(place)
    const text = sendableText(record)
    if (!isCurrent(asked) || !text) return
    if (!base) return store.briefFailed(place)
    // The save landed in an earlier run, which ended before the answer came.
    if (!record.confirmed && base.contentMarkdown === text.content) {
      return store.briefSaved(place, text.content, base, 'answer-recovered')
    }
    const isStored = base.contentMarkdown === text.content && text.sent.length === 0
    if (isStored) return store.briefSaved(place, text.content, base)
    if (!ownText(text, base.contentMarkdown)) return store.briefPaused(place)
    await send(asked, text.content, () => door.save(record, text.content, base.lastEditedAt), true)
  }

  async function overwrite(asked: Asked, content: string, asideId: string | null) {
    const { place } = asked
    const current = isAskers(asked) ? await readServer(place) : null
    if (!current || !isAskers(asked)) return false
    const confirmed = door.confirmed(await door.save(keptBrief(place), content, current.lastEditedAt), content)
    if (!confirmed || !isAskers(asked)) return false
    store.briefKeptMine(place, content, confirmed, asideId)
    return true
  }

  return {
    /** An editor's save. `first` sends the editor's own request, and the result is the editor's answer. */
    save(place: KeptPlace, content: string, first: Sender): Promise<WebAnswer> {
      const asked = ask(place)
      return whileSending(place, async () => {
        if (!isAskers(asked)) return UNREACHABLE
        const record = keptBrief(place)
        if (record.replaced) return door.conflictAnswer(UNREACHABLE, null, record)
        if (isCurrent(asked)) return send(asked, content, first, true)
        return webJson(422, { error: 'superseded', userMessage: SUPERSEDED(KEPT_WORDS[place.kind]) })
      })
    },

    /** Another write of the place, in its order. `then` runs before the next task, unless the person has changed. */
    other(place: KeptPlace, change: Sender, then?: (answer: WebAnswer) => void): Promise<WebAnswer> {
      const asked = ask(place)
      return inOrder(place, async () => {
        const answer = isAskers(asked) ? await change() : UNREACHABLE
        if (isAskers(asked)) then?.(answer)
        return answer
      })
    },

    /** Sends the kept text, if it can be sent. With `retry`, an unknown base is read first. Never rejects. */
    async flush(place: KeptPlace, retry = false): Promise<void> {
      if (!sendableText(keptBrief(place))) return
      const asked = ask(place)
      await whileSending(place, () => sendKept(asked, retry)).catch((error) =>
        console.error('tasks.kept_flush_failed', error),
      )
    },

    /** Saves the person's version over the server's. It is the only way to replace what somebody else wrote. */
    keepMine(place: KeptPlace, content: string, asideId: string | null): Promise<boolean> {
      const asked = ask(place)
      return inOrder(place, () => overwrite(asked, content, asideId)).catch((error) => {
        console.error('tasks.kept_keep_mine_failed', error)
        return false
      })
    },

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
