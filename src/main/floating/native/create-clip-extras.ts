/*
 * Relays window pictures, app-name questions and the camera bubble to the helper, and keeps the
 * latest pictures and bubble so that `sendAgain` can repeat them. Questions are matched to answers
 * by request number in `waiting`, and each one ends through an answer, a timeout or
 * `giveUpRequests`. Once the helper has failed, nothing more is sent.
 */
import type { Rect } from '../../../bridge/clips/clip-area'
import { createListeners } from '../../../bridge/create-listeners'
import type { StartTimer } from '../../../bridge/time/start-timer'
import type { ClipWindowPicture, NativeBubble } from '../../backend/clip-notch-protocol'
import type { Log } from '../../backend/logger'
import type { HelperCommand, HelperMessage } from './helper-protocol'

/**
 * Ids past the first 200 are dropped and get no app name.
 */
const MAX_WINDOW_APPS = 200
const WINDOW_APPS_WAIT_MS = 1_000

type WindowApps = Extract<HelperMessage, { type: 'window-apps' }>['apps']

type Deps = {
  readonly send: (command: HelperCommand) => void
  readonly hasFailed: () => boolean
  readonly log: Log
  readonly schedule: StartTimer
}

/** What clips ask of the helper besides their panel: the windows' pictures and app names, and the camera bubble. */
export function createClipExtras({ send, hasFailed, log, schedule }: Deps) {
  const waiting = new Map<number, (apps: WindowApps) => void>()
  const movedListeners = createListeners<Rect>()
  let pictures: readonly ClipWindowPicture[] = []
  let bubble: NativeBubble | null = null
  let lastRequest = 0

  function showClipPictures(next: readonly ClipWindowPicture[]) {
    if (hasFailed()) return
    for (const picture of next) {
      // Compared with the previous list only. A new picture with a null preview is still sent,
      // because undefined differs from null; one that left the list and comes back is sent again.
      const kept = pictures.find(({ id }) => id === picture.id)
      if (kept?.preview !== picture.preview || kept.icon !== picture.icon)
        send({ type: 'clip-window-picture', ...picture })
    }
    pictures = next
  }

  // The result is keyed by capture id. Windows without an answer are simply absent, and an empty
  // map stands for failure, timeout or no usable id.
  async function windowApps(windowIds: readonly string[]): Promise<ReadonlyMap<string, string>> {
    const idsByNumber = new Map(windowIds.slice(0, MAX_WINDOW_APPS).flatMap(numbered))
    if (hasFailed() || idsByNumber.size === 0) return new Map()
    const apps = await askWindowApps([...idsByNumber.keys()])
    return new Map(
      apps.flatMap(({ window, app }) => {
        const id = idsByNumber.get(window)
        return id ? [[id, app] as const] : []
      }),
    )
  }

  function askWindowApps(windows: readonly number[]) {
    const request = ++lastRequest
    return new Promise<WindowApps>((resolve) => {
      const cancelWait = schedule(WINDOW_APPS_WAIT_MS, () => {
        log.warn('notch_native.window_apps_unanswered', { windows: windows.length })
        answer([])
      })
      function answer(apps: WindowApps) {
        waiting.delete(request)
        cancelWait()
        resolve(apps)
      }
      // Registered before sending, so that even an immediate answer finds its request.
      waiting.set(request, answer)
      send({ type: 'window-apps', request, windows })
    })
  }

  function showBubble(next: NativeBubble | null) {
    // Compared by content, since callers may pass a new object with the same values. A null bubble
    // is sent like any other change.
    if (hasFailed() || JSON.stringify(next) === JSON.stringify(bubble)) return
    bubble = next
    send({ type: 'bubble', bubble })
  }

  // Answers each open request with no apps, which spares callers the rest of the one-second wait.
  function giveUpRequests() {
    for (const answer of [...waiting.values()]) answer([])
  }

  return {
    operations: {
      showClipPictures,
      windowApps,
      showBubble,
      onBubbleMoved: movedListeners.add,
    },
    giveUpRequests,

    /** For a helper that has been restarted. */
    sendAgain() {
      // A new process has not received the old requests, so they are ended and not asked again.
      giveUpRequests()
      for (const picture of pictures) send({ type: 'clip-window-picture', ...picture })
      if (bubble) send({ type: 'bubble', bubble })
    },

    windowAppsAnswered(request: number, apps: WindowApps) {
      // An answer that comes after the timeout finds no entry here and is only logged.
      const answer = waiting.get(request)
      if (answer) answer(apps)
      else log.warn('notch_native.window_apps_refused', { request })
    },

    bubbleMoved(bounds: Rect) {
      if (!bubble) return log.warn('notch_native.bubble_message_refused')
      // Keeping the new bounds also means that `showBubble` with these same bounds sends nothing
      // back.
      bubble = { ...bubble, bounds } // A restarted helper shows it where the person left it.
      movedListeners.notify(bounds)
    },
  }
}

/** A window's capture id holds the system's number for it: "window:1234:0". */
function numbered(windowId: string): [number, string][] {
  // An id such as "screen:1:0" does not match and yields an empty list, which `flatMap` drops.
  const [, digits] = /^window:(\d+):/.exec(windowId) ?? []
  return digits ? [[Number(digits), windowId]] : []
}
