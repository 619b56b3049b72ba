/*
 * Runs `createMeetingReminders` against scripted server answers and a fake clock. `signedIn`
 * builds it, switches it on and lets the first read settle; a test then moves the clock,
 * refreshes, joins or changes the workspace, and later reads take the following answers. The
 * checks look at the resulting list or status, the requests sent and the links opened. The clock
 * must be faked before `signedIn` runs, because meeting times are counted from `NOW`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeLog } from '../../../tests/fake-system'
import type { ApiAnswer, ApiRequest } from '../backend/api/api-answer'
import { createWorkspaceChoice } from '../backend/workspace/create-workspace-choice'
import { createMeetingReminders } from './create-meeting-reminders'

const MINUTE = 60_000
const NOW = Date.parse('2026-03-10T09:00:00Z')
const WORKSPACES = [
  { id: 'studio', name: 'Studio' },
  { id: 'charity', name: 'Charity' },
]

/**
 * Times are minutes from `NOW`, and a meeting lasts 30 unless `fields` says otherwise: -5 gives
 * 08:55 to 09:25, which is running when the test starts.
 */
const record = (id: string, startsIn: number, fields: object = {}) => ({
  id,
  startsAt: new Date(NOW + startsIn * MINUTE).toISOString(),
  endsAt: new Date(NOW + (startsIn + 30) * MINUTE).toISOString(),
  meetingUrl: `https://meet.example.com/${id}`,
  ...fields,
})
const ok = (body: unknown): ApiAnswer => ({ kind: 'ok', status: 200, body })
/**
 * Each refusal carries the workspaces, though only `workspace_required` leads to them being
 * offered.
 */
const refused = (code: string, retryAfterMs: number | null = null): ApiAnswer => ({
  kind: 'refused',
  status: 400,
  code,
  retryAfterMs,
  body: { workspaces: WORKSPACES },
})
/**
 * The async variant also lets promises settle, so zero minutes is enough to finish a read that
 * already has its answer.
 */
const minutesPass = (minutes: number) => vi.advanceTimersByTimeAsync(minutes * MINUTE)

beforeEach(() => void vi.useFakeTimers({ now: NOW }))
afterEach(() => void vi.useRealTimers())

/** The answers come in order, and the last one repeats. */
async function signedIn(...answers: (ApiAnswer | Promise<ApiAnswer>)[]) {
  const log = fakeLog()
  const send = vi.fn(async (_request: ApiRequest) => (answers.length > 1 ? answers.shift() : answers[0]) ?? ok([]))
  const openMeeting = vi.fn(async (_url: string) => {})
  const workspace = createWorkspaceChoice({ filePath: null, log })
  const photos = { get: async (address: unknown) => `data:${address}`, clear() {} }
  const reminders = createMeetingReminders({ vemra: { send }, workspace, photos, openMeeting, log })
  reminders.setActive(true)
  await minutesPass(0)
  function listed() {
    const state = reminders.getState()
    return state.status === 'on' ? state.meetings : []
  }
  return { reminders, workspace, send, openMeeting, listed, ids: () => listed().map(({ id }) => id) }
}

test('reads leniently, sorts, and keeps links from the pages', async () => {
  // An emoji takes two UTF-16 units, so 1024 whole ones show that the cut doesn't count units or
  // split a pair. The 602 entries are cut to 500.
  const attendees = [
    { name: ' ', pictureUrl: 'noor.png' },
    { name: '😀'.repeat(2000), pictureUrl: 7 },
    ...Array(600).fill(0),
  ]
  const { listed } = await signedIn(
    ok([record('late', 60), { id: 'broken' }, record('early', 10, { title: ' ', attendees })]),
  )
  expect(listed()).toMatchObject([
    { id: 'early', title: null, platform: 'generic' },
    { id: 'late', attendees: [] },
  ])
  expect(listed()[0]?.attendees).toHaveLength(500)
  expect(listed()[0]?.attendees.slice(0, 2)).toEqual([
    { name: null, picture: 'data:noor.png' },
    { name: '😀'.repeat(1024) },
  ])
  expect(JSON.stringify(listed())).not.toContain('https:')
})

