/*
 * Checks that a share dialog that fails to load can be tried again, and that a failed load and a
 * dialog that needs something newer both leave a note.
 */
import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { expect, test, vi } from 'vitest'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { CORTEX_COPY } from '../cortex-copy'
import type { WebShareDialogProps } from '../cortex-web-parts'
import { ShareButton } from './share-button'

/**
 * Its button carries the shared name and calls `onNeedsNewer`, so a click on "Handbook" proves
 * that the dialog has loaded and also triggers the second kind of note.
 */
const Dialog = ({ name, onNeedsNewer }: WebShareDialogProps) => (
  <button type="button" onClick={onNeedsNewer}>
    {name}
  </button>
)

test('a dialog that cannot open leaves a note, and the next press tries again', async () => {
  // The failed load is logged as an error, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // The first load alone rejects. The second press gets `Dialog`.
  const load = vi.fn(async () => Dialog).mockRejectedValueOnce(new TypeError('offline'))
  const target = { kind: 'folder', folderId: 'f1' } as const
  render(<ShareButton WebShareDialog={lazyComponent(load)} target={target} name="Handbook" workspaceId="w1" />)

  await userEvent.click(screen.getByRole('button', { name: 'Share' }))
  expect((await screen.findByRole('alert')).textContent).toBe(CORTEX_COPY.shareFailed)
  await userEvent.click(screen.getByRole('button', { name: 'Share' }))
  expect(screen.queryByRole('alert')).toBeNull()
  await userEvent.click(await screen.findByRole('button', { name: 'Handbook' }))
  expect(screen.getByRole('alert').textContent).toBe(CORTEX_COPY.shareNeedsNewer)
})
