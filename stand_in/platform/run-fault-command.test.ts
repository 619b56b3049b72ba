/*
 * Checks how typed words become a fault, and which lines yield null.
 */
import { expect, test } from 'vitest'
import { readFault } from './run-fault-command'

test.each([
  { line: 'slow 3000', fault: { kind: 'slow', ms: 3000 } },
  { line: 'refuse 429 busy /api/ x2', fault: { kind: 'refuse', status: 429, code: 'busy', path: '/api/', times: 2 } },
  { line: 'drop x1 /auth/', fault: { kind: 'drop', path: '/auth/', times: 1 } },
  { line: 'slow', fault: null },
  { line: 'refuse 200 fine', fault: null },
  { line: 'please help', fault: null },
])('"$line" is understood', ({ line, fault }) => {
  // `toEqual` skips undefined keys, so a row may leave out a path or count that wasn't typed.
  expect(readFault(line.split(' '))).toEqual(fault)
})
