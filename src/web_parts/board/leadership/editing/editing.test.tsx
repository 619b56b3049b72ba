/*
 * Runs the editing hook against a small board server and checks what the leader sees, what is sent
 * and what is reported back. `openBoard` joins the two: actions go through `do`, `settled` waits
 * until the board is no longer busy, and `read` hands the hook what the server holds by then.
 * Until `read` is called, the hook works from the older payload, which is how the tests let a
 * colleague's change go unnoticed.
 */
import { act, renderHook, waitFor } from '@testing-library/react'
import type { ReactNode } from 'react'
import { expect, test, vi } from 'vitest'
import { networkFailure } from '../../../../renderer/shared/web/web-response'
import { type BoardFetch, BoardFetchProvider } from '../../contract/board-fetch'
import { A2uiLeadershipBoardEditsProvider } from '../board-edits-context'
import { createSavedBoardServer, SAMPLE_SPEC_BODY } from '../gallery/saved-board-server'
import type { OverrideTarget } from '../overrides/leadership-override'
import { useLeadershipBoardEditing } from './use-leadership-board-editing'

const MONTH = '2026-03'
const RETAINER: OverrideTarget = { entity: 'client', key: 'harbour', field: 'retainerPerMonth' }
const planned = (person: string): OverrideTarget => ({ entity: 'roster', key: person, field: 'accountsPlanned' })
const NOOR = planned('account_manager:noor haddad')
const AIKO = planned('retention_strategist:aiko mori')

/** A leader's board over the small server. `answer` stands in for the server's own answer. */
function openBoard({
  answer,
  salariesHidden = false,
}: {
  answer?: (serve: () => Response) => Response | Promise<Response> | undefined
  salariesHidden?: boolean
} = {}) {
  const server = createSavedBoardServer({ now: Date.now })
  const release = vi.fn()
  const onStored = vi.fn()
  const sent: unknown[] = []
  const send: BoardFetch = async (address, init) => {
    const body: unknown = JSON.parse(String(init?.body))
    // Recorded before any answer, so refused and lost requests count as well.
    sent.push(body)
    const serve = () => server.answer('Maren', address, body)
    // `undefined` leaves the request to the server. An `answer` that calls `serve` and returns
    // something else makes the server take a change that the board doesn't hear of.
    return answer?.(serve) ?? serve()
  }
  const edits = {
    monthReads: { specBody: SAMPLE_SPEC_BODY, controls: null },
    // Every hold gives the same mock, so its calls list what each save said on release about owing
    // a read.
    hold: () => release,
    readsSheetAgain: () => false,
  }
  const wrapper = ({ children }: { children: ReactNode }) => (
    <BoardFetchProvider value={send}>
      <A2uiLeadershipBoardEditsProvider value={edits}>{children}</A2uiLeadershipBoardEditsProvider>
    </BoardFetchProvider>
  )
  const read = () => {
    const { board, editing = null } = server.payloadOf(MONTH)
    return { board: salariesHidden ? { ...board, salariesHidden: true as const } : board, editing }
  }
  const { result, rerender } = renderHook(({ board, editing }) => useLeadershipBoardEditing(board, editing, onStored), {
    wrapper,
    initialProps: read(),
  })
  // Asked for anew on each use, because a render can replace the editor.
  const editor = () => {
    if (!result.current.editor) throw new Error('The board can’t be changed')
    return result.current.editor
  }
  return {
    ...{ server, release, onStored, sent, editor },
    board: () => result.current,
    retainer: () => result.current.view?.clients.rows[0]?.retainer.text,
    // The action's own result isn't awaited, so a test can go on while a save is still under way.
    do: (action: (on: ReturnType<typeof editor>) => unknown) => act(async () => void action(editor())),
    settled: () => waitFor(() => expect(result.current.busy).toBe(false)),
    read: () => rerender(read()),
  }
}

test('the figures follow a change at once, and the served board is drawn again after the next read', async () => {
  const board = openBoard({ salariesHidden: true })
  const before = board.board().view
  await board.do((editor) => editor.commit(RETAINER, 20_000))
  await board.settled()
  expect(board.retainer()).toBe('20,000')
  expect(board.board().view?.kpis[1]?.figure.value).toBeGreaterThan(before?.kpis[1]?.figure.value ?? 0)
  // What no builder makes comes from the served board and its source.
  expect(board.board().view).toMatchObject({ salariesHidden: true, header: { sheetRead: before?.header.sheetRead } })
  // One save means one report, with the month that it was stored in.
  expect(board.onStored.mock.calls).toEqual([[MONTH]])

  board.read()
  expect(board.board().view?.overrides).toEqual(board.server.payloadOf(MONTH).board.overrides)
})

test('a preview draws the whole board, is never saved, and ends with null', async () => {
  const board = openBoard()
  const before = board.retainer()
  await board.do((editor) => editor.preview(RETAINER, 12_345))
  // A preview makes the board busy although nothing has been sent.
  expect([board.retainer(), board.board().busy]).toEqual(['12,345', true])
  await board.do((editor) => editor.preview(RETAINER, null))
  expect([board.retainer(), board.board().busy, board.sent]).toEqual([before, false, []])
})

