import { vi } from 'vitest'

// `vi.waitFor` gives up after one second, which is too short on a loaded machine, and has no setting for that.
const { waitFor } = vi
vi.waitFor = (callback, options) =>
  waitFor(callback, typeof options === 'number' ? options : { timeout: 10_000, ...options })
