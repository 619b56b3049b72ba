/*
 * Tests the rules of places apart from the page: how stored text is read, which tabs a place has,
 * how changes are saved for each person, and which place is shown when the stored one has moved or
 * gone. The tree cases share `TREE_FIXTURE`, so their ids and names have to match it.
 */
import { act, renderHook } from '@testing-library/react'
import { assert, expect, test } from 'vitest'
import { TREE_FIXTURE } from '../common/task-fixtures'
import { menuItems } from './all-lists-menu'
import { folderScope, listScope, placeOf, shownScope, spaceScope } from './placed-scope'
import { hasTab, readPlace, taskPlaceStorageKey, useTasksPlace } from './tasks-place'

const NOWHERE = { scope: null, tab: 'list', viewId: null, recurring: false }

// Fields are judged one by one. A list id of `../x` costs the scope, the view and `recurring`, but
// the board tab stays. An unknown tab turns into `list`, and a `recurring` of 1 counts as false.
test.each<[string | null, object]>([
  [null, NOWHERE],
  ['null', NOWHERE],
  ['42', NOWHERE],
  ['{broken', NOWHERE],
  ['{"spaceId":"s","listId":"../x","tab":"board","viewId":"v","recurring":true}', { ...NOWHERE, tab: 'board' }],
  ['{"spaceId":"s","tab":"none","viewId":"v","recurring":1}', { ...NOWHERE, scope: spaceScope('s'), viewId: 'v' }],
])('the stored place %s', (text, place) => {
  expect(readPlace(text)).toEqual(place)
})

test('only a saved view shows the Table', () => {
  const list = listScope('s', 'l')
  expect([hasTab(list, 'table'), hasTab(list, 'table', 'v'), hasTab(list, 'board')]).toEqual([false, true, true])
})

// The second change has to build on the first, not on the place last rendered, or it would write
// the null scope back.
test('two changes before a render both hold, for this person alone', () => {
  const { result } = renderHook(() => useTasksPlace('ada'))
  const [, change] = result.current
  act(() => {
    change({ scope: listScope('s', 'l') })
    change({ tab: 'board' })
  })
  expect(localStorage.getItem(taskPlaceStorageKey('ada'))).toBe(
    '{"spaceId":"s","folderId":null,"listId":"l","tab":"board","viewId":null}',
  )
  expect(renderHook(() => useTasksPlace('bob')).result.current[0]).toEqual(NOWHERE)
})

test('a folder without a row is no place, but its lists are', () => {
  expect(placeOf(TREE_FIXTURE, folderScope('Projects', 'projects-own'))).toBeNull()
  expect(placeOf(TREE_FIXTURE, listScope('Projects', 'Misc'))).toMatchObject({ folder: null, list: { id: 'Misc' } })
})

// `Week` is found in another space, so only its space id changes. A list found nowhere stays as
// stored while its space is known, and an unknown space gives way to the first one.
test.each([
  ['nothing', null, spaceScope('Projects')],
  ['a list that moved to another space', listScope('Projects', 'Week'), listScope('Handbook', 'Week')],
  ['a list that is gone', listScope('Handbook', 'gone'), listScope('Handbook', 'gone')],
  ['a place of another workspace', listScope('elsewhere', 'gone'), spaceScope('Projects')],
])('the place to show when %s is stored', (_, stored, shown) => {
  expect(shownScope(TREE_FIXTURE, stored)).toEqual(shown)
})

test.each([
  [listScope('Projects', 'Rooms'), 'Rooms | All lists in Ostrava, Harbour, Museum'],
  [folderScope('Projects', 'Museum'), 'All lists in Museum, Harbour, Ostrava'],
  [listScope('Projects', 'Misc'), 'Tenders, Misc | Harbour, Ostrava, Museum'],
  [
    spaceScope('Projects'),
    'Harbour / Hall, Harbour / Seats, Ostrava / Rooms, Tenders, Misc | Harbour, Ostrava, Museum',
  ],
])('the lists menu of %o', (scope, expected) => {
  const placed = placeOf(TREE_FIXTURE, scope)
  assert(placed)
  const labels = menuItems(placed).map(({ label, ruleAbove }) => (ruleAbove ? `| ${label}` : label))
  // A rule shows as a bar: `Rooms`, `| All lists in Ostrava` joins to `Rooms, | All lists in
  // Ostrava`, and the replace drops that comma. It changes the first match only, which does for
  // one rule per menu.
  expect(labels.join(', ').replace(', |', ' |')).toBe(expected)
})
