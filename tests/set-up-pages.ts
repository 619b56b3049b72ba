import { ReadableStream } from 'node:stream/web'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { cleanup, configure, getConfig } from '@testing-library/react'
import { afterEach, beforeEach, expect, onTestFinished, vi } from 'vitest'
import { nameComposingKeys } from '../src/renderer/shared/controls/name-composing-keys'
import { ignoreWindowBlur } from '../src/renderer/shared/focus/leave-field'
import { followWindowListeners } from './follow-window-listeners'

// Testing-library does this by itself only where the test functions are globals.
afterEach(cleanup)

const repeatedWindowListeners = followWindowListeners()
beforeEach(() => {
  const before = repeatedWindowListeners()
  // Runs after everything that the test itself cleans up. An editor is destroyed a moment after its page.
  onTestFinished(() =>
    vi.waitFor(() => expect(repeatedWindowListeners(), 'A page left these listeners on window').toEqual(before)),
  )
})

// The default of one second for `findBy` and `waitFor` is too short on a loaded machine.
configure({ asyncUtilTimeout: 10_000 })

// After an action, testing-library gives React one millisecond to render. On a loaded machine, React can need some more
// turns of the event loop.
const { asyncWrapper } = getConfig()
configure({
  asyncWrapper: (action) =>
    asyncWrapper(async () => {
      const result = await action()
      for (let turn = 0; turn < 5; turn++) await nextTurn()
      return result
    }),
})

// As `main.tsx` does.
nameComposingKeys()
ignoreWindowBlur()

// jsdom has no layout.
document.caretPositionFromPoint ??= () => null

// jsdom has the dialog element, but not its methods.
HTMLDialogElement.prototype.showModal ??= function showModal() {
  this.open = true
}
HTMLDialogElement.prototype.close ??= function close() {
  this.open = false
}

// Tests get Node's `Response`, but not the streams that its body is made of.
Object.assign(globalThis, { ReadableStream })
