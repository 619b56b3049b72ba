/*
 * Tests the icon picker through its rendered tabs, in two cases where timing matters: an upload
 * that is still running, and a key press followed at once by a change of tab.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, onTestFinished, test, vi } from 'vitest'
import { EDITOR_IMAGE_MESSAGES } from '../pictures/editor-image-rules'
import { IconPicker } from './icon-picker'

const PNG = new File([Uint8Array.of(0x89, 0x50, 0x4e, 0x47)], 'icon.png', { type: 'image/png' })

test('an upload locks the tabs until it has failed, and then the button has the focus', async () => {
  const failures: ((error: Error) => void)[] = []
  // Decoding stays pending until the test calls a collected `reject`, which holds the picker in
  // its uploading state.
  vi.stubGlobal('createImageBitmap', () => new Promise((_resolve, reject) => failures.push(reject)))
  onTestFinished(() => void vi.unstubAllGlobals())
  const choose = vi.fn()
  const handlers = { onChoose: vi.fn(), onClose: vi.fn() }
  render(<IconPicker anchorRef={{ current: document.body }} hasIcon upload={{ ownerId: 'a', choose }} {...handlers} />)
  const isLocked = () => screen.getByRole('tab', { name: 'Icons' }).matches(':disabled')

  await userEvent.click(screen.getByRole('tab', { name: 'Upload' }))
  fireEvent.change(document.querySelector('[type=file]') ?? document, { target: { files: [PNG] } })
  // Wait for the decoding to begin. Before that `failures[0]` is undefined, and the optional call
  // below would reject nothing.
  await expect.poll(() => failures).toHaveLength(1)
  expect(isLocked()).toBe(true)

  failures[0]?.(new Error('Not decodable'))
  await screen.findByText(EDITOR_IMAGE_MESSAGES.unsupported_format)
  // The lock opens through an effect that reports the end of the upload, so it is polled too.
  await expect.poll(isLocked).toBe(false)
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Choose a picture' }))
  expect(choose).not.toHaveBeenCalled()
})

test('an Enter that waits for the emoji chooses nothing in another tab', () => {
  const onChoose = vi.fn()
  render(<IconPicker anchorRef={{ current: document.body }} hasIcon onChoose={onChoose} onClose={vi.fn()} />)
  // `fireEvent` is synchronous, so no awaited step lets pending work finish between this Enter and
  // the click.
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'Enter' })
  fireEvent.click(screen.getByRole('tab', { name: 'Icons' }))
  expect(onChoose).not.toHaveBeenCalled()
})
