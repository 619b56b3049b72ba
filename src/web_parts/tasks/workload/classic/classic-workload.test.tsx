/*
 * Renders the page with one task due weeks earlier and one due on the week's last day, and checks
 * that the row head counts just the second.
 */
import { render, screen } from '@testing-library/react'
import { expect, test } from 'vitest'
import { fakeBridge } from '../../../../../tests/fake-bridge'
import { WebWorkload } from '../web-workload'
import { readWorkload } from '../workload-read'

test('the earlier page counts only the work that it shows', () => {
  fakeBridge()
  const ada = { kind: 'human', id: 'ada', label: 'Ada' }
  const task = { status: 'open', assignee: ada, timeEstimateMs: 3_600_000 }
  const read = readWorkload({
    redesign: false,
    window: { weekStart: '2026-03-09', weekEnd: '2026-03-15', today: '2026-03-11' },
    workload: {
      tasks: [
        { ...task, id: 'late', title: 'Late', dueDate: '2026-02-02T00:00:00.000Z' },
        { ...task, id: 'now', title: 'Now', dueDate: '2026-03-15T00:00:00.000Z' },
      ],
    },
  })
  const scope = { spaceId: 'space', folderId: null, listId: null }
  Element.prototype.scrollIntoView = async () => {} // As Chromium does. An effect mustn't return it.
  const { unmount } = render(read && <WebWorkload scope={scope} read={read} workspaceId="w" userId="ada" />)
  // Both tasks belong to Ada, so counting the late one would make it 2 tasks. The query throws
  // unless there is exactly one row head.
  expect(screen.getByRole('rowheader').textContent).toContain('1 task · 1h')
  unmount()
})
