/*
 * Builds `relay-in-page.ts` in memory as one script.
 */
import { build } from 'vite'

/** A script that puts `testRelay` into the page. */
export async function bundleRelay(): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      rolldownOptions: { input: `${import.meta.dirname}/relay-in-page.ts`, output: { format: 'iife' } },
    },
  })
  // Vite's result can also be an array or a watcher, and neither has `output`.
  if (!('output' in result)) throw new Error('Expected one bundle')
  return result.output[0].code
}
