import { defineConfig } from 'vitest/config'

/** Generous, because the machine may be heavily loaded. They only end tests that hang. */
const limits = { testTimeout: 60_000, hookTimeout: 60_000, expect: { poll: { timeout: 10_000 } } }

/** Setting up jsdom costs more than most tests, so only the pages' tests get it. */
export default defineConfig({
  test: {
    vmMemoryLimit: '700MB', // VM contexts leak: a worker is replaced when it has grown this large.
    projects: [
      {
        test: {
          ...limits,
          name: 'pages',
          environment: 'jsdom',
          pool: 'vmThreads', // Loads jsdom once per worker instead of once per file.
          execArgv: ['--require=./tests/share-bidi.cjs'],
          include: ['src/{renderer,web_parts}/**/*.test.{ts,tsx}'],
          setupFiles: ['tests/set-up.ts', 'tests/set-up-pages.ts'],
        },
      },
      {
        test: {
          ...limits,
          name: 'main',
          environment: 'node',
          setupFiles: ['tests/set-up.ts'],
          include: ['src/*.test.ts', 'src/{main,bridge}/**/*.test.ts', '{stand_in,tools}/**/*.test.ts'],
        },
      },
    ],
  },
})
