import fs from 'node:fs'
import { syncBuiltinESMExports } from 'node:module'
import { onTestFinished, vi } from 'vitest'

type Functions = Record<string, (...args: unknown[]) => unknown>

/**
 * A virus scanner on Windows. While it holds the file, so many attempts to open, rename or remove it fail, and each takes
 * a second of the app's clock.
 */
export function fakeScanner(path: string) {
  let attempts = 0
  let clockMs = performance.now()
  vi.spyOn(performance, 'now').mockImplementation(() => clockMs)

  function watch(functions: Functions, name: string, code: string, syscall: string) {
    const original = functions[name]
    vi.spyOn(functions, name).mockImplementation((...args) => {
      if (attempts === 0 || !args.includes(path)) return original?.(...args)
      attempts--
      clockMs += 1000
      throw Object.assign(new Error('Another program holds the file'), { code, syscall })
    })
  }
  const async = fs.promises as unknown as Functions
  const sync = fs as unknown as Functions
  for (const [functions, ending] of [
    [async, ''],
    [sync, 'Sync'],
  ] as const) {
    watch(functions, `open${ending}`, 'EBUSY', 'open')
    watch(functions, `readFile${ending}`, 'EBUSY', 'open')
    watch(functions, `rm${ending}`, 'EBUSY', 'unlink')
    watch(functions, `rename${ending}`, 'EPERM', 'rename')
  }
  syncBuiltinESMExports()
  onTestFinished(() => {
    vi.restoreAllMocks()
    syncBuiltinESMExports()
  })
  return {
    hold(times = Number.POSITIVE_INFINITY) {
      attempts = times
    },
    release() {
      attempts = 0
    },
  }
}