// The last value is whether the save owes a read on release: a refusal does, a plain server
// failure doesn't.
test.each([
  ['refused', () => Response.json({ error: 'This change is made in Vemra on the web.' }, { status: 403 }), true],
  ['failing', () => Response.json(null, { status: 500 }), false],
])('a %s save brings the old figures back', async (_name, answer, owesRead) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  const board = openBoard({ answer })
  const before = board.board().view
  await board.do((editor) => editor.commit(RETAINER, 20_000))
  await board.settled()
  expect(board.board().view).toStrictEqual(before)
  expect(board.release.mock.calls).toEqual([[owesRead]])
  expect(board.onStored).not.toHaveBeenCalled()
})

test('a colleague’s newer change asks before it is overwritten, and “mine” goes over what was described', async () => {
  const board = openBoard()
  // This notes that the cell has no change yet. Without it, the commit would take the version read
  // below as seen, and 11,000 would be overwritten without a question.
  await board.do((editor) => editor.begin(RETAINER))
  board.server.change('Noor', MONTH, { ...RETAINER, value: 11_000 })
  board.read() // Even when the board has read that change by now: the leader began before it.
  await board.do((editor) => editor.commit(RETAINER, 20_000))
  await board.settled()
  const sentence = board.editor().conflictAt(RETAINER)?.sentence
  // The time is left open, because the server runs on the real clock.
  expect(sentence).toMatch(/^Noor changed this to \$11,000 at \d\d:\d\d on /)
  expect([board.editor().announcement, board.retainer()]).toEqual([sentence, '11,000'])

  // The new save expects the version of the 11,000 that was described, so this time 20,000 goes
  // through.
  await board.do((editor) => editor.resolveConflict(RETAINER, 'mine'))
  await board.settled()
  expect([board.retainer(), board.editor().conflictAt(RETAINER)]).toEqual(['20,000', null])
})

test.each([
  ['the sheet’s value', undefined],
  ['an earlier change', 15_000],
])('after a lost answer, going back to %s needs no question', async (_name, earlier) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  // Armed just before the commit that is to be lost, and disarmed by that request, so the later
  // ones are answered normally.
  let isLost = false
  let loseAnswer = () => {}
  const board = openBoard({
    answer(serve) {
      if (!isLost) return undefined
      isLost = false
      // The server stores the 20,000, but its response is thrown away.
      serve()
      return new Promise((_, reject) => {
        loseAnswer = () => reject(networkFailure())
      })
    },
  })
  if (earlier) await board.do((editor) => editor.commit(RETAINER, earlier))
  const before = board.editor().shown(RETAINER)
  isLost = true
  await board.do((editor) => editor.commit(RETAINER, 20_000))
  // Made while the first save is still without an answer, so it waits in the queue and knows no
  // version for the 20,000. If the server names that value as a conflict, `takeLostAnswers` knows
  // it as the leader's own and the save is sent again.
  await board.do((editor) => editor.commit(RETAINER, before))
  loseAnswer()
  await board.settled()
  expect(board.editor().conflictAt(RETAINER)).toBeNull()
  board.read()
  expect(board.editor().shown(RETAINER)).toBe(before)
})

test('a batch waits for an answer on each of its conflicts, and then goes out as it was answered', async () => {
  const board = openBoard()
  // The board isn't read after these changes, so the copy runs into both of them.
  for (const target of [NOOR, AIKO]) board.server.change('Noor', MONTH, { ...target, value: 9 })
  await board.do((editor) => editor.copyTodayToPlanned())
  await board.settled()
  expect(board.sent).toHaveLength(1)
  await board.do((editor) => editor.resolveConflict(NOOR, 'theirs'))
  // One answer of two is only recorded; no second request goes out yet.
  expect(board.sent).toHaveLength(1)
  await board.do((editor) => editor.resolveConflict(AIKO, 'mine'))
  await board.settled()
  // 9 is the colleague's value, which "theirs" left alone, and 2 is what the copy puts there.
  expect([NOOR, AIKO].map((target) => board.editor().shown(target))).toEqual([9, 2])
  expect(board.editor().draftResetsOf(NOOR)).toBe(1)
})

test('a row that is added and removed before its turn never reaches the server', async () => {
  let answer = (_response: Response) => {}
  // Holding back the first answer keeps every later save in the queue, so the added row can still
  // be withdrawn before it is sent.
  const first = new Promise<Response>((resolve) => {
    answer = resolve
  })
  const board = openBoard({ answer: () => first })
  await board.do((editor) => editor.commit(RETAINER, 20_000))
  await board.do((editor) => editor.addClient())
  const added = board.board().view?.clients.rows.at(-1)
  expect(added?.name).toBe('New client')
  await board.do((editor) => editor.removeRow('client', added?.clientId ?? ''))
  expect(board.board().view?.clients.rows).toHaveLength(3)
  // A success whose body can't be read: the save counts as landed, so 20,000 stays on the board.
  answer(new Response('<html>'))
  await board.settled()
  // The one request is the retainer's; neither the row nor its removal was sent.
  expect([board.sent.length, board.retainer()]).toEqual([1, '20,000'])
})
