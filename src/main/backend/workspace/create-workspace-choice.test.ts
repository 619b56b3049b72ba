import { existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createWorkspaceChoice } from './create-workspace-choice'

const HALL = { id: 'hall', name: 'Hall' }
const SCHOOL = { id: 'school', name: 'School' }

let folder: string
let filePath: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'vemra-workspace-'))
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
  expect(() => workspace.choose(SCHOOL.id)).toThrow('That workspace was not offered')
  workspace.clear() // Nothing is there to remove.
  expect(log.warn).not.toHaveBeenCalled()
  expect(log.error).not.toHaveBeenCalled()
})

test.each([
  { name: 'still listed', offered: [HALL, SCHOOL], chosen: HALL },
  { name: 'renamed', offered: [{ id: 'hall', name: 'Great Hall' }], chosen: { id: 'hall', name: 'Great Hall' } },
  { name: 'gone', offered: [SCHOOL], chosen: null },
])('a fresh offer in which the chosen workspace is $name', ({ offered, chosen }) => {
  const { workspace } = startRun()
  workspace.offer([HALL])
  workspace.choose(HALL.id)
  const listener = vi.fn()
  workspace.onChanged(listener)
  workspace.offer(offered)
  expect(listener.mock.calls).toEqual([[{ chosen, options: offered }]])
})

test('a damaged file loses the choice, and a failed save keeps it in memory', () => {
  startRun().workspace.offer([HALL])
  writeFileSync(filePath, '{"chosen":')
  const damaged = startRun()
  expect(damaged.workspace.options()).toEqual([])
  expect(damaged.log.warn).toHaveBeenCalledWith('workspace.choice_unreadable', expect.anything())

  const refused = startRun(join(filePath, 'inside-a-file'))
  refused.workspace.offer([HALL])
  expect(refused.workspace.choose(HALL.id)).toEqual(HALL)
  expect(refused.log.error).toHaveBeenCalledWith('workspace.choice_not_saved', expect.anything())
})
