/*
 * Tests the notes panel as its user meets it: the real hook and requests run, and only the fetch
 * function is replaced. That function answers by method, address or a status changed between
 * steps. To move to another week or dashboard, a test rerenders the same tree, which shows what
 * the panel keeps and what it drops.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { A2uiBoardProvider, type A2uiBoardValue } from '../../contract/board-context'
import { type BoardFetch, BoardFetchProvider } from '../../contract/board-fetch'
import { A2UI_NOTES_BOARD_GONE, A2UI_NOTES_LOAD_FAILED } from './note-copy'
import { A2uiNotesPanel } from './notes-panel'

const MONDAY = '2026-03-02'
const NEXT_MONDAY = '2026-03-09'

/**
 * Returns a function that rerenders in place. A fresh render would start with new state, and the
 * draft could not outlive the change of week. `more` is spread last, so it can override the
 * defaults.
 */
function show(fetch: BoardFetch, more: Partial<A2uiBoardValue> = {}) {
  const board = (selectedWeekStart: string, dashboardId = 'd1') => (
    <BoardFetchProvider value={fetch}>
      <A2uiBoardProvider value={{ dashboardId, canEdit: true, selectedWeekStart, ...more }}>
        <A2uiNotesPanel id="notes" title="Notes" />
      </A2uiBoardProvider>
    </BoardFetchProvider>
  )
  const { rerender } = render(board(MONDAY))
  return (week: string, dashboardId?: string) => rerender(board(week, dashboardId))
}

/**
 * Builds a new Response for each call, since a body can be read only once.
 */
const answer = (status: number, body: object = {}) => Promise.resolve(new Response(JSON.stringify(body), { status }))
const saveButton = () => screen.getByRole('button', { name: 'Save' })

test('a draft outlives another week, and is saved when asked to', async () => {
  const saved = vi.fn()
  const showWeek = show((address, init) => {
    if (init?.method === 'PUT') saved(JSON.parse(String(init.body)))
    // A read has its week in the address. A save has it in the body, so it gets a null note here,
    // and only its status counts.
    return answer(200, { note: address.includes(MONDAY) ? { body: 'Monday' } : null })
  })
  await userEvent.type(await screen.findByRole('textbox', { name: /Mar 2/ }), '!')
  showWeek(NEXT_MONDAY)
  expect((await screen.findByRole<HTMLTextAreaElement>('textbox', { name: /Mar 9/ })).value).toBe('')
  // Monday's draft is still unsaved, but this week has no changes of its own.
  expect(saveButton().ariaDisabled).toBe('true')
  showWeek(MONDAY)
  await userEvent.click(saveButton())
  await screen.findByText('Saved')
  // Exactly one call: changing the week saved nothing by itself, and the text went to Monday.
  expect(saved.mock.calls).toEqual([[{ panelKey: 'notes', weekStart: MONDAY, body: 'Monday!' }]])
  await userEvent.type(screen.getByRole('textbox'), '?')
  expect(screen.queryByText('Saved')).toBeNull()
})

test('a read that fails is tried again, and a failed save keeps the text', async () => {
  // Read anew at each request, so changing it decides how the next one ends.
  let status = 500
  show(() => answer(status))
  await screen.findByText(A2UI_NOTES_LOAD_FAILED)
  status = 200
  await userEvent.click(screen.getByRole('button', { name: 'Try again' }))
  await userEvent.type(await screen.findByRole('textbox'), 'Kept')
  status = 502
  await userEvent.click(saveButton())
  await screen.findByText(/may not have been saved/, { selector: '[role=alert].text-destructive' })
  expect(screen.getByRole<HTMLTextAreaElement>('textbox').value).toBe('Kept')
})

test('a dashboard that is gone makes its notes read-only, and no other’s', async () => {
  const reportRefusal = vi.fn()
  // The read's empty object counts as a week without a note, so the editor opens and only the save
  // meets the 404.
  const showWeek = show((_, init) => answer(init?.method === 'PUT' ? 404 : 200), { reportRefusal })
  await userEvent.type(await screen.findByRole('textbox'), 'Late')
  await userEvent.click(saveButton())
  await screen.findByText(A2UI_NOTES_BOARD_GONE, { selector: '.text-destructive' })
  expect(reportRefusal).toHaveBeenCalledWith('gone')
  expect(screen.queryByRole('textbox')).toBeNull()
  // The refusal belongs to d1, so the same mounted panel can be edited again for d2.
  showWeek(MONDAY, 'd2')
  await screen.findByRole('textbox')
})
