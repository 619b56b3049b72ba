/*
 * Tests the kit's overlays through simulated keys and clicks, above all how they close, refuse to
 * close and move the focus. Hooks are rendered inside `WebPartRoot` and called through
 * `result.current`, while menus and popovers get small components that hold their open state. Keys
 * go to the element that has the focus, so the order of the steps matters: one step decides where
 * the next one types.
 */
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { createRef, type ReactNode, useRef, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { WebPartRoot } from '../web-part-root'
import { AnchoredPopover, Popover } from './anchored-popover'
import { useConfirm } from './confirm-dialog'
import { Drawer, DrawerHeader } from './drawer'
import { Menu, MenuItem } from './menu'
import { useToast } from './toasts'

const focusedText = () => document.activeElement?.textContent

test('a typed question is confirmed only by its exact text', async () => {
  const { result } = renderHook(useConfirm, { wrapper: WebPartRoot })
  let answer: Promise<boolean> | undefined
  act(() => {
    answer = result.current({ title: 'Reset?', requireTypedText: 'RESET' })
  })
  // The wrong case must not confirm. If it did, the question would be gone, and the next line
  // would find no textbox.
  await userEvent.keyboard('reset{Enter}')
  await userEvent.clear(screen.getByRole('textbox'))
  await userEvent.keyboard(' RESET {Enter}')
  expect(await answer).toBe(true)
})

test('a question that is replaced or unmounted answers false', async () => {
  const { result, unmount } = renderHook(useConfirm, { wrapper: WebPartRoot })
  const answers: Promise<boolean>[] = []
  act(() => void answers.push(result.current({ title: 'First?' })))
  // The second question settles the first as false, the unmount settles the second, and a question
  // asked after that is false as well.
  act(() => void answers.push(result.current({ title: 'Second?', confirmLabel: 'Yes' })))
  expect(focusedText()).toBe('Yes')
  unmount()
  answers.push(result.current({ title: 'Too late?' }))
  expect(await Promise.all(answers)).toEqual([false, false, false])
})

test('a toast outlives its web part, and reports once that it has gone', async () => {
  const { result, unmount } = renderHook(useToast, { wrapper: WebPartRoot })
  // `result.current` keeps the last value of the hook, so a toast can still be asked for once the
  // web part is gone.
  unmount()
  const action = { label: 'Undo', onClick: vi.fn(), onClose: vi.fn() }
  const id = result.current.showToast({ message: 'Removed', action })
  await userEvent.click(await screen.findByRole('button', { name: 'Undo' }))
  // The toast has now been ended in two ways, by its action and by this call, yet `onClose` may
  // run only once.
  result.current.dismissToast(id)
  await waitFor(() => expect(screen.queryByText('Removed')).toBeNull())
  expect([action.onClick.mock.calls.length, action.onClose.mock.calls.length]).toEqual([1, 1])
})

// Both values are needed, since `OverlayShell` locks a modal and a non-modal panel by different
// means.
test.each([true, false])('a locked drawer stays open and says why (modal: %s)', async (modal) => {
  const onClose = vi.fn()
  render(
    <Drawer open modal={modal} onClose={onClose} dismissible={false} lockedReason="Still saving">
      <DrawerHeader title="History" />
    </Drawer>,
  )
  // A check in itself: `getByRole` throws unless there is a dialog that is named by the title in
  // its header.
  screen.getByRole('dialog', { name: 'History' })
  const close = screen.getByRole('button', { name: 'Close' })
  expect(close.dataset.tip).toBe('Still saving')
  await userEvent.click(close)
  await userEvent.keyboard('{Escape}')
  expect(onClose).not.toHaveBeenCalled()
})

test('a popover of another React root opens in the dialog of its anchor, and takes Escape before the editor', async () => {
  const anchorRef = createRef<HTMLInputElement>()
  const onEditorKey = vi.fn()
  const onClose = vi.fn()
  render(
    <dialog open>
      <input ref={anchorRef} onKeyDown={onEditorKey} />
    </dialog>,
  )
  anchorRef.current?.focus()
  // A second `render` makes a second React root, so the popover can find the dialog only through
  // the DOM around its anchor, not through a React context.
  render(
    <AnchoredPopover open anchorRef={anchorRef} role="listbox" onClose={onClose}>
      Maren
    </AnchoredPopover>,
  )
  expect(screen.getByRole('listbox').closest('dialog')).not.toBeNull()
  // The focus stays in the input, so Escape is typed there. The popover has to catch it before the
  // input's own handler runs.
  expect(document.activeElement).toBe(anchorRef.current)
  await userEvent.keyboard('{Escape}')
  expect(onClose).toHaveBeenCalledWith('escape')
  expect(onEditorKey).not.toHaveBeenCalled()
})

/**
 * Starts open, so the tests begin with the focus that the menu sets. The button "More" is what
 * gets it back.
 */
function MenuButton({ children }: { children: ReactNode }) {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(true)
  return (
    <>
      <Menu anchorRef={anchorRef} open={open} onClose={() => setOpen(false)} enterOnFirstEnabledItem>
        {children}
      </Menu>
      <button ref={anchorRef} type="button">
        More
      </button>
    </>
  )
}

test('a menu is walked by keys, leaves Home and composed words to a field, and gives the focus back', async () => {
  const onSelect = vi.fn()
  render(
    <MenuButton>
      <input aria-label="Filter" />
      <MenuItem disabled onSelect={onSelect}>
        Move
      </MenuItem>
      <MenuItem onSelect={onSelect}>Rename</MenuItem>
    </MenuButton>,
  )
  expect(focusedText()).toBe('Rename')
  // Rename is the last row, so the arrow wraps around to Move. That row takes the focus though it
  // is disabled, but Enter doesn't choose it.
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect(focusedText()).toBe('Move')
  // `type` clicks the field first, which moves the focus from the rows. Home and the composed
  // arrow must then leave it there.
  await userEvent.type(screen.getByRole('textbox'), '{Home}')
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'ArrowDown', isComposing: true })
  expect(document.activeElement).toBe(screen.getByRole('textbox'))
  // From the field, the up arrow leads to the last row, Rename. Its Enter is the only one that
  // chooses, so `onSelect` runs once and the menu closes.
  await userEvent.keyboard('{ArrowUp}{Enter}')
  expect(onSelect).toHaveBeenCalledOnce()
  expect(screen.queryByRole('menu')).toBeNull()
  expect(focusedText()).toBe('More')
})

/**
 * Both popovers depend on one state: the inner one is open for as long as the outer one renders
 * it. A single `close` therefore removes both in one update, along with "Second", the anchor of
 * the inner one.
 */
function NestedPopovers() {
  const [open, setOpen] = useState(false)
  const outerRef = useRef<HTMLButtonElement>(null)
  const innerRef = useRef<HTMLButtonElement>(null)
  const close = () => setOpen(false)
  return (
    <>
      <button ref={outerRef} type="button" onClick={() => setOpen(true)}>
        First
      </button>
      <Popover open={open} onClose={close} anchorRef={outerRef}>
        <button ref={innerRef} type="button">
          Second
        </button>
        <Popover open onClose={close} anchorRef={innerRef}>
          <button type="button" onClick={close}>
            Choose
          </button>
        </Popover>
      </Popover>
    </>
  )
}

test('popovers that close together give the focus back to the first button', async () => {
  render(<NestedPopovers />)
  await userEvent.click(screen.getByText('First'))
  await userEvent.click(screen.getByText('Choose'))
  // "Second" is gone by now, so giving the focus back to the inner anchor alone would lose it.
  expect(focusedText()).toBe('First')
})
