/*
 * Runs the link form and the daily report setting inside a board context, with a mocked fetch in
 * place of the server. The tests type and click as a user would, then check the requests that went
 * out and what is on the screen. They cover linking and clearing, the answers that end in an
 * alert, and boards that can't be edited.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { type ReactNode, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { A2uiBoardProvider, type A2uiBoardValue, type BoardRefusal } from '../../contract/board-context'
import { type BoardFetch, BoardFetchProvider } from '../../contract/board-fetch'
import { DailyReportSheetSetting } from './daily-report-sheet-setting'
import { SheetLinkForm } from './sheet-link-form'

type BoardProps = Partial<A2uiBoardValue> & { readonly send: BoardFetch; readonly children: ReactNode }

/**
 * Holds the refusal in state, so that one reported by the hook comes back through the context and
 * redraws the form. `board` is spread last and overrides the defaults.
 */
function Board({ send, children, ...board }: BoardProps) {
  const [refusal, reportRefusal] = useState<BoardRefusal | null>(null)
  const value = { dashboardId: 'a/b', canEdit: true, selectedWeekStart: '2026-03-02', refusal, reportRefusal, ...board }
  return (
    <BoardFetchProvider value={send}>
      <A2uiBoardProvider value={value}>{children}</A2uiBoardProvider>
    </BoardFetchProvider>
  )
}

/**
 * Makes a new Response for each call, since a body can be read just once.
 */
const answering = (status: number, body: object = {}) =>
  vi.fn<BoardFetch>(async () => new Response(JSON.stringify(body), { status }))
const bodiesOf = (send: ReturnType<typeof answering>) =>
  send.mock.calls.map(([, init]) => JSON.parse(String(init?.body)))

test('a daily report is linked by keyboard, and cleared', async () => {
  const send = answering(200)
  const show = (sheetId: string | null) => (
    <Board send={send}>
      <DailyReportSheetSetting sheetId={sheetId} drawn={sheetId} />
    </Board>
  )
  const { rerender } = render(show(null))
  await userEvent.click(screen.getByRole('button', { name: 'Link a daily report sheet' }))
  expect(screen.getByRole('textbox')).toBe(document.activeElement)
  // A lone space counts as blank, so the submit ends before a request is made.
  await userEvent.keyboard(' {Enter}')
  expect(send).not.toHaveBeenCalled()
  await userEvent.keyboard('https://docs.google.com/spreadsheets/d/x {Enter}')
  // `getByRole` throws while several buttons match, so this waits until a single button is left
  // and has the focus.
  await waitFor(() => expect(screen.getByRole('button')).toBe(document.activeElement))
  // The mocked server sends no new payload, so the linked sheet is handed in by hand.
  rerender(show('x'))
  await userEvent.click(screen.getByRole('button', { name: 'Remove' }))
  expect(bodiesOf(send)).toEqual([
    { sheetLink: 'https://docs.google.com/spreadsheets/d/x', target: 'daily-revenue' },
    { sheetLink: null, target: 'daily-revenue' },
  ])
  // The slash in the id "a/b" has to arrive as %2F, or it would split the path.
  expect(send.mock.calls[0]?.[0]).toBe('/api/dashboards/a%2Fb/pod-economics-sheet')
})

// 403 and 404 are refusals and replace the form. The other two are errors inside it, so the typed
// link stays for another try. The 422 brings its own sentence, and the 500 has none and falls back
// to the general one.
test.each([
  { status: 403, shown: 'You can no longer change this board.', keepsForm: false },
  { status: 404, shown: 'This board is no longer available.', keepsForm: false },
  { status: 422, body: { userMessage: 'No such tab.' }, shown: 'No such tab.', keepsForm: true },
  { status: 500, shown: /may not have been saved/, keepsForm: true },
])('an answer of $status shows "$shown"', async ({ status, body, shown, keepsForm }) => {
  render(
    <Board send={answering(status, body)}>
      <SheetLinkForm variant="first" drawn={null} />
    </Board>,
  )
  await userEvent.type(screen.getByRole('textbox'), 'https://a.example/{Enter}')
  expect((await screen.findByRole('alert')).textContent).toMatch(shown)
  expect(screen.queryByDisplayValue('https://a.example/') !== null).toBe(keepsForm)
})

// Either condition alone makes `allowed` false: no right to edit, or no board id to save to.
test.each([{ canEdit: false }, { dashboardId: null }])('only the link is shown with %o', (board) => {
  render(
    <Board send={answering(200)} {...board}>
      <SheetLinkForm variant="first" drawn={null} />
      <DailyReportSheetSetting sheetId="x" drawn={null} />
    </Board>,
  )
  expect(screen.queryByRole('textbox')).toBeNull()
  expect(screen.queryByRole('button')).toBeNull()
  expect(screen.getByRole('link').getAttribute('href')).toBe('https://docs.google.com/spreadsheets/d/x/edit')
})
