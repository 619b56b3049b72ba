/*
 * Checks when a lost page is reloaded, with fake timers that also drive the clock behind the
 * 60-second limit.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindow } from 'electron'
import { afterEach, expect, test, vi } from 'vitest'
import { reloadLostPage } from './reload-lost-page'

afterEach(() => void vi.useRealTimers())

test('reloads a crashed page, but not in a loop, and not one whose window was destroyed for it', () => {
  vi.useFakeTimers()
  const reload = vi.fn()
  const contents = Object.assign(new EventEmitter(), { reload })
  const lose = (reason: string) => {
    contents.emit('render-process-gone', {}, { reason })
    // The reload waits in a setImmediate, which has to run before the calls are counted.
    vi.runAllTimers()
  }
  const window = { webContents: contents, isDestroyed: () => false }
  reloadLostPage(window as unknown as BrowserWindow, { debug() {}, info() {}, warn() {}, error() {} })
  lose('clean-exit')
  lose('crashed')
  lose('crashed')
  expect(reload).toHaveBeenCalledTimes(1)
  // Just over the 60 seconds, so the next loss counts as rare again.
  vi.advanceTimersByTime(61_000)
  lose('oom')
  expect(reload).toHaveBeenCalledTimes(2)
  vi.advanceTimersByTime(61_000)
  // Enough time has passed here, so only the destroyed window can hold the reload back.
  window.isDestroyed = () => true
  lose('crashed')
  expect(reload).toHaveBeenCalledTimes(2)
})
