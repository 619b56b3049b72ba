/*
 * Checks the month store with reads that stay open until a test answers them, and a clock that
 * moves only when told to. Each test opens a fresh store, then lands or fails reads by their place
 * in the order of calls. The list of months read shows which choices were served from kept months,
 * since those ask for nothing.
 */
import { expect, test, vi } from 'vitest'
import type { DrawnMonth } from '../../payload/leadership-payload'
import { createBoardMonths, shownMonthOf } from './create-board-months'

const MONTHS = ['2026-03', '2026-02', '2026-01']
/**
 * The note tells two payloads of the same month apart. Each call makes a new object, which
 * `receive` needs because it ignores the payload it already has.
 */
const payload = (month: string, note = '') => ({ board: { header: { month, months: MONTHS } }, note })

function openMonths(served: unknown = payload('2026-03')) {
  const answers: { month: string; refresh: boolean; land: (answer: DrawnMonth | null) => void; fail: () => void }[] = []
  const onSheetNotRead = vi.fn()
  let now = 0
  const months = createBoardMonths(served, {
    // The abort signal is not used here, so a read that was given up can still be answered. That
    // is how a late answer gets tested.
    read: (month, refresh) =>
      new Promise((resolve, reject) => {
        answers.push({ month, refresh, land: resolve, fail: () => reject(new Error('lost')) })
      }),
    now: () => now,
    onSheetNotRead,
  })
  // A timer runs after the promise callbacks that are already queued, so `start` has put the
  // answer in the state by the time this resolves.
  const settled = () => new Promise((resolve) => setTimeout(resolve))
  return {
    ...{ months, served, onSheetNotRead },
    reads: () => answers.map(({ month }) => month),
    shown: () => shownMonthOf(months.state().drawn),
    wait: (ms: number) => {
      now += ms
    },
    async answer(index: number, month: string, note?: string) {
      answers[index]?.land({ kind: 'board', data: payload(month, note) })
      await settled()
    },
    async fail(index: number) {
      answers[index]?.fail()
      await settled()
    },
  }
}

test('only the newest choice lands, and a month that was read is kept for a while', async () => {
  const { months, reads, shown, answer, wait } = openMonths()
  months.choose('2026-02')
  months.choose('2026-01')
  await answer(0, '2026-02')
  expect([shown(), months.state().reading]).toEqual(['2026-03', 'month'])
  await answer(1, '2026-01')
  expect([shown(), months.state().reading]).toEqual(['2026-01', null])
  months.choose('2026-03')
  months.choose('2026-01')
  expect([shown(), reads().length]).toEqual(['2026-01', 2])
  // Ten minutes is more than the 300,000 ms that a month is kept, so March needs a read although
  // it was kept from the start.
  wait(600_000)
  months.choose('2026-03')
  expect(reads()).toEqual(['2026-02', '2026-01', '2026-03'])
})

test('a month that failed is read again when it is chosen again, with all months still offered', async () => {
  const { months, reads, shown, fail, answer } = openMonths()
  months.choose('2026-02')
  await fail(0)
  expect(months.state()).toMatchObject({ drawn: { kind: 'problem', month: '2026-02' }, offered: MONTHS, reading: null })
  months.choose('2026-02')
  await answer(1, '2026-02')
  expect([shown(), reads()]).toEqual(['2026-02', ['2026-02', '2026-02']])
})

test('a stored change outdates its month and the next one, also the payload of the page', async () => {
  const { months, reads, answer } = openMonths()
  months.choose('2026-02')
  await answer(0, '2026-02')
  // Marking February drops March too, which was kept from the payload of the page, so choosing
  // March has to read it.
  months.markStored('2026-02')
  months.choose('2026-03')
  expect(reads()).toEqual(['2026-02', '2026-03'])
  // This answer may have been worked out before the next change.
  months.markStored('2026-03')
  // The count of stored changes rose while this read was open, so March is drawn but not kept, and
  // the next choice reads it again.
  await answer(1, '2026-03')
  months.choose('2026-03')
  expect(reads()).toEqual(['2026-02', '2026-03', '2026-03'])
})

test('a sheet that can’t be read again leaves the figures, and says so', async () => {
  const { months, served, onSheetNotRead, fail, answer } = openMonths()
  months.rereadSheet()
  expect(months.state().reading).toBe('sheet')
  await fail(0)
  expect(months.state()).toMatchObject({ drawn: { kind: 'board', data: served }, reading: null })
  expect(onSheetNotRead).toHaveBeenCalledOnce()
  months.rereadSheet()
  await answer(1, '2026-03', 'read again')
  expect(months.state().drawn).toMatchObject({ data: { note: 'read again' } })
})

test('a page that is read again shows its new figures, unless another month is on screen', async () => {
  const { months, shown, answer } = openMonths()
  months.receive(payload('2026-03', 'new'))
  expect(months.state().drawn).toMatchObject({ data: { note: 'new' } })
  months.choose('2026-02')
  await answer(0, '2026-02')
  months.receive(payload('2026-03', 'newer'))
  expect(shown()).toBe('2026-02')
  months.choose('2026-03')
  expect(months.state().drawn).toMatchObject({ data: { note: 'newer' } })
})

test('other controls have the chosen month read again, also one that is on its way, and the others forgotten', async () => {
  const { months, reads, served, shown, answer } = openMonths()
  months.choose('2026-02')
  months.receive(payload('2026-03', 'new'))
  await answer(0, '2026-02')
  expect(shown()).toBe('2026-02')
  months.choose('2026-01')
  // `served` is not the payload received last, so it counts as newly served. It holds March while
  // January is wanted, so January is read again at index 2, and the answer at index 1 is dropped.
  months.readWithOtherControls(served)
  await answer(1, '2026-01', 'old controls')
  expect(shown()).toBe('2026-02')
  await answer(2, '2026-01')
  months.choose('2026-02')
  expect([shown(), reads()]).toEqual(['2026-01', ['2026-02', '2026-01', '2026-01', '2026-02']])
})

test('a board that couldn’t be read at first shows once the page is read again', () => {
  const { months, shown } = openMonths({ throttled: true })
  expect(months.state().drawn.kind).toBe('problem')
  months.receive(payload('2026-03'))
  expect(shown()).toBe('2026-03')
})