// The number is the wait in minutes, and null means no further read. A pause the server asks for
// counts only above the usual five minutes: one minute still gives 5, twenty gives 20.
test.each([
  [ok([]), 'on', 5],
  [ok({}), 'unavailable', 5],
  [refused('rate_limited', MINUTE), 'unavailable', 5],
  [refused('rate_limited', 20 * MINUTE), 'unavailable', 20],
  [refused('forbidden'), 'unavailable', 60],
  [refused('calendar_not_connected'), 'calendar-not-connected', 60],
  [refused('calendar_reconnect_required'), 'calendar-reconnect', 60],
  [refused('not_found'), 'recorder-off', null],
  [refused('workspace_required'), 'needs-workspace', null],
])('%j leads to %s, and a read after %s minutes', async (answer, status, nextRead) => {
  const { reminders, send } = await signedIn(answer)
  expect(reminders.getState().status).toBe(status)
  // One minute before the wait is over, only the first request may have been sent. For null, ten
  // hours must pass without a second.
  await minutesPass((nextRead ?? 600) - 1)
  expect(send).toHaveBeenCalledOnce()
  await minutesPass(1)
  expect(send).toHaveBeenCalledTimes(nextRead ? 2 : 1)
})

test('the last list stands while the platform fails, and a running meeting outlasts its listing', async () => {
  const first = ok([record('running', -5), record('cancelled', 90)])
  // Reads fall at minutes 0, 5 and 10. The last answer asks for a ten-minute pause, so the refresh
  // sends nothing and the next read comes at 20. Its list is empty: 'running' lasts until 25 and
  // stays, while 'cancelled' hasn't begun and goes. By the read at 25, 'running' has ended.
  const { reminders, send, ids } = await signedIn(first, { kind: 'unreachable' }, refused('busy', 10 * MINUTE), ok([]))
  await minutesPass(10)
  reminders.refresh()
  expect([ids(), send.mock.calls.length]).toEqual([['running', 'cancelled'], 3])
  await minutesPass(10)
  expect(ids()).toEqual(['running'])
  await minutesPass(5)
  expect(ids()).toEqual([])
})

test.each([
  ['as planned', 0],
  ['moved by an hour', 60],
])("a meeting moved at its start is listed once, and today's stays with tomorrow's %s", async (_name, later) => {
  const day = 24 * 60
  // If tomorrow's daily moves, one new time faces two old ones that are gone, so the running daily
  // wasn't moved and stays. The review has one of each, so the new time replaces the old.
  const [running, tomorrow, newTomorrow] = [-5, day - 5, day - 5 + later].map((start) => record('daily', start))
  const [review, newReview] = [-1, 40].map((start) => record('review', start))
  const { listed } = await signedIn(ok([running, tomorrow, review]), ok([newTomorrow, newReview]))
  await minutesPass(5)
  expect(listed().map(({ startsAt }) => startsAt)).toEqual(
    [running, newReview, newTomorrow].map((one) => one?.startsAt),
  )
})

test('after a night of sleep, a running meeting stays, and one that was moved is listed once', async () => {
  const day = 24 * 60
  const [running, next] = [day - 5, 2 * day - 5].map((start) => record('daily', start))
  // The first list reached to the end of its second day. The next daily starts after that, so it
  // doesn't count as a new time for the running one. The moved review starts within it, and so
  // replaces today's.
  const [yesterday, today, moved] = [-5, day - 5, day + 55].map((start) => record('review', start))
  const { reminders, listed } = await signedIn(ok([yesterday, running, today]), ok([moved, next]))
  vi.setSystemTime(Date.now() + day * MINUTE)
  reminders.refresh()
  await minutesPass(0)
  expect(listed().map(({ startsAt }) => startsAt)).toEqual([running, moved, next].map((one) => one?.startsAt))
})

