import { defineConfig } from 'vitest/config'

const limits = { testTimeout: 15_000, hookTimeout: 15_000 }

/** Making a page costs more than most tests: only what draws gets one. */
export default defineConfig({
  test: {
    projects: [
      {
        test: {
          ...limits,
          name: 'pages',
          environment: 'jsdom',
          include: ['src/{renderer,web_parts}/**/*.test.{ts,tsx}'],
          setupFiles: ['tools/after-each-test.ts'],
        },
      },
      {
        test: {
          ...limits,
          name: 'main',
          environment: 'node',
          include: ['src/*.test.ts', 'src/{main,bridge}/**/*.test.ts', '{stand_in,tools}/**/*.test.ts'],
        },
      },
    ],
  },
})
