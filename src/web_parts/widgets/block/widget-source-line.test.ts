/*
 * Checks the header line by origin, with nothing refreshed or saved since the page was opened.
 */
import { expect, test } from 'vitest'
import { widgetChromeSourceLine } from './widget-source-line'

test.each([
  [{ source: 'ai' }, 'Generated Mar 5'],
  [{ source: 'paste', generatedAt: 'soon' }, 'Pasted'],
  [{ source: 'agent_output', runName: ' Weekly run ' }, 'From Weekly run · Mar 5'],
  [{ source: 'agent_output' }, 'From agent output · Mar 5'],
  [{ source: 'ai', dataSource: 'agent_activity', hasState: true }, 'Snapshot · Mar 7'],
] as const)('the source line of %o', (fields, line) => {
  // Times without an offset are read as local, so noon falls on the same day in whichever zone the
  // test runs.
  const widget = { generatedAt: '2026-03-05T12:00', snapshotAt: '2026-03-07T12:00', dataSource: null, hasState: false }
  expect(widgetChromeSourceLine({ ...widget, ...fields }, { live: false, savedSession: false })).toBe(line)
})
