/*
 * Uses real garbage collection to show which notices stay in memory after they close.
 */
import { EventEmitter } from 'node:events'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test, vi } from 'vitest'
import { systemNotices } from './system-notices'

/**
 * Weak references, since a strong one in this list would itself keep every notice alive.
 */
const shown = vi.hoisted((): WeakRef<EventEmitter>[] => [])
vi.mock('electron', () => ({
  Notification: class extends EventEmitter {
    show = () => shown.push(new WeakRef(this))
  },
}))

// The flag affects only contexts made after it is set, so `gc` is fetched from a new one.
setFlagsFromString('--expose-gc')
const collectGarbage: () => void = runInNewContext('gc')

test('a notice that Windows has moved to its notification centre lives on, and one that was closed there doesn’t', async () => {
  for (const reason of ['timedOut', 'userCanceled']) {
    systemNotices.create(reason).show()
    shown.at(-1)?.deref()?.emit('close', { reason })
  }
  await nextTurn() // What a WeakRef has answered lives until then.
  collectGarbage()
  expect(shown.map((notice) => notice.deref() !== undefined)).toEqual([true, false])
})
