import { defineConfig } from 'vitest/config'

// Journeys drive the built app from outside: build it first.
export default defineConfig({
  test: {
    include: ['tests/journeys/**/*.test.ts'],
    setupFiles: ['tests/set-up.ts'],
    maxWorkers: 4, // Every app brings a browser of a dozen processes.
    // A landing isn't lost to one race in a real browser. The check still prints it, so that it gets repaired.
    retry: process.env.CI ? 1 : 0,
    // Generous, because the machine may be heavily loaded. Each single wait has a shorter limit of its own.
    testTimeout: 180_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 20_000 } },
  },
})
