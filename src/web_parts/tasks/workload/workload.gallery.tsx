/*
 * Shows the dragged chip of the calendar in the gallery, in its earlier and its newer look side by
 * side. One sample task goes through workloadTasksOf, as the component takes the page's task and
 * not a raw record, and is drawn once for each value of redesignEnabled.
 */
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { WebPageFrame } from '../web-page-frame'
import { CalendarDragCopy2 } from './board/calendar-drag-copy'
import { workloadTasksOf } from './model/workload-task'

const TASKS = workloadTasksOf([
  {
    id: 'listening-test',
    title: 'Book the orchestra for a listening test',
    status: 'in_progress',
    dueDate: '2026-03-05T09:30:00.000Z',
    listId: 'main-hall',
  },
])

export const TITLE = 'Workload'

export function Section() {
  return (
    <WebPageFrame workspaceId="gallery">
      <Specimen title="A dragged chip of the calendar: earlier, newer">
        {TASKS.flatMap((task) =>
          [false, true].map((redesignEnabled) => (
            <div key={String(redesignEnabled)} className="w-48">
              <CalendarDragCopy2 task={task} redesignEnabled={redesignEnabled} />
            </div>
          )),
        )}
      </Specimen>
    </WebPageFrame>
  )
}
