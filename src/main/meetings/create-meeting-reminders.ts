import { createListeners } from '../../bridge/create-listeners'
import { isSafeExternalUrl } from '../../bridge/is-safe-external-url'
import { endOfTomorrow, hasEnded, isInProgress } from '../../bridge/meetings/meeting-times'
import type { MeetingsState } from '../../bridge/meetings/upcoming-meeting'
import { type StartTimer, startTimer } from '../../bridge/time/start-timer'
import { MINUTE_MS } from '../../bridge/time/time-units'
import type { VemraClient } from '../backend/api/create-vemra-client'
import { errorMessage } from '../backend/error-message'
import type { Log } from '../backend/logger'
import type { PeoplePhotos } from '../backend/pictures/create-people-photos'
import type { WorkspaceChoiceStore } from '../backend/workspace/create-workspace-choice'
import {
  type MeetingsRead,
  type MeetingWithLink,
  readUpcomingMeetings,
  sortedByStart,
  TRY_LATER,
} from './read-upcoming-meetings'

const POLL_MS = 5 * MINUTE_MS
/** After a refusal that only the person or an admin can put right. */
const LONG_PAUSE_MS = 60 * MINUTE_MS

export type MeetingReminders = ReturnType<typeof createMeetingReminders>

type Deps = {
  readonly vemra: Pick<VemraClient, 'send'> | null
  readonly workspace: Pick<WorkspaceChoiceStore, 'get' | 'onChanged' | 'offer' | 'loseIfClosed'>
  readonly photos: PeoplePhotos
  readonly openMeeting: (url: string) => Promise<void>
  readonly log: Log
  readonly now?: () => number
  readonly schedule?: StartTimer
}

