/*
 * Checks the anchored panel through real key presses and clicks on a small page, since its
 * behaviour comes from the hook, `Popover` and the overlay stack together. `openPanel` renders the
 * page and opens the panel by its button. The tests then look at whether a dialog is left and
 * where the focus is; the last one replaces `ResizeObserver` to trigger a new placement by hand.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useRef, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { ActionsMenu } from './actions-menu'
import { Drawer } from './drawer'
import { Popover } from './popover'
import { useAnchoredPanel } from './use-anchored-panel'

function Page({ locked, trapFocus }: { locked?: boolean; trapFocus?: boolean }) {
  const [open, onOpenChange] = useState(false)
  const buttonRef = useRef<HTMLButtonElement>(null)
  const panelRef = useRef<HTMLDivElement>(null)
  const { panelId, trigger } = useAnchoredPanel({ open, onOpenChange, locked, buttonRef, panelRef })
  return (
    <>
      <button type="button" ref={buttonRef} {...trigger}>
        History
      </button>
      <button type="button">Elsewhere</button>
      {open && (
        <Popover id={panelId} label="History" {...{ panelRef, buttonRef, trapFocus }}>
          <p>Yesterday</p>
          <ActionsMenu label="More" icon="…" items={[{ label: 'Rename', icon: '', onSelect: () => {} }]} />
        </Popover>
      )}
    </>
  )
}

async function openPanel(props: Parameters<typeof Page>[0] = {}) {
  const user = userEvent.setup()
  render(<Page {...props} />)
  await user.click(screen.getByText('History'))
  expect(document.activeElement).toBe(screen.getByRole('dialog'))
  return user
}
const isOpen = () => screen.queryByRole('dialog') !== null
/**
 * The menu's button contains only its icon, so it reads as '…' here, although its accessible name
 * is “More”.
 */
const focused = () => document.activeElement?.textContent

test('Escape returns the focus to the button; a click elsewhere leaves it where it was clicked', async () => {
  const user = await openPanel()
  await user.keyboard('{Escape}')
  expect([isOpen(), focused()]).toEqual([false, 'History'])
  // Enter reopens the panel only because Escape has put the focus back on the button.
  await user.keyboard('{Enter}')
  await user.click(screen.getByText('Elsewhere'))
  expect([isOpen(), focused()]).toEqual([false, 'Elsewhere'])
})

test('a click in a menu of the panel does not count as outside', async () => {
  const user = await openPanel()
  await user.click(screen.getByRole('button', { name: 'More' }))
  await user.click(screen.getByRole('menuitem', { name: 'Rename' }))
  expect(isOpen()).toBe(true)
})

test('a locked panel ignores Escape, its button and outside clicks', async () => {
  const user = await openPanel({ locked: true })
  await user.keyboard('{Escape}')
  await user.click(screen.getByText('History'))
  await user.click(screen.getByText('Elsewhere'))
  expect(isOpen()).toBe(true)
})

test('Escape skips an unfocused panel, and closes the drawer that has the focus', async () => {
  const onRequestClose = vi.fn()
  render(
    <Drawer labelledBy="title" width="task" onRequestClose={onRequestClose}>
      <button type="button">In the drawer</button>
    </Drawer>,
  )
  const user = await openPanel()
  // With the focus in neither the panel nor its button, the panel's `onEscape` returns before
  // `preventDefault`, which leaves the key to the drawer.
  screen.getByText('In the drawer').focus()
  await user.keyboard('{Escape}')
  expect(onRequestClose).toHaveBeenCalledOnce()
  expect(isOpen()).toBe(true)
})

test('the panel comes right after its button in the Tab order', async () => {
  const user = await openPanel()
  await user.tab()
  expect(focused()).toBe('…')
  await user.tab()
  expect(focused()).toBe('Elsewhere')
  // Where this lands is not asserted, only that the next Tab reaches the menu's button again.
  await user.tab({ shift: true })
  await user.tab()
  expect(focused()).toBe('…')
  await user.tab({ shift: true })
  expect(focused()).toBe('History')
})

test('with the focus trapped, Tab wraps in both directions and the page stays accessible', async () => {
  const user = await openPanel({ trapFocus: true })
  // The menu's button is the panel's only Tab stop: the first Tab enters it, the second wraps
  // forwards and the third backwards, each time to the same button.
  for (const shift of [false, false, true]) {
    await user.tab({ shift })
    await waitFor(() => expect(focused()).toBe('…'))
  }
  // `getByRole` skips elements hidden from screen readers, so finding this button shows that the
  // trap doesn't hide the page.
  expect(screen.getByRole('button', { name: 'Elsewhere' })).toBeDefined()
})

test('the panel is placed again when its content grows', async () => {
  let notifyResize = () => {}
  // Must be in place before the panel opens, or its observer would be a different one and
  // `notifyResize` would do nothing.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      constructor(callback: (entries: unknown[]) => void) {
        notifyResize = () =>
          callback([{ target: screen.getByRole('dialog'), contentRect: { width: 200, height: 300 } }])
      }
      observe() {}
      unobserve() {}
      disconnect() {}
    },
  )
  await openPanel()
  const panel = screen.getByRole('dialog')
  // Set after opening, so the first placement can't account for the result. The button's top is
  // 100 px above the window's bottom, which leaves no room below it for 300 px. The panel goes
  // above, 4 px clear of the button: 100 + 4 = 104.
  screen.getByText('History').getBoundingClientRect = () => new DOMRect(0, window.innerHeight - 100, 40, 30)
  Object.defineProperty(panel, 'offsetHeight', { value: 300 })
  notifyResize()
  expect(panel.style.bottom).toBe('104px')
})
