/*
 * Types lines into a fresh state and then takes the fault that a POST to /api/notes would meet, to
 * see what each line left behind.
 */
import { expect, test } from 'vitest'
import { runCommand } from './commands'
import { createPlatformState } from './state'

const createState = () => createPlatformState({ now: Date.now, backendUrl: '', apiUrl: '', folder: '', options: {} })

test.each([
  { line: 'slow 3000', fault: { kind: 'slow', ms: 3000 } },
  { line: 'refuse 429 busy /api/ x2', fault: { kind: 'refuse', status: 429, code: 'busy', path: '/api/', times: 2 } },
  { line: 'lose x1 POST', fault: { kind: 'lose', method: 'POST', times: 1 } },
])('"$line" adds a fault', ({ line, fault }) => {
  const state = createState()
  runCommand(line, state)
  // The request fits each filter in the table: '/api/' is a prefix of its path and POST is its
  // method.
  expect(state.faults.take('POST', '/api/notes')).toMatchObject(fault)
})

// Status 200 lies outside 400 to 599, so that line yields the usage instead of a fault.
test.each([
  { line: 'slow', message: /^Usage: slow/ },
  { line: 'refuse 200 fine', message: /^Usage: refuse/ },
  { line: 'please help', message: /^Unknown command/ },
  { line: 'help', message: /lose .*pausing .*--calls/s },
])('"$line" only prints a message', ({ line, message }) => {
  const state = createState()
  expect(runCommand(line, state)).toMatch(message)
  expect(state.faults.take('POST', '/api/notes')).toBeUndefined()
})
