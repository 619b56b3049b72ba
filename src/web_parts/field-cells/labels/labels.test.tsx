/*
 * Drives FieldCell as a user would, with and without the row display, then checks the overflow
 * plan and finalize directly. Host plays the owner of the value: a save is pushed onto saves and
 * stays open until answer settles it, so a test can act while a write is pending. A saved value is
 * handed back through the props, a refused one isn't. The saves array is shared by the tests and
 * emptied before each.
 */
import { act, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import type { FieldOption } from '../../../bridge/tasks/field-config'
import { jsonResponse } from '../../../renderer/shared/web/web-response'
import { FieldCell, type FieldCellProps } from '../field-cell'
import { FieldOptionsFetch } from './field-option-writes'
import { planLabelChipOverflow } from './label-chip-overflow'
import { finalize } from './label-manager-modal'

const OPTIONS: readonly FieldOption[] = [
  { value: 'a', label: 'Alpha' },
  { value: 'b', label: 'Beta' },
]
const FIELD = { id: 'f', name: 'Tags', type: 'labels', config: { options: OPTIONS } }

/** Saves wait until the test answers them. */
const saves: { next: unknown; answer: (isSaved: boolean) => void }[] = []
beforeEach(() => void saves.splice(0))

function Host({ initial, ...props }: { initial: unknown } & Partial<FieldCellProps>) {
  const [value, setValue] = useState(initial)
  async function save(next: unknown) {
    const isSaved = await new Promise<boolean>((answer) => saves.push({ next, answer }))
    if (isSaved) setValue(next)
    return isSaved
  }
  return <FieldCell compact field={FIELD} value={value} onChange={save} {...props} />
}

/**
 * Settles the newest save, inside act so that the re-render is done before the test goes on.
 */
const answer = (isSaved: boolean) => act(async () => saves.at(-1)?.answer(isSaved))
const created = async (label: string) => ({ value: label.toLowerCase(), label })

test('chips wait for a save, and an added tag joins the newest selection', async () => {
  render(<Host initial={['a']} onCreateOption={created} />)
  await userEvent.click(screen.getByRole('button', { name: 'Beta' }))
  // Beta is still being saved, so this click is ignored and no second save appears.
  await userEvent.click(screen.getByRole('button', { name: 'Alpha' }))
  expect(saves.map(({ next }) => next)).toEqual([['a', 'b']])
  await userEvent.type(screen.getByRole('textbox'), 'Gamma{Enter}')
  await answer(true)
  // The first Enter fell into the pending save and left Gamma in the box; this one submits it.
  await userEvent.keyboard('{Enter}')
  expect(saves[1]?.next).toEqual(['a', 'b', 'gamma'])
  await answer(true)
  expect(screen.getByRole('button', { name: 'Gamma', pressed: true })).toBeDefined()
  expect(screen.getByRole<HTMLInputElement>('textbox').value).toBe('')
})

test('a tag whose option was deleted doesn’t keep the others from being changed', async () => {
  // Switching Beta on sends the kept tags plus b, without the value that has no option.
  render(<Host initial={['deleted', 'a']} />)
  await userEvent.click(screen.getByRole('button', { name: 'Beta' }))
  expect(saves.map(({ next }) => next)).toEqual([['a', 'b']])
})

test('a tag that couldn’t be added leaves its name in the box', async () => {
  const refuse = async () => Promise.reject(new Error('Not here.'))
  render(<Host initial={null} onCreateOption={refuse} />)
  const box = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.type(box, 'Gamma{Enter}')
  expect([box.value, screen.getByRole('alert').textContent]).toEqual(['Gamma', 'Not here.'])
  await userEvent.keyboard('{Escape}')
  // Matches Beta despite the lower case, so the refusing create isn't called and b is selected.
  await userEvent.type(box, 'beta{Enter}')
  expect(saves.map(({ next }) => next)).toEqual([['b']])
})

test('a created tag that isn’t on the task keeps its message until it is selected', async () => {
  render(<Host initial={null} display="row" onCreateOption={created} />)
  await userEvent.click(screen.getByRole('button', { name: 'Edit Tags' }))
  await userEvent.keyboard('Gamma{Enter}')
  // Gamma now exists as an option, but its selection was refused.
  await answer(false)
  await userEvent.clear(screen.getByRole('textbox'))
  await userEvent.keyboard('Delta{Enter}')
  await answer(true)
  expect(screen.getByRole('alert').textContent).toContain('“Gamma” was created')
  await userEvent.click(screen.getByRole('option', { name: 'Gamma' }))
  expect(saves.at(-1)?.next).toEqual(['delta', 'gamma'])
  await answer(true)
  expect(screen.queryByRole('alert')).toBeNull()
})

test('a new name is saved when the chip’s editor is closed, but not by Escape, and a colour follows it', async () => {
  const fetch = vi.fn(async (_path: string, { body }: RequestInit) =>
    jsonResponse(200, { field: { config: JSON.parse(String(body)).config } }),
  )
  render(
    <FieldOptionsFetch value={fetch}>
      <Host initial={['a']} display="row" />
    </FieldOptionsFetch>,
  )
  const open = () => userEvent.click(screen.getByTestId('labels-list-chip-a'))
  await open()
  await userEvent.keyboard('X{Escape}')
  expect(fetch).not.toHaveBeenCalled()
  await open()
  await userEvent.keyboard('X')
  await userEvent.click(screen.getByRole('radio', { name: 'Red' }))
  await userEvent.keyboard('{Escape}')
  await open()
  await userEvent.type(screen.getByRole('textbox', { name: 'Tag name' }), 'Y')
  await userEvent.click(document.body)
  const labels = fetch.mock.calls.map(([, { body }]) => JSON.parse(String(body)).config.options[0])
  // Two requests carry AlphaX, one for the name and one for the colour. The click outside sends
  // AlphaXY, still with the colour chosen before.
  expect(labels.map(({ label }) => label)).toEqual(['AlphaX', 'AlphaX', 'AlphaXY'])
  expect(labels[2]).toMatchObject({ value: 'a', color: '#b42318' })
})

// Two chips of 50 px need 104 px, so 4 px lie between them; at 103 one is hidden. A width of 0
// hides none, and at 20 px one chip still shows. In the row with 150, 50 + 4 + 150 exceeds 200,
// and the narrow third chip doesn't move up in its place.
test.each([
  [0, [50, 50], 0, 2],
  [104, [50, 50], 0, 2],
  [103, [50, 50], 0, 1],
  [104, [50, 50], 20, 1],
  [20, [50, 50, 50], 0, 1],
  [200, [50, 150, 10], 0, 1],
  [200, [], 20, 0],
])(
  'on a line of %d px, of the chips %j with %d px for the add button, %d show',
  (containerWidth, chipWidths, addWidth, visibleCount) => {
    expect(planLabelChipOverflow({ containerWidth, chipWidths, addWidth })).toEqual({
      visibleCount,
      overflowCount: chipWidths.length - visibleCount,
    })
  },
)

test('new tags get values of their own, and nameless ones are left out', () => {
  const row = (value: string | null, label: string) => ({ key: label, value, label, color: '' })
  // Renamed keeps big, so Big becomes big_2 and big! becomes big_3. The blank label drops its row
  // even though it has a value, and ?? leaves nothing to build a value from, which gives option.
  const rows = [row('big', 'Renamed'), row('gone', ' '), row(null, 'Big'), row(null, 'big!'), row(null, '??')]
  expect(finalize(rows).map(({ value }) => value)).toEqual(['big', 'big_2', 'big_3', 'option'])
})

test('a tag of the field keeps its stored value, however long', () => {
  // An existing value is neither cut nor rebuilt from the new label.
  const value = 'x'.repeat(80)
  expect(finalize([{ key: value, value, label: 'Renamed', color: '' }])).toMatchObject([{ value }])
})
