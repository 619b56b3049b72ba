/*
 * Drives a real dialog and the menu inside it through clicks and keys, and checks what is open and
 * where the focus is. All but the hidden-page test start with `openDialog`, which renders `Page`,
 * clicks its Open button and hands back the simulated user and the dialog. `Page` owns the open
 * state, so a dialog that asks to close disappears only because `onRequestClose` sets that state
 * to false. Presence is checked by role, and a role query skips what is hidden as well as what is
 * gone.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { ActionsMenu } from './actions-menu'
import { ModalDialog } from './modal-dialog'
import { OutOfSight } from './out-of-sight'
import { isOverlayOpen } from './overlay-stack'

const button = (name: string) => screen.getByRole('button', { name })

interface PageProps {
  readonly busy?: boolean
  readonly onBusyCancel?: () => void
  readonly onMove?: (trigger: HTMLElement) => void
}

/**
 * All three menu items share `onMove`, so a test tells them apart by the focus, not by the
 * callback.
 */
function Page({ busy, onBusyCancel, onMove = () => {} }: PageProps) {
  const [open, setOpen] = useState(false)
  const dialog = { busy, onBusyCancel, onRequestClose: () => setOpen(false) }
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Open
      </button>
      <ModalDialog open={open} labelledBy="title" closeOnBackdrop {...dialog}>
        <h2 id="title">Members</h2>
        <ActionsMenu
          label="More"
          icon="…"
          items={[
            { label: 'Move', icon: '', onSelect: onMove },
            { label: 'Rename', icon: '', onSelect: onMove, disabledReason: 'You can only read this.' },
            { label: 'Delete', icon: '', onSelect: onMove },
          ]}
        />
      </ModalDialog>
    </>
  )
}

async function openDialog(props: PageProps = {}) {
  const user = userEvent.setup()
  render(<Page {...props} />)
  await user.click(button('Open'))
  return { user, dialog: screen.getByRole('dialog') }
}

test('Escape closes only the topmost overlay, and restores the focus at each step', async () => {
  const { user, dialog } = await openDialog()
  await user.click(button('More'))
  // `OverlayLayer` portals the menu into the surrounding dialog; in the body, a modal dialog would
  // make it inert.
  expect(dialog.contains(screen.getByRole('menu'))).toBe(true)
  await user.keyboard('{Escape}')
  expect(screen.queryByRole('menu')).toBeNull()
  expect(document.activeElement).toBe(button('More'))
  await user.keyboard('{Escape}')
  expect(screen.queryByRole('dialog')).toBeNull()
  expect(document.activeElement).toBe(button('Open'))
})

test('a dialog that closes in a hidden window doesn’t stay in the page for its exit animation', async () => {
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  // Without layout every box measures zero, so the dialog gets a size of 400 by 300 here.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 400, 300))
  Element.prototype.animate = vi.fn()
  // `animate` is assigned directly, not spied on, so restoring mocks wouldn't remove it and it is
  // deleted by hand.
  onTestFinished(() => void Reflect.deleteProperty(Element.prototype, 'animate'))
  const { user } = await openDialog()
  await user.keyboard('{Escape}')
  expect(screen.queryByText('Members')).toBeNull()
})

test('a busy dialog stays open, and reports the attempt to cancel', async () => {
  const onBusyCancel = vi.fn()
  const { user, dialog } = await openDialog({ busy: true, onBusyCancel })
  await user.keyboard('{Escape}')
  await user.click(dialog)
  expect(screen.getByRole('dialog')).toBe(dialog)
  // Two attempts, Escape and the backdrop press, but one report: only one of them may call
  // `onBusyCancel`.
  expect(onBusyCancel).toHaveBeenCalledOnce()
})

test('only a press that starts and ends on the backdrop closes', async () => {
  const { dialog } = await openDialog()
  const title = screen.getByText('Members')
  // The click has the same target in each call, so only the targets of mousedown and mouseup tell
  // the three drags apart.
  const drag = (from: Element, to: Element) => {
    fireEvent.mouseDown(from)
    fireEvent.mouseUp(to)
    fireEvent.click(dialog) // What the browser reports for a press across two elements.
  }
  drag(title, dialog)
  drag(dialog, title)
  expect(screen.queryByRole('dialog')).toBe(dialog)
  drag(dialog, dialog)
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a menu works by keyboard, and passes its trigger to the selected action', async () => {
  const onMove = vi.fn()
  const { user } = await openDialog({ onMove })
  const focused = () => document.activeElement?.textContent
  await user.click(button('More'))
  expect(focused()).toBe('Move')
  // Move has no submenu, so ArrowRight must leave the focus alone; ArrowDown then goes to Rename,
  // which stays focusable because it is `aria-disabled`, not `disabled`.
  await user.keyboard('{ArrowRight}{ArrowDown}')
  expect(focused()).toContain('You can only read this.')
  await user.keyboard('{Enter}')
  expect(onMove).not.toHaveBeenCalled()
  // From Rename the first ArrowDown reaches Delete and the second wraps around to Move.
  await user.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  expect(onMove).toHaveBeenCalledExactlyOnceWith(button('More'))
  expect(screen.queryByRole('menu')).toBeNull()
})

test('a menu stays open under a dialog that opens over it', async () => {
  const { user } = await openDialog()
  await user.click(button('More'))
  // Only the event is fired: the focus doesn't really move, and the new dialog is never attached
  // to the page.
  fireEvent.blur(screen.getByRole('menuitem', { name: 'Move' }), { relatedTarget: document.createElement('dialog') })
  expect(screen.getByRole('menu')).toBeDefined()
})

test('a press outside closes a menu and leaves the dialog under it', async () => {
  const { user, dialog } = await openDialog()
  await user.click(button('More'))
  // The title is outside the menu but inside the dialog, so the walk down the stack closes the
  // menu and stops at the dialog.
  await user.click(screen.getByText('Members'))
  expect(screen.queryByRole('menu')).toBeNull()
  expect(screen.getByRole('dialog')).toBe(dialog)
})

test('what a hidden page has opened is out of sight, and takes no key', async () => {
  const user = userEvent.setup()
  const page = (hidden: boolean) => (
    <OutOfSight value={hidden}>
      <ActionsMenu label="More" icon="…" items={[{ label: 'Move', icon: '', onSelect() {} }]} />
    </OutOfSight>
  )
  const { rerender } = render(page(false))
  await user.click(button('More'))
  // The menu stays mounted in a `hidden` wrapper, which is why it is back below without another
  // click.
  rerender(page(true))
  expect(screen.queryByRole('menu')).toBeNull()
  expect(isOverlayOpen()).toBe(false)
  rerender(page(false))
  expect(screen.getByRole('menu')).toBeTruthy()
})

test('a scroll closes a menu, but not the one that brought its button into view', async () => {
  await openDialog()
  // `fireEvent` is synchronous, so no frame passes between this click and the first scroll.
  fireEvent.click(button('More'))
  fireEvent.scroll(document)
  // Throws if the menu has closed, so this is the assertion.
  screen.getByRole('menu')

  await new Promise(requestAnimationFrame)
  fireEvent.scroll(document)
  expect(screen.queryByRole('menu')).toBeNull()
})
