/*
 * Tests how the app shell places an area's list, in the sidebar column or in the main content, and
 * where the focus goes when the column is hidden. The shell helper builds the same tree for any
 * area, so rendering it again with another one acts as navigation. Column state is kept in
 * localStorage, so each test starts from an empty one.
 */
import { fireEvent, render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../tests/fake-bridge'
import { InAreaColumn } from '../shared/layout/area-column'
import type { AreaId } from '../shared/navigation/areas'
import { AppShell } from './app-shell'

const ADA = { id: 'ada', name: 'Ada Byron', email: 'ada@example.com' }

beforeEach(() => {
  localStorage.clear()
  fakeBridge()
  // Answers every media query with no match. The EventTarget provides the listener methods that a
  // real result has.
  vi.stubGlobal('matchMedia', () => Object.assign(new EventTarget(), { matches: false }))
})

/**
 * The list's text carries the area's name, so a test can tell whose list it found. The input
 * stands for a text on the page.
 */
const shell = (area: AreaId) => (
  <AppShell user={ADA} area={area} onNavigate={() => {}} recording={false} paused={false}>
    <InAreaColumn top={<button type="button">New</button>}>{area} list</InAreaColumn>
    <input />
  </AppShell>
)

test("an area's list follows its column, and each area hides its own", async () => {
  const user = userEvent.setup()
  const { rerender } = render(shell('calls'))
  // A function, so that each use looks at the current page; it gives null when the column is gone.
  const column = () => screen.queryByRole('complementary')
  const page = within(screen.getByRole('main'))
  expect(column()?.textContent).toContain('calls list')
  // getByRole throws when nothing is found, so the call is itself the check. The same goes for the
  // bare getByText below.
  within(screen.getByRole('complementary')).getByRole('button', { name: 'New' })

  await user.click(screen.getByRole('button', { name: 'Hide sidebar' }))
  expect(column()).toBeNull()
  page.getByText('calls list')

  rerender(shell('tasks'))
  // Hiding the column under calls leaves it showing under tasks.
  expect(column()?.textContent).toContain('tasks list')
  // fireEvent returns false if a handler prevented the default, so true means that the shortcut
  // left the key alone. The code is Backslash each time; only the key differs.
  const pressControl = (key: object) => fireEvent.keyDown(document.body, { ctrlKey: true, code: 'Backslash', ...key })
  expect(pressControl({ key: ',' })).toBe(true) // "Settings" on a Turkish keyboard.
  // The second event is the repeat of a held key. If it toggled too, the column would be back and
  // the next check would fail.
  for (const repeat of [false, true]) pressControl({ key: '\\', repeat })
  expect(column()).toBeNull()
  expect(page.queryByText('tasks list')).toBeNull() // It has no views for the bar.
  // No text had the focus here, so it moves to the button that brings the sidebar back.
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Show sidebar' }))
})

test("chat's column shrinks to a strip with its list, and opens from there", async () => {
  // Stored before rendering, so the shell starts with the strip.
  localStorage.setItem('vemra.column.strip.v1', '1')
  render(shell('chat'))
  const column = screen.getByRole('complementary')
  expect(column.textContent).toContain('chat list')
  expect(screen.getByRole('separator').getAttribute('aria-valuetext')).toBe('Collapsed')
  await userEvent.click(screen.getByRole('button', { name: 'Show sidebar' }))
  expect(screen.getByRole('separator').getAttribute('aria-valuetext')).toBe('272 pixels')
  // Opening removes the entry instead of storing another value.
  expect(localStorage.getItem('vemra.column.strip.v1')).toBeNull()
})

test('hiding the sidebar leaves the focus in a text', () => {
  render(shell('calls'))
  const field = screen.getByRole('textbox')
  field.focus()
  // Sent from the field itself, so the shortcut has to work while someone is typing, without
  // taking the focus away.
  fireEvent.keyDown(field, { ctrlKey: true, key: '\\' })
  screen.getByRole('button', { name: 'Show sidebar' })
  expect(document.activeElement).toBe(field)
})

test('the focus starts in the main content', () => {
  render(shell('calls'))
  expect(document.activeElement).toBe(screen.getByRole('main'))
})
