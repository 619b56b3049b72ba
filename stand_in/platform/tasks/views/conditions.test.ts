/*
 * Starts one platform for the whole file and sends each filter condition to the list and to the
 * board, as the same person and in the same place. Both views must give the same number of tasks.
 * A row names its field by label, and the key is looked up in an unfiltered list's answer first.
 */
import { afterAll, assert, beforeAll, expect, test } from 'vitest'
import type { FilterCondition } from '../../../../src/bridge/tasks/task-filter'
import { PEOPLE } from '../../company/people'
import { type Platform, startPlatform } from '../../start-platform'
import { placeNamed, tasksFor } from '../tasks-for'

let platform: Platform
beforeAll(async () => {
  platform = await startPlatform({ plain: true })
})
afterAll(() => platform.stop())

// ' BALCONY' has a space and capitals because text matching trims and ignores case. The estimate
// is 12 hours in milliseconds, the unit in which tasks store it.
test.each<[label: string, op: string, value: FilterCondition['value'], count: number]>([
  ['Task name', 'contains', ' BALCONY', 2],
  ['Status', 'none_of', ['open', 'in_progress'], 3],
  ['Assignee', 'any_of', ['none', PEOPLE.maren.id], 4],
  ['Due date', 'is', 'overdue', 1],
  ['Due date', 'before', '2999-01-01', 11],
  ['Estimate', 'gt', 12 * 3_600_000, 2],
  ['Image', 'set', null, 3],
  ['Areas', 'any_of', ['balcony'], 2],
  ['Budget', 'lt', 3000, 1],
  ['Approved', 'unchecked', null, 11],
])('the list and the board filter by %s %s', async (label, op, value, count) => {
  const tasks = tasksFor(platform, PEOPLE.maren)
  const { scope } = placeNamed(platform, 'Main hall')
  const plain = await tasks.view({ view: 'list', ...scope })
  assert(plain.status === 'ok' && plain.data.view === 'list')
  const field = plain.data.filter.fields.find((offered) => offered.label === label)?.key ?? ''
  const conditions = [{ field, op, value }]

  const list = await tasks.view({ view: 'list', ...scope, conditions })
  const board = await tasks.view({ view: 'board', ...scope, conditions })
  assert(list.status === 'ok' && list.data.view === 'list' && board.status === 'ok' && board.data.view === 'board')
  expect(list.data.sections[0]?.tasks).toHaveLength(count)
  // The board spreads its matches over status columns, so they are joined before counting. A count
  // holds only while the matches fit on a first page.
  expect(board.data.columns.flatMap((column) => column.tasks)).toHaveLength(count)
})
