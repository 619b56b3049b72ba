/*
 * Types in Name, presses New, performs one act per row, and checks whether the function that
 * `watchPerson` returned for that press says the person has gone on. The counter in `watchPerson`
 * lasts across rows, which does no harm because each watcher only compares with the count at its
 * own press.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test } from 'vitest'
import { watchPerson } from './watch-person'

const button = (name: string) => screen.getByRole('button', { name })
const field = (name: string) => screen.getByRole('textbox', { name })

test.each<[string, boolean, () => unknown]>([
  ['nothing is done', false, () => {}],
  ['the same button is pressed again', false, () => userEvent.click(button('New'))],
  [
    'the button is disabled, and so loses the focus',
    false,
    () => Object.assign(button('New'), { disabled: true }).blur(),
  ],
  ['the window comes to the front again', false, () => fireEvent.focusIn(button('New'))],
  ['something else is pressed', true, () => userEvent.click(button('Other'))],
  ['a field gets the focus', true, () => field('Search').focus()],
  ['text is typed where the focus was', true, () => fireEvent.input(field('Name'))],
])('after a press, when %s, the person has gone on: %s', async (_, expected, act) => {
  let hasGoneOn = () => false
  render(
    <>
      <input aria-label="Name" />
      <button type="button" onClick={() => (hasGoneOn = watchPerson())}>
        New
      </button>
      <button type="button">Other</button>
      <input aria-label="Search" />
    </>,
  )
  await userEvent.type(field('Name'), 'Hall')
  await userEvent.click(button('New'))
  // Pressing New again replaces `hasGoneOn` with a newer watcher, which would start from the
  // present count and answer false whatever had been counted before. The first one is kept, so
  // that row tests the right press.
  const first = hasGoneOn
  await act()
  expect(first()).toBe(expected)
})
