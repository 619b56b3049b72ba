/*
 * Renders a gallery section with three specimens: buttons that open the task picker menus, a few
 * value marks, and a search box. The menu buttons share one open state, so at most one menu is
 * mounted at a time, and it hangs from the button that was pressed. The values handed to the menus
 * are fixed, so a pick closes the menu and changes nothing else.
 */
import { useState } from 'react'
import { Button } from '../../shared/controls/button'
import { Specimen } from '../../shared/gallery/specimen'
import { HALL, taskFixture } from '../common/task-fixtures'
import { TaskPersonMenu, TaskPriorityMenu, TaskStatusMenu } from './attribute-menus'
import { TaskDatesMenu, TaskDueMenu } from './date-menus'
import { PanelSearch } from './panel-search'
import { useOpenMenu } from './use-open-menu'
import { AssigneeFace, Choice, PictureThumb } from './value-marks'

export const TITLE = 'Task pickers'

const MENUS = ['Status', 'Person', 'Priority', 'Due', 'Dates'] as const
const PEOPLE = ['Idris Okonjo', 'Maren Solberg'].map((name) => ({ id: name, name }))
/**
 * Passed in as today, so the due day below, 2026-03-12, stays exactly a week ahead of it.
 */
const TODAY = '2026-03-05'

export function Section() {
  const { name, card, close, triggerProps } = useOpenMenu<(typeof MENUS)[number]>()
  const [search, setSearch] = useState('')
  // Null while nothing is open, so this one value both gates the menus below and carries their
  // anchor and handlers. `close` ignores the picked value.
  const menu = card && { ...card, onPick: close }
  return (
    <>
      <Specimen title="Menus">
        {MENUS.map((label) => (
          <Button key={label} variant="secondary" size="bar" {...triggerProps(label)}>
            {label}
          </Button>
        ))}
        {menu && name === 'Status' && <TaskStatusMenu {...menu} statuses={HALL.statuses} current="open" />}
        {menu && name === 'Person' && <TaskPersonMenu {...menu} people={PEOPLE} currentId={null} />}
        {menu && name === 'Priority' && <TaskPriorityMenu {...menu} current="high" />}
        {menu && name === 'Due' && <TaskDueMenu {...menu} day="2026-03-12" today={TODAY} />}
        {menu && name === 'Dates' && (
          <TaskDatesMenu {...menu} startDay="2026-03-09" dueDay="2026-03-12" today={TODAY} />
        )}
      </Specimen>
      <Specimen title="Marks">
        <AssigneeFace person={null} people={PEOPLE} />
        <Choice option={{ value: 'design', label: 'Design', tone: 'purple' }} />
        <PictureThumb task={taskFixture('Plan', { pictureCount: 3 })} />
      </Specimen>
      <Specimen title="Search box">
        <PanelSearch label="Search fields" value={search} onChange={setSearch} />
      </Specimen>
    </>
  )
}
