import { EventEmitter } from 'node:events'
import type { WebContents } from 'electron'
import { afterEach, expect, test, vi } from 'vitest'
import { reloadLostPage } from './reload-lost-page'

afterEach(() => void vi.useRealTimers())

test('reloads a crashed page, but not in a loop', () => {
  vi.useFakeTimers()
  const reload = vi.fn()
  const contents = Object.assign(new EventEmitter(), { reload })
  const lose = (reason: string) => contents.emit('render-process-gone', {}, { reason })
  reloadLostPage(contents as unknown as WebContents, { debug() {}, info() {}, warn() {}, error() {} })
  lose('clean-exit')
  lose('crashed')
  lose('crashed')
  expect(reload).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(61_000)
  lose('oom')
  expect(reload).toHaveBeenCalledTimes(2)
})
