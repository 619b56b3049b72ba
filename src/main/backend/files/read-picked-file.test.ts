import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { readPickedFile } from './read-picked-file'

test('reads a plain file within the cap, and logs no path', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'picked-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  const log = { debug: vi.fn(), info: vi.fn(), warn: vi.fn(), error: vi.fn() }
  const read = (name: string) => readPickedFile(join(folder, name), { maxBytes: 3, event: 'unread' }, log)
  for (const [name, text] of Object.entries({ fits: 'abc', large: 'abcd', empty: '' })) {
    await writeFile(join(folder, name), text)
  }

  expect(await read('fits')).toEqual({ status: 'picked', name: 'fits', bytes: Buffer.from('abc') })
  const others = await Promise.all(['large', 'empty', '.', 'missing'].map(read))
  expect(others.map(({ status }) => status)).toEqual(['too-large', 'empty', 'empty', 'unreadable'])
  expect(log.warn).toHaveBeenCalledOnce()
  expect(JSON.stringify(log.warn.mock.calls)).not.toContain('picked-')
})
