/*
 * Checks the workspace choice against real files, in a new temporary folder for each test.
 * startRun builds a fresh store over the same path, which stands for a restart: what a later store
 * knows can only have come from the file. Checks for a lost workspace get their answers from a
 * stub, so a test decides what the server says and what happens before it answers.
 */
import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeScanner } from '../../../../tests/fake-scanner'
import type { ApiAnswer } from '../api/api-answer'
import { createWorkspaceChoice } from './create-workspace-choice'

const HALL = { id: 'hall', name: 'Hall' }
const SCHOOL = { id: 'school', name: 'School' }

let folder: string
let filePath: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vemra-workspace-'))
  // The data folder doesn't exist yet, so the first save also has to make it.
  filePath = join(folder, 'data', 'workspace.json')
})
afterEach(() => rmSync(folder, { recursive: true }))

/** A run of the app. The file of an earlier one is still there. */
function startRun(path = filePath) {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  return { log, workspace: createWorkspaceChoice({ filePath: path, log }) }
}

test('the choice lasts from run to run, until it is forgotten', () => {
  const { workspace, log } = startRun()
  workspace.offer([HALL, SCHOOL])
  expect(workspace.get()).toBeNull()
  workspace.choose(SCHOOL.id)
  expect(startRun().workspace.get()).toEqual(SCHOOL)
  expect(startRun().workspace.options()).toEqual([HALL, SCHOOL])

  workspace.clear()
  expect(existsSync(filePath)).toBe(false)
  // clear empties the options as well, so an id that worked before is refused now.
  expect(() => workspace.choose(SCHOOL.id)).toThrow('That workspace was not offered')
  workspace.clear() // Nothing is there to remove.
  expect(log.warn).not.toHaveBeenCalled()
  expect(log.error).not.toHaveBeenCalled()
})

test('another program may hold the choice for a moment', () => {
  const scanner = fakeScanner(filePath)
  startRun().workspace.offer([HALL])
  scanner.hold(4)
  // The store reads the file once, when it is created, so the file has to be held before this
  // line.
  const { workspace } = startRun()
  expect(workspace.options()).toEqual([HALL])
  scanner.hold(1)
  workspace.clear()
  expect(existsSync(filePath)).toBe(false)
})

test.each([
  { name: 'still listed', offered: [HALL, SCHOOL], chosen: HALL },
  { name: 'renamed', offered: [{ id: 'hall', name: 'Great Hall' }], chosen: { id: 'hall', name: 'Great Hall' } },
  { name: 'gone', offered: [SCHOOL], chosen: null, lost: HALL },
])('a fresh offer in which the chosen workspace is $name', ({ offered, chosen, lost }) => {
  const { workspace } = startRun()
  workspace.offer([HALL])
  workspace.choose(HALL.id)
  const listener = vi.fn()
  workspace.onChanged(listener)
  workspace.offer(offered)
  // Where a case names no lost workspace, the value is undefined, which toEqual treats like a
  // missing key. The single entry also shows that one offer notifies once.
  expect(listener.mock.calls).toEqual([[{ chosen, options: offered, lost }]])
})

test('a lost workspace is remembered from run to run, until another is chosen', async () => {
  const { workspace } = startRun()
  workspace.offer([HALL, SCHOOL])
  workspace.choose(HALL.id)
  const send = vi.fn(async (): Promise<ApiAnswer> => ({ kind: 'ok', status: 200, body: {} }))
  // An 'ok' answer to the profile request means that the workspace is still open, so the choice
  // stays.
  expect(await workspace.loseIfClosed(HALL.id, send)).toBe(false) // Only one page was refused.
  expect(workspace.get()).toEqual(HALL)

  send.mockResolvedValue({ kind: 'refused', status: 403, code: 'forbidden', retryAfterMs: null, body: null })
  // The second call comes while the first check is running and gets the same promise. With the
  // request from the check above, that makes two sends for three calls.
  await Promise.all([workspace.loseIfClosed(HALL.id, send), workspace.loseIfClosed(HALL.id, send)])
  expect(send).toHaveBeenCalledTimes(2)
  const next = startRun().workspace
  // HALL has left the options but is kept as lost, and this store knows both from the file alone.
  expect(next.current()).toEqual({ chosen: null, options: [SCHOOL], lost: HALL })
  next.choose(SCHOOL.id)
  expect(startRun().workspace.lost()).toBeUndefined()
})

test('an answer about the last person takes nothing from the next one', async () => {
  const { workspace } = startRun()
  const signIn = () => {
    workspace.offer([HALL, SCHOOL])
    workspace.choose(HALL.id)
  }
  signIn()
  // The stub signs out and in again before it answers. clear drops the running check, so the
  // refusal finds that its check is no longer the current one and takes nothing, although the next
  // person has chosen a workspace with the same id.
  const isLost = workspace.loseIfClosed(HALL.id, async () => {
    workspace.clear()
    signIn()
    return { kind: 'refused', status: 403, code: 'forbidden', retryAfterMs: null, body: null }
  })
  expect(await isLost).toBe(false)
  expect(workspace.get()).toEqual(HALL)
})

test('a damaged file loses the choice, and a failed save keeps it in memory', () => {
  startRun().workspace.offer([HALL])
  // JSON that breaks off makes the parse throw, and the store starts empty with a warning.
  writeFileSync(filePath, '{"chosen":')
  const damaged = startRun()
  expect(damaged.workspace.options()).toEqual([])
  expect(damaged.log.warn).toHaveBeenCalledWith('workspace.choice_unreadable', expect.anything())

  // filePath is a file by now, so nothing can be saved below it.
  const refused = startRun(join(filePath, 'inside-a-file'))
  refused.workspace.offer([HALL])
  expect(refused.workspace.choose(HALL.id)).toEqual(HALL)
  expect(refused.log.error).toHaveBeenCalledWith('workspace.choice_not_saved', expect.anything())
})
