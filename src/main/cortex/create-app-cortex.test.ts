/*
 * Runs the save handler on a real temporary folder with Electron's dialog mocked. One test looks
 * at what a download does to the files on disk, the other at the filter that the dialog gets on
 * each platform.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeLog } from '../../../tests/fake-system'
import { createSaveFile } from './create-app-cortex'

/**
 * Vitest moves `vi.mock` above the imports, so the function its factory uses must be hoisted as
 * well.
 */
const showSaveDialog = vi.hoisted(() => vi.fn())
vi.mock('electron', () => ({ BrowserWindow: { getFocusedWindow: () => null }, dialog: { showSaveDialog } }))

const { signal } = new AbortController()

test('a download changes only the file that a chosen link leads to, and reports a failed write', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-download-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const [target, link] = [join(folder, 'Salaries.docx'), join(folder, 'Latest.docx')]
  writeFileSync(target, 'old', { mode: 0o600 })
  symlinkSync(target, link)
  showSaveDialog.mockResolvedValue({ canceled: false, filePath: link })
  expect(await createSaveFile(fakeLog(), 'darwin')('Latest.docx', Buffer.from('new'), signal)).toBe('saved')
  expect([readFileSync(target, 'utf8'), statSync(target).mode & 0o777]).toEqual(['new', 0o600])
  // A file left beside the two, or a link replaced under another name, would show up in this list.
  expect(readdirSync(folder)).toEqual(['Latest.docx', 'Salaries.docx'])

  // A folder can't be written as a file, so this makes the write fail.
  showSaveDialog.mockResolvedValue({ canceled: false, filePath: folder })
  expect(await createSaveFile(fakeLog(), 'darwin')('Latest.docx', Buffer.from('new'), signal)).toBe('failed')
})

test.each([
  ['win32', 'A scan.pdf', ['pdf']],
  ['win32', 'LICENSE', undefined],
  ['darwin', 'A scan.pdf', undefined],
])('on %s, the dialog for “%s” adds the ending %s', async (platform, name, extensions) => {
  showSaveDialog.mockResolvedValue({ canceled: true })
  await createSaveFile(fakeLog(), platform)(name, new Uint8Array(), signal)
  // No window has the focus in the mock, so the options are the first argument. Without a filter
  // the list is empty and the ending undefined.
  expect(showSaveDialog.mock.lastCall?.[0].filters[0]?.extensions).toEqual(extensions)
})