test('a late answer never shows in another workspace or after a sign-out', async () => {
  const late = (id: string) => new Promise<ApiAnswer>((resolve) => setTimeout(resolve, MINUTE, ok([record(id, 60)])))
  // The studio answer takes a minute, while the charity one comes at once. When the first arrives,
  // a newer read has begun, so it is dropped.
  const answers = [refused('workspace_required'), late('studio'), ok([record('charity', 60)]), ok([])]
  const { reminders, workspace, send, ids } = await signedIn(...answers)
  workspace.choose('studio')
  workspace.choose('charity')
  await minutesPass(1)
  expect(ids()).toEqual(['charity'])

  send.mockReturnValueOnce(late('charity'))
  reminders.refresh()
  reminders.setActive(false)
  await minutesPass(1)
  expect(reminders.getState()).toEqual({ status: 'off' })
})

test('a closed workspace is given up, and the list is read without it', async () => {
  const forbidden = refused('forbidden')
  const { reminders, workspace, send } = await signedIn(refused('workspace_required'), forbidden, forbidden, ok([]))
  workspace.choose('studio')
  await minutesPass(0)
  // The second 'studio' request is the check made by `loseIfClosed`. It is refused too, so the
  // workspace is given up, and that change starts the read without one.
  expect(send.mock.calls.map(([{ query }]) => query?.merchantId)).toEqual([undefined, 'studio', 'studio', undefined])
  expect(reminders.getState().status).toBe('on')
  expect(workspace.lost()).toMatchObject({ id: 'studio' })
})

test('a workspace whose calendar alone is refused stays chosen, and is asked again after an hour', async () => {
  // Here the check after the refusal gets a list, so the workspace is kept and the hour's pause
  // runs.
  const { reminders, workspace, send } = await signedIn(refused('workspace_required'), refused('forbidden'), ok([]))
  workspace.choose('studio')
  await minutesPass(59)
  expect([reminders.getState().status, send.mock.calls.length]).toEqual(['unavailable', 3])
  await minutesPass(1)
  expect([reminders.getState().status, workspace.get()?.id]).toEqual(['on', 'studio'])
})

test('of two meetings with one id, the later one is joined once the earlier has ended', async () => {
  const later = record('daily', 60, { meetingUrl: 'https://meet.example.com/later' })
  // The first one ran from 08:20 to 08:50, so it is over although it is still listed.
  const { reminders, openMeeting } = await signedIn(ok([record('daily', -40), later]))
  await reminders.join('daily')
  expect(openMeeting).toHaveBeenCalledWith(later.meetingUrl)
})

test('of two coming meetings with one id, the start says which is joined', async () => {
  const later = record('daily', 60, { meetingUrl: 'https://meet.example.com/later' })
  const { reminders, openMeeting } = await signedIn(ok([record('daily', 5), later]))
  const onJoined = vi.fn()
  reminders.onJoined(onJoined)
  // Without the start, the meeting in five minutes would open, as the first that hasn't ended.
  await reminders.join('daily', later.startsAt)
  expect(openMeeting).toHaveBeenCalledWith(later.meetingUrl)
  expect(onJoined).toHaveBeenCalledWith('daily', later.startsAt)
})

test('joins only a current meeting with a safe link, and tells of it only once the link has opened', async () => {
  const unsafe = record('unsafe', 5, { meetingUrl: 'file:///Applications/Calculator.app' })
  // 'over' ends exactly at `NOW`, and a meeting counts as ended from that moment.
  const { reminders, openMeeting } = await signedIn(ok([record('over', -30), record('next', 5), unsafe]))
  const joined: string[] = []
  reminders.onJoined((id) => joined.push(id))
  await expect(reminders.join('unknown')).rejects.toThrow('not coming up')
  await expect(reminders.join('over')).rejects.toThrow('has ended')
  await expect(reminders.join('unsafe')).rejects.toThrow('no link Vemra can open')
  expect(openMeeting).not.toHaveBeenCalled()

  // The failed try must tell no listener, so 'next' appears only once below.
  openMeeting.mockRejectedValueOnce(new Error('No browser'))
  await expect(reminders.join('next')).rejects.toThrow('No browser')
  await reminders.join('next')
  expect(joined).toEqual(['next'])
})
