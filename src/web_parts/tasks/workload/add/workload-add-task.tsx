/*
 * Gives a button that opens the dialog for a new task. With one possible list a press opens the
 * dialog for it directly; with several, a menu asks first and the chosen list becomes the target.
 * With none, the button carries a reason for being disabled. The typed text is held here and
 * passed down, so it isn't tied to the life of the dialog.
 */
import { Plus } from 'lucide-react'
import { useRef, useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import { WORKLOAD_REDESIGN_COPY } from '../workload-copy'
import type { WorkloadViewProps } from '../workload-view-props'
import { type AddTarget, AddTaskModal, type TypedTask } from './add-task-modal'

const LIST_PICKER_MAX_HEIGHT = 360
const NOTHING_TYPED: TypedTask = { title: '', description: '' }

type WorkloadAddTaskProps = Pick<WorkloadViewProps, 'createTargets' | 'currentUserId' | 'spaceMembers' | 'agents'> & {
  readonly dueDayKey: string
  readonly label?: string
}

/** Adds a task, in a list that is asked for if there are several. */
export function WorkloadV3AddTask({ createTargets, dueDayKey, label, ...people }: WorkloadAddTaskProps) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isPicking, setPicking] = useState(false)
  // The list that the dialog is open for. Null means closed, and the dialog is unmounted.
  const [target, setTarget] = useState<AddTarget | null>(null)
  // What the dialog last reported through `onType`. It is handed in again at the next opening,
  // also when another list is chosen.
  const [typed, setTyped] = useState(NOTHING_TYPED)
  // The first list, or undefined when there is none. It becomes the target just where there is no
  // choice to make.
  const [only] = createTargets
  const { addTask, addTaskViewOnly, pickList } = WORKLOAD_REDESIGN_COPY
  const hasChoice = createTargets.length > 1
  return (
    <>
      <Button
        ref={buttonRef}
        size="bar"
        disabledReason={only ? null : addTaskViewOnly}
        {...(hasChoice && { 'aria-haspopup': 'menu', 'aria-expanded': isPicking })}
        onClick={() => (hasChoice ? setPicking(!isPicking) : only && setTarget(only))}
      >
        <StripIcon icon={Plus} size={16} />
        {label ?? addTask}
      </Button>
      <Menu
        anchorRef={buttonRef}
        open={isPicking}
        onClose={() => setPicking(false)}
        ariaLabel={pickList}
        maxHeight={LIST_PICKER_MAX_HEIGHT}
        fitToAnchorSide
      >
        {createTargets.map((list) => (
          <MenuItem key={list.id} onSelect={() => setTarget(list)}>
            {[list.clientName, list.name].filter(Boolean).join(' › ')}
          </MenuItem>
        ))}
      </Menu>
      {target && (
        <AddTaskModal
          {...people}
          target={target}
          initialDueDay={dueDayKey}
          typed={typed}
          onType={setTyped}
          onClose={() => setTarget(null)}
        />
      )}
    </>
  )
}
