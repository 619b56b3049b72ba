/*
 * Runs the page handler over real files in a temporary folder: one inside the served folder and
 * two beside it. Each file holds its own relative path as its text, so a reply shows which file
 * was read.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { serveAppPage } from './serve-app-page'

const root = mkdtempSync(join(tmpdir(), 'vemra-pages-'))
for (const file of ['renderer/index.html', 'secret.txt', 'renderer-private/secret.txt']) {
  mkdirSync(dirname(join(root, file)), { recursive: true })
  writeFileSync(join(root, file), file)
}
afterAll(() => rmSync(root, { recursive: true }))

const serve = serveAppPage({
  folder: join(root, 'renderer'),
  policy: "default-src 'none'",
  log: { debug() {}, info() {}, warn() {}, error() {} },
})

test('serves a file of the app with the content policy', async () => {
  const reply = await serve({ url: 'vemra://app/index.html' })
  expect(await reply.text()).toBe('renderer/index.html')
  expect(reply.headers.get('content-security-policy')).toBe("default-src 'none'")
})

// URL parsing leaves an encoded slash or backslash alone, so the handler meets it when it decodes.
// The third address aims at a sibling folder whose name begins like the served one, and the fourth
// is broken percent encoding.
test.each([
  'vemra://app/..%2Fsecret.txt',
  'vemra://app/..%5Csecret.txt',
  'vemra://app/..%2Frenderer-private%2Fsecret.txt',
  'vemra://app/%E0%A4%A',
  'vemra://other/index.html',
])('does not serve %s', async (url) => {
  expect((await serve({ url })).status).toBe(404)
})
