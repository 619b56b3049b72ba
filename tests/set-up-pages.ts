import { ReadableStream } from 'node:stream/web'
import { cleanup, configure } from '@testing-library/react'
import { afterEach } from 'vitest'

// Testing-library does this by itself only where the test functions are globals.
afterEach(cleanup)

// The default of one second for `findBy` and `waitFor` is too short on a loaded machine.
configure({ asyncUtilTimeout: 10_000 })

// jsdom has the dialog element, but not its methods.
HTMLDialogElement.prototype.showModal ??= function showModal() {
  this.open = true
}
HTMLDialogElement.prototype.close ??= function close() {
  this.open = false
}

// Tests get Node's `Response`, but not the streams that its body is made of.
Object.assign(globalThis, { ReadableStream })
