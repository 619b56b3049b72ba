/*
 * Renders a whole board on which people are listed twice, and checks that two rows with one key
 * stay apart. The same steps run for the roster, production and leadership: find both rows,
 * compare their inputs, change the first, and see that the second kept its value and got no mark.
 */
import { render, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { A2uiBoardProvider } from '../../../contract/board-context'
import { BoardFetchProvider } from '../../../contract/board-fetch'
import { sampleAgencyMonth } from '../../gallery/sample-agency'
import { buildLeadershipBoardFromSource } from '../../payload/build-board-from-source'
import { A2uiLeadershipBoard } from '../page/a2ui-leadership-board'

const MONTH = '2026-03'

/** A board that can be changed, whose sheet has each of these people on two lines. */
function showEverybodyTwice() {
  // Each copy comes right after its original, with one figure set to 1. That 1 shows later that
  // the second row draws its own line.
  const sheet = sampleAgencyMonth(MONTH)
  const input = {
    ...sheet,
    roster: sheet.roster.flatMap((row) => [row, { ...row, salaryPerMonth: 1 }]),
    production: sheet.production.flatMap((row) => [row, { ...row, capacityHours: 1 }]),
    leadership: sheet.leadership.flatMap((row) => [row, { ...row, hourlyRate: 1 }]),
  }
  // Starts without overrides, so a mark found at the end comes from the edit in the test.
  const source = { current: { month: MONTH, input, overrides: [] }, previous: null, notices: [] }
  const data = {
    board: buildLeadershipBoardFromSource(source),
    viewerMayEdit: true,
    editing: { ...source, dashboardId: 'd', spreadsheetId: 's' },
  }
  // The fetch never settles, so what appears after the edit doesn't wait for an answer.
  const { container } = render(
    <BoardFetchProvider value={() => new Promise(() => {})}>
      <A2uiBoardProvider value={{ dashboardId: 'd', canEdit: true, selectedWeekStart: '2026-03-09' }}>
        <A2uiLeadershipBoard title="Leadership" tag={null} data={data} />
      </A2uiBoardProvider>
    </BoardFetchProvider>,
  )
  return container
}

test.each([
  ['data-roster', /salary per month/],
  ['data-production-key', /capacity/i],
  ['data-leadership', /hourly rate/],
])('two rows of one person (%s) show their own lines, and only the first one can be changed', async (row, label) => {
  const board = showEverybodyTwice()
  // Compared in code rather than in the selector, so a key with quotes needs no escaping.
  const key = board.querySelector(`[${row}]`)?.getAttribute(row)
  const rows = [...board.querySelectorAll<HTMLElement>(`[${row}]`)].filter((of) => of.getAttribute(row) === key)
  const [first, second] = rows.map((of) => within(of).getByLabelText<HTMLInputElement>(label))
  if (!first || !second) throw new Error('They aren’t there.')
  expect([second.value, second.readOnly, first.readOnly]).toEqual(['1', true, false])
  await userEvent.clear(first)
  await userEvent.type(first, '77{Enter}')
  expect([first.value, second.value]).toEqual(['77', '1'])
  expect(rows.map((of) => within(of).queryAllByRole('img', { name: /^Changed/ }).length)).toEqual([1, 0])
})
