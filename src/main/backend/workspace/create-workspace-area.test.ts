/*
 * Checks how the workspace area turns the stored choice into a state for pages, and when it asks
 * the server for the list. The store is a real one kept in memory, while send is a stub with one
 * fixed answer.
 */
import { expect, test, vi } from 'vitest'
import { fakeLog } from '../../../../tests/fake-system'
import { createWorkspaceArea } from './create-workspace-area'
import { createWorkspaceChoice } from './create-workspace-choice'

const HALL = { id: 'hall', name: 'Hall' }
const SCHOOL = { id: 'school', name: 'School' }

test('a workspace that is open to the person again isn’t shown as closed, but they are still asked to choose', async () => {
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  const workspace = createWorkspaceChoice({ filePath: null, log })
  workspace.offer([HALL, SCHOOL])
  workspace.choose(HALL.id)
  workspace.lose(HALL.id)
  const body = { workspaces: [HALL, SCHOOL] }
  // The refusal is what refresh hopes for: its body carries the list of workspaces.
  const refused = { kind: 'refused', status: 422, code: 'workspace_required', retryAfterMs: null, body } as const
  const area = createWorkspaceArea({ workspace, vemra: { send: async () => refused }, log })
  expect(area.getState()).toEqual({ status: 'ready', chosen: null, options: [SCHOOL], lost: HALL })

  area.setActive(true)
  await vi.waitFor(() => expect(area.getState()).toEqual({ status: 'ready', chosen: null, options: [HALL, SCHOOL] }))
  // The store keeps the loss, though the state leaves it out now that HALL is an option again.
  expect(workspace.lost()).toEqual(HALL)
})

test('only a sign-in reads the workspaces, however often its state is published', () => {
  const workspace = createWorkspaceChoice({ filePath: null, log: fakeLog() })
  const send = vi.fn(async () => ({ kind: 'unreachable' }) as const)
  const area = createWorkspaceArea({ workspace, vemra: { send }, log: fakeLog() })
  // The second true changes nothing and is passed over, so the first and the last value send one
  // request each.
  for (const signedIn of [true, true, false, true]) area.setActive(signedIn)
  expect(send).toHaveBeenCalledTimes(2)
})
