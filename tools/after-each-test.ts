import { cleanup } from '@testing-library/react'
import { afterEach } from 'vitest'

// Testing-library does this by itself only where the test functions are globals.
afterEach(cleanup)

// The test page knows dialogs, but not how to open one.
HTMLDialogElement.prototype.showModal ??= function showModal() {
  this.open = true
}
HTMLDialogElement.prototype.close ??= function close() {
  this.open = false
}
