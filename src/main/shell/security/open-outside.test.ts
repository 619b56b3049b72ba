/*
 * Gives openOutside four addresses in turn, with Electron's shell mocked, and expects just the web
 * and mail ones to reach it, in order.
 */
import { expect, test, vi } from 'vitest'
import { openOutside } from './open-outside'

const openExternal = vi.hoisted(() => vi.fn())
vi.mock('electron', () => ({ shell: { openExternal } }))

test('the system opens web and mail addresses, and never files or network shares', async () => {
  const safe = ['https://example.com/', 'mailto:maren@example.com']
  for (const url of ['file:///etc/passwd', 'smb://example.com/share', ...safe]) await openOutside(url)
  expect(openExternal.mock.calls.flat()).toEqual(safe)
})