/** Polls the meetings of today and tomorrow. The cards, the tray and the agenda all follow this one state. */
export function createMeetingReminders(deps: Deps) {
  const { vemra, workspace, photos, openMeeting, log, now = Date.now, schedule = startTimer } = deps
  const listeners = new Set<(state: MeetingsState) => void>()
  const joinListeners = createListeners<MeetingWithLink>()
  let state: MeetingsState = { status: vemra ? 'off' : 'not-configured' }
  let meetings: readonly MeetingWithLink[] = []
  /** The end of the days that the last list covered, in milliseconds. */
  let listedUntil = 0
  let isActive = false
  /** Only the newest read's answer counts. */
  let generation = 0
  let askedFor: string | null = null
  let noRefreshBefore = 0
  let cancelPoll = () => {}

  workspace.onChanged(({ chosen }) => isActive && (chosen?.id ?? null) !== askedFor && startOver())

  function setState(next: MeetingsState) {
    state = next
    for (const listener of listeners) {
      try {
        listener(next)
      } catch (error) {
        log.error('meetings.listener_failed', { error: errorMessage(error) })
      }
    }
  }

  function dropList(status: Exclude<MeetingsState['status'], 'on'>) {
    meetings = []
    setState({ status })
  }

  function startOver() {
    dropList('checking')
    void read()
  }

  async function read() {
    if (!vemra || !isActive) return
    cancelPoll()
    const asked = ++generation
    askedFor = workspace.get()?.id ?? null
    const until = endOfTomorrow(new Date(now())).getTime()
    const outcome = await readUpcomingMeetings(askedFor, { vemra, photos, log, now }).catch((error) => {
      log.error('meetings.read_failed', { error: errorMessage(error) })
      return TRY_LATER
    })
    if (asked !== generation) return
    const refusedId = outcome.kind === 'forbidden' ? askedFor : null
    if (refusedId !== null) {
      log.warn('meetings.workspace_forbidden')
      await workspace.loseIfClosed(refusedId, vemra.send).catch(() => false)
      if (asked !== generation) return // It was lost, which started the next read.
    }
    const nextReadMs = handle(outcome, until)
    if (nextReadMs !== null) cancelPoll = schedule(nextReadMs, () => void read())
  }

  /** Returns the wait until the next read, or null if only a change of workspace or a wake should cause one. */
  function handle(outcome: MeetingsRead, until: number): number | null {
    switch (outcome.kind) {
      case 'meetings':
        showList(outcome.meetings, until)
        return POLL_MS
      case 'try-later':
        noRefreshBefore = outcome.retryAfterMs === null ? 0 : now() + outcome.retryAfterMs
        if (state.status === 'checking') setState({ status: 'unavailable' })
        return Math.max(POLL_MS, outcome.retryAfterMs ?? 0)
      case 'needs-workspace':
        dropList('needs-workspace')
        if (outcome.workspaces.length > 0) workspace.offer(outcome.workspaces)
        return null
      case 'recorder-off':
        dropList('recorder-off')
        return null
      case 'signed-out':
        dropList('unavailable')
        return POLL_MS
      case 'forbidden':
        dropList('unavailable')
        return LONG_PAUSE_MS
      default:
        dropList(outcome.kind)
        return LONG_PAUSE_MS
    }
  }

  /** The server may stop listing a meeting once it has begun. Somebody who is late must still be able to join it. */
  function showList(listed: readonly MeetingWithLink[], until: number) {
    const keyOf = ({ id, startsAt }: MeetingWithLink) => `${id}@${startsAt}` // Tomorrow's instance has the same id.
    const [listedKeys, knownKeys] = [listed, meetings].map((list) => new Set(list.map(keyOf)))
    // What starts after the last list's days is the next of a series, not one of its meetings at a new time.
    const newTimes = listed.filter((one) => !knownKeys?.has(keyOf(one)) && Date.parse(one.startsAt) < listedUntil)
    const oldTimes = meetings.filter((one) => !listedKeys?.has(keyOf(one)) && !hasEnded(one, now()))
    const countOf = (list: readonly MeetingWithLink[], id: string) => list.filter((one) => one.id === id).length
    // With fewer new times than old ones that are gone, a running instance wasn't moved: it is no longer listed.
    const running = oldTimes.filter(
      (meeting) => countOf(newTimes, meeting.id) < countOf(oldTimes, meeting.id) && isInProgress(meeting, now()),
    )
    listedUntil = until
    meetings = sortedByStart([...listed, ...running])
    setState({ status: 'on', meetings: meetings.map(({ meetingUrl: _link, ...meeting }) => meeting) })
  }

  function setActive(signedIn: boolean) {
    if (!vemra || signedIn === isActive) return
    isActive = signedIn
    if (signedIn) return startOver()
    generation += 1
    cancelPoll()
    askedFor = null
    photos.clear()
    dropList('off')
  }

  /** The instances of a recurring meeting share their id. `startsAt` picks one; otherwise it is the next. */
  async function join(meetingId: string, startsAt?: string) {
    const instances = meetings.filter(({ id }) => id === meetingId)
    if (instances.length === 0) throw new Error('That meeting is not coming up')
    const meeting =
      instances.find((instance) => instance.startsAt === startsAt) ??
      instances.find((instance) => !hasEnded(instance, now()))
    if (!meeting || hasEnded(meeting, now())) throw new Error('That meeting has ended')
    // Whoever sends the invitation chooses the link.
    if (!isSafeExternalUrl(meeting.meetingUrl)) throw new Error('That meeting has no link Vemra can open')
    await openMeeting(meeting.meetingUrl)
    log.info('meetings.joined', { platform: meeting.platform })
    joinListeners.notify(meeting)
  }

  return {
    getState: () => state,
    onStateChanged(listener: (state: MeetingsState) => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    setActive,
    /** Reads at once, unless the server has asked for a pause. */
    refresh() {
      if (now() >= noRefreshBefore) void read()
    },
    join,
    onJoined: (listener: (meetingId: string, startsAt: string) => void) =>
      joinListeners.add(({ id, startsAt }) => listener(id, startsAt)),
  }
}
