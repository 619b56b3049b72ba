import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { fakeLog } from '../../../tests/fake-system'
import { createSaveFile } from './create-app-cortex'

const showSaveDialog = vi.hoisted(() => vi.fn())
vi.mock('electron', () => ({ BrowserWindow: { getFocusedWindow: () => null }, dialog: { showSaveDialog } }))

const { signal } = new AbortController()

test('a download replaces the chosen file whole or not at all', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-download-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const filePath = join(folder, 'Report.docx')
  writeFileSync(filePath, 'old')
  showSaveDialog.mockResolvedValue({ canceled: false, filePath })
  const save = createSaveFile(fakeLog(), 'darwin')

  async function* untilDiskIsFull() {
    yield 'ne'
    throw new Error('ENOSPC: no space left on device, write')
  }
  // Node writes pieces as it writes bytes.
  expect(await save('Report.docx', untilDiskIsFull() as never, signal)).toBe('failed')
  expect([readFileSync(filePath, 'utf8'), readdirSync(folder)]).toEqual(['old', ['Report.docx']])

  expect(await save('Report.docx', Buffer.from('new'), signal)).toBe('saved')
  expect([readFileSync(filePath, 'utf8'), readdirSync(folder)]).toEqual(['new', ['Report.docx']])
})

test('where the app may not write beside the chosen file, it writes that file', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'vemra-download-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const filePath = join(folder, 'Report.docx')
  showSaveDialog.mockResolvedValue({ canceled: false, filePath })
  let tries = 0
  const refusedOnce = {
    async *[Symbol.asyncIterator]() {
      tries += 1
      if (tries === 1) throw Object.assign(new Error('operation not permitted'), { code: 'EPERM' })
      yield 'new'
    },
  }
  expect(await createSaveFile(fakeLog(), 'darwin')('Report.docx', refusedOnce as never, signal)).toBe('saved')
  expect(readFileSync(filePath, 'utf8')).toBe('new')
})

test.each([
  ['win32', 'A scan.pdf', ['pdf']],
  ['win32', 'LICENSE', undefined],
  ['darwin', 'A scan.pdf', undefined],
])('on %s, the dialog for “%s” adds the ending %s', async (platform, name, extensions) => {
  showSaveDialog.mockResolvedValue({ canceled: true })
  await createSaveFile(fakeLog(), platform)(name, new Uint8Array(), signal)
  expect(showSaveDialog.mock.lastCall?.[0].filters[0]?.extensions).toEqual(extensions)
})
