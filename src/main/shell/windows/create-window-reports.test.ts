/*
 * Checks that listeners hear of unsaved work only when it flips, and that the reopen area is given
 * once.
 */
import { expect, test } from 'vitest'
import { createWindowReports } from './create-window-reports'

test('a change in unsaved work notifies once, and a closed window has none', () => {
  const reports = createWindowReports(null)
  const heard: boolean[] = []
  reports.onUnsavedWorkChanged(() => heard.push(reports.latest().unsavedWork))
  reports.report({ area: 'inbox', unsavedWork: true })
  // Still unsaved, so nobody is notified, yet the area is stored: closing the window later keeps
  // 'calls' and clears only the unsaved work.
  reports.report({ area: 'calls', unsavedWork: true })
  reports.windowClosed()
  expect(heard).toEqual([true, false])
  expect(reports.latest()).toEqual({ area: 'calls', unsavedWork: false })
})

test('the area to reopen is handed out once', () => {
  const reports = createWindowReports('inbox')
  expect([reports.takeReopenArea(), reports.takeReopenArea()]).toEqual(['inbox', null])
})
