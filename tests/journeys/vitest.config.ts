import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'

/** Starts the longest file first, or the others would be done while it still runs alone. */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const isLongest = ({ moduleId }: TestSpecification) => moduleId.endsWith('dashboards/boards.test.ts')
    const sorted = await super.sort(files)
    return [...sorted.filter(isLongest), ...sorted.filter((file) => !isLongest(file))]
  }
}

// Journeys drive the built app from outside: build it first.
export default defineConfig({
  test: {
    include: ['tests/journeys/**/*.test.ts'],
    setupFiles: ['tests/set-up.ts'],
    sequence: { sequencer: LongestFirst },
    isolate: false, // Journeys share nothing but code, and loading it for each file would take a tenth of the time.
    maxWorkers: 5, // Every app brings a browser of a dozen processes.
    // A landing isn't lost to one race in a real browser. The check still prints it, so that it gets repaired.
    retry: process.env.CI ? 1 : 0,
    // Generous, because the machine may be heavily loaded. Each single wait has a shorter limit of its own.
    testTimeout: 180_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 20_000 } },
  },
})
