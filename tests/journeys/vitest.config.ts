import { defineConfig } from 'vitest/config'

// Journeys drive the built app from outside: build it first.
export default defineConfig({
  test: {
    include: ['tests/journeys/*.test.ts'],
    maxWorkers: 4, // Every app brings a browser of a dozen processes.
    testTimeout: 30_000,
    hookTimeout: 30_000,
  },
})
