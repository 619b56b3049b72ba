/*
 * Shows a task's status as a pill and opens one of two pickers on it. The keys to offer are
 * gathered first, then each is turned into an option with its label and paint, in the same way as
 * the current status. Rows in the newer look, or a scope that asks for it, get the quick picker,
 * which can also take its creator and editor from the scope. Other rows get the general attribute
 * picker, which uses only the handlers passed in as props.
 */
import { cx } from '../../../renderer/shared/cx'
import { type AttributeOption, AttributePicker, OptionPill } from '../attribute-picker'
import { ReadOnlyFace } from '../read-only-face'
import { useTaskRowV9 } from '../row-look'
import {
  pillStyleFor,
  type StatusColumn,
  sentenceCaseLabel,
  statusOptionsFor,
  statusToneFor,
  XELU_PILL_CLASS,
} from '../status-vocabulary'
import { useStatusPickerScope } from './status-picker-scope'
import { type StatusPickerIds, StatusQuickPicker } from './status-quick-picker'

const STATUS_COPY = {
  label: 'Task status',
  change: (current: string) => `Change status (currently ${current})`,
}

type SharedStatusPickerProps = {
  readonly value: string
  readonly statusColumns: readonly StatusColumn[]
  /** Offers none but the list's own statuses, if they are known. */
  readonly ownOnly?: boolean
  readonly onChange: (value: string) => void
  readonly ids: StatusPickerIds
  /** For the classic picker. */
  readonly footerIds?: {
    readonly create: string
    readonly input: string
    readonly save: string
    readonly edit: string
  }
  readonly triggerClassName?: string
  readonly disabled?: boolean
  readonly disabledReason?: string
  readonly readOnly?: boolean
  /**
   * Goes before the scope's creator in the quick picker, and works without a `listId`.
   */
  readonly onCreateStatus?: (name: string) => Promise<string | null | undefined>
  readonly onEditStatuses?: () => void
  /** Without it the scope's editor and creator don't serve. */
  readonly listId?: string | null
}

/** A task's status as a pill, and the picker that its screen wants. */
export function SharedStatusPicker(props: SharedStatusPickerProps) {
  const { value, statusColumns, ownOnly, ids, footerIds, readOnly, onCreateStatus, listId } = props
  const isV9 = useTaskRowV9()
  const scope = useStatusPickerScope()
  // Bound to this list's columns and look, so the pill and the options in the panel can't differ.
  const optionOf = (key: string) => statusOption(key, statusColumns, isV9)
  const current = optionOf(value)
  const face = <OptionPill option={current} />
  // Has to come after the hooks above, since React needs them to run in the same order whatever
  // `readOnly` is.
  if (readOnly) return <ReadOnlyFace kind="status">{face}</ReadOnlyFace>

  // Stays empty without `ownOnly`, and also when the list has no columns. Both cases fall back to
  // the wider choice below.
  const ownKeys = ownOnly ? statusColumns.map(({ key }) => key) : []
  // With `ownOnly` and the columns "a" and "b", just those two are offered, even if the task's
  // status is "c", which the pill still shows. Without `ownOnly` the choice is "a", "b", the
  // canonical statuses and then "c".
  const options = (ownKeys.length > 0 ? ownKeys : statusOptionsFor(statusColumns, value)).map(optionOf)
  // Spread after `props` in both pickers, so that the merged class replaces the caller's bare one.
  const trigger = {
    triggerLabel: STATUS_COPY.change(current.label),
    triggerClassName: cx('inline-flex rounded-full', props.triggerClassName),
  }
  if (isV9 || scope.quick) {
    // The scope's editor belongs to one list, so without a list id there is none, and `edit` below
    // becomes null.
    const editor = listId ? scope.editIn(listId) : null
    return (
      <StatusQuickPicker
        {...props}
        {...{ options, face, ...trigger }}
        onCreate={onCreateStatus ?? (listId ? scope.createIn(listId) : null)}
        edit={editor && { editor, columns: statusColumns }}
      />
    )
  }
  return (
    <AttributePicker
      {...props}
      {...{ options, ...trigger }}
      ariaLabel={STATUS_COPY.label}
      trigger={face}
      triggerTestId={ids.trigger}
      panelTestId={ids.panel}
      optionTestId={ids.option}
      onCreateOption={onCreateStatus}
      onEditOptions={props.onEditStatuses}
      newOptionTestId={footerIds?.create}
      newOptionInputTestId={footerIds?.input}
      newOptionSaveTestId={footerIds?.save}
      editOptionsTestId={footerIds?.edit}
    />
  )
}

/**
 * A status with a known tone is painted by class, another by an inline style made from its own
 * colour, never by both. `pillStyleFor` runs in either case because the label comes from it. In
 * the newer look a label such as "IN PROGRESS" becomes "In progress".
 */
function statusOption(key: string, columns: readonly StatusColumn[], isV9: boolean): AttributeOption {
  const tone = statusToneFor(key, columns)
  const { style, label } = pillStyleFor(key, columns)
  return {
    value: key,
    label: listStatusWords(label, isV9),
    pillClassName: tone && XELU_PILL_CLASS[tone],
    pillStyle: tone ? undefined : style,
  }
}

/** The newer look writes no status in capitals. */
const listStatusWords = (label: string, isV9: boolean) => (isV9 ? sentenceCaseLabel(label) : label)
