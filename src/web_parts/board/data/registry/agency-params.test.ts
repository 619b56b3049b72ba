/*
 * Checks what is reported for the params of three agency sources, by running whole sets of params
 * through sourceParamsIssues with schema checks on. The first table compares full messages, where
 * an empty list means that the params are accepted. The second compares only the path of the
 * refused param, so the wording of those messages can change freely.
 */
import { expect, test } from 'vitest'
import { sourceParamsIssues } from '../../spec/profile/source-params-issues'

const BOARD = 'agency.leadership_board'
const BUDGET = 'agency.zelnor_budget'
const ROSTER = 'agency.zelnor_budget_roster'
const sheet = { spreadsheet_id: ' sheet-1 ' }
const names = (count: number) => Array.from({ length: count }, (_, at) => `Person ${at}`)
const roster = (...excluded_people: readonly string[]) => ({ ...sheet, table: 'roster', excluded_people })

/** What the author of a board is told, as "path: message". */
function told(source: string, params: Readonly<Record<string, unknown>>): string[] {
  // An issue with the params as a whole has an empty path, so its text starts with ": ", as for
  // the unrecognized key "limit".
  return sourceParamsIssues(source, params, { validateSchema: true }).map(({ path, message }) => {
    return `${path.join('.')}: ${message.replace(`invalid params for source "${source}" — `, '')}`
  })
}

// Order counts in the expected lists. With capacity_app, spreadsheet_id is reported before month
// although the params name month first, since the schema walks its own list.
test.each<[string, Readonly<Record<string, unknown>>, readonly string[]]>([
  [BOARD, {}, ['spreadsheet_id: spreadsheet_id is required without zelnor_spreadsheet_id']],
  [BOARD, { zelnor_spreadsheet_id: 'b' }, []],
  [BOARD, { ...sheet, zelnor_spreadsheet_id: 'b', zelnor_basis_note: 'Before bonuses.' }, []],
  [
    BOARD,
    { ...sheet, zelnor_basis_note: 'Before bonuses.' },
    ['zelnor_basis_note: zelnor_basis_note needs zelnor_spreadsheet_id'],
  ],
  [BOARD, { capacity_app: true }, []],
  [
    BOARD,
    { capacity_app: true, month: '2026-09', ...sheet },
    ['spreadsheet_id: spreadsheet_id cannot be set with capacity_app', 'month: month cannot be set with capacity_app'],
  ],
  [BOARD, { ...sheet, month: '2026-09' }, []],
  [BOARD, { ...sheet, month: '2026-9' }, ['month: month is YYYY-MM, like 2026-09']],
  [BOARD, { ...sheet, month: '2026-13' }, ['month: month is YYYY-MM, like 2026-09']],
  [BUDGET, { ...sheet, table: 'monthly' }, []],
  [BUDGET, { ...sheet, table: 'monthly', limit: 5 }, [': Unrecognized key: "limit"']],
  [ROSTER, roster('Élise', '007'), []],
])('%s takes %j or says what is wrong', (source, params, issues) => {
  expect(told(source, params)).toEqual(issues)
})

// The long values sit one past their limits: 121 characters against 120, and 51 names against 50.
// A bad name is reported at its index, a list that is too long at the list itself.
test.each<[string, Readonly<Record<string, unknown>>, string]>([
  [BOARD, { ...sheet, capacity_app: false }, 'capacity_app'],
  [BOARD, { spreadsheet_id: '  ' }, 'spreadsheet_id'],
  [BOARD, { spreadsheet_id: 'x'.repeat(121) }, 'spreadsheet_id'],
  [BUDGET, sheet, 'table'],
  [BUDGET, { ...sheet, table: 'roster' }, 'table'],
  [ROSTER, roster('--'), 'excluded_people.0'],
  [ROSTER, roster(...names(51)), 'excluded_people'],
])('%s refuses %j on the path of the param', (source, params, path) => {
  // Comparing with a list of one path also fails the test when a second issue turns up.
  expect(told(source, params).map((issue) => issue.split(':')[0])).toEqual([path])
})
