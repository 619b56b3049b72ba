/*
 * Checks which web addresses the app builds and when it refuses to open one. `taskWebPath` is
 * tested on its own, and the rest goes through `createWebPages` with a fake browser that records
 * each address. A refusal is therefore tested twice over: by the answer or error, and by the empty
 * record.
 */
import { expect, test } from 'vitest'
import type { Log } from '../backend/logger'
import { createWebPages, type TaskTarget, taskWebPath } from './create-web-pages'

const SILENT: Log = { debug() {}, info() {}, warn() {}, error() {} }

function webPagesAt(vemraOrigin: string | null) {
  const opened: string[] = []
  return { opened, ...createWebPages({ vemraOrigin, openExternal: async (url) => void opened.push(url), log: SILENT }) }
}

// The first row has no list, so the path falls back to `/list`, and both ids are encoded. In the
// third, the list wins over its folder.
test.each([
  [{ kind: 'task', spaceId: 'a/b', listId: null, taskId: 't&1' }, '/spaces/a%2Fb/list?task=t%261'],
  [{ kind: 'task', spaceId: 's', listId: 'l', taskId: 't' }, '/spaces/s/lists/l?task=t'],
  [{ kind: 'list', spaceId: 's', folderId: 'f', listId: 'l', view: 'board' }, '/spaces/s/lists/l/board'],
  [{ kind: 'folder', spaceId: 's', folderId: 'f', listId: null, view: 'list' }, '/spaces/s/folders/f/list'],
  [{ kind: 'space', spaceId: 's', folderId: null, listId: null, view: 'brief' }, '/spaces/s/brief'],
] satisfies [TaskTarget, string][])('%o has the path %s', (target, path) => {
  expect(taskWebPath(target)).toBe(path)
})

// Encoding leaves `..` unchanged, and a URL parser would turn `/spaces/../lists/l` into
// `/lists/l`.
test.each(['spaceId', 'listId'])('an odd %s reaches no other page', async (key) => {
  const pages = webPagesAt('https://app.example.com')
  const target = { kind: 'task', spaceId: 's', listId: 'l', taskId: 't', [key]: '..' } as const
  // The path is built before any promise exists, so the error is thrown at once and is no
  // rejection.
  expect(() => pages.openTask(target)).toThrow('Not an id')
  expect(pages.opened).toEqual([])
})

test('a named page opens in the browser, any other name does not', async () => {
  const pages = webPagesAt('https://app.example.com')
  expect(await pages.open('billing')).toEqual({ status: 'opened' })
  // Every object inherits `toString`, so a plain lookup in the table would find something.
  expect(await pages.open('toString' as 'billing')).toMatchObject({ status: 'failed' })
  expect(pages.opened).toEqual(['https://app.example.com/settings/billing'])
})

test.each([null, 'http://app.example.com'])('nothing opens from the origin %s', async (origin) => {
  const pages = webPagesAt(origin)
  expect(await pages.open('tasks')).toMatchObject({ status: 'failed', message: expect.stringContaining('web app') })
  expect(pages.opened).toEqual([])
})
