/*
 * Shows a task's priority and lets it be changed through the general attribute picker. The row
 * context decides between two faces, a flag or a pill, and the same face serves as the picker's
 * trigger or, for a read-only value, stands alone. The options in the panel are pills in either
 * look.
 */
import { TASK_PRIORITIES, type TaskPriority } from '../../bridge/tasks/task'
import { cx } from '../../renderer/shared/cx'
import { PriorityFlag } from '../../renderer/shared/tasks/priority-flag'
import { PRIORITY_LABELS } from '../../renderer/shared/tasks/priority-labels'
import { type AttributeOption, AttributePicker, OptionPill } from './attribute-picker'
import { ReadOnlyFace } from './read-only-face'
import { useTaskRowV9 } from './row-look'
import { XELU_PILL_CLASS, xeluPriorityTone } from './status-vocabulary'
import type { StatusPickerIds } from './statuses/status-quick-picker'

const PRIORITY_COPY = {
  label: 'Task priority',
  change: (current: string) => `Change priority (currently ${current})`,
}

/**
 * Used for the panel's options and for the pill face, so a priority has the same label and tone in
 * both.
 */
const optionOf = (priority: TaskPriority): AttributeOption => ({
  value: priority,
  label: PRIORITY_LABELS[priority],
  pillClassName: XELU_PILL_CLASS[xeluPriorityTone(priority)],
})
/**
 * Built once when the module loads, in the order of `TASK_PRIORITIES`, so every render passes the
 * same array.
 */
const PRIORITY_OPTIONS = TASK_PRIORITIES.map(optionOf)

type SharedPriorityPickerProps = {
  readonly value: TaskPriority
  readonly onChange: (value: TaskPriority) => void
  readonly ids: StatusPickerIds
  readonly triggerClassName?: string
  readonly disabled?: boolean
  readonly disabledReason?: string
  readonly readOnly?: boolean
}

/**
 * What isn't taken out here, such as `disabled` and its reason, goes on to the picker.
 * `triggerClassName` goes along too, but is replaced further down by a merged one.
 */
export function SharedPriorityPicker({ value, onChange, ids, readOnly, ...props }: SharedPriorityPickerProps) {
  const isV9 = useTaskRowV9()
  const face = isV9 ? <PriorityFlagFace priority={value} /> : <PriorityPill priority={value} />
  if (readOnly) return <ReadOnlyFace kind="priority">{face}</ReadOnlyFace>
  return (
    <AttributePicker
      {...props}
      value={value}
      options={PRIORITY_OPTIONS}
      onChange={(next) => {
        // Looking the value up narrows it to `TaskPriority` without a cast. A value that is no
        // known priority is dropped, and `onChange` isn't called.
        const priority = TASK_PRIORITIES.find((known) => known === next)
        if (priority) onChange(priority)
      }}
      ariaLabel={PRIORITY_COPY.label}
      triggerLabel={PRIORITY_COPY.change(PRIORITY_LABELS[value])}
      trigger={face}
      // An empty flag still needs something to press.
      triggerClassName={cx(
        'inline-flex',
        isV9 ? 'min-h-6 min-w-16 rounded-control' : 'rounded-full',
        props.triggerClassName,
      )}
      triggerTestId={ids.trigger}
      panelTestId={ids.panel}
      optionTestId={ids.option}
    />
  )
}

export const PriorityPill = ({ priority }: { readonly priority: TaskPriority }) => (
  <OptionPill option={optionOf(priority)} />
)

/** Nothing for a task without a priority. */
function PriorityFlagFace({ priority, className }: { readonly priority: TaskPriority; readonly className?: string }) {
  // Leaves the trigger without content, which is why the trigger has a minimum width and height in
  // this look.
  if (priority === 'none') return null
  return (
    <span data-priority-face="flag" className={cx('inline-flex min-w-0 truncate', className)}>
      <PriorityFlag priority={priority} />
    </span>
  )
}
