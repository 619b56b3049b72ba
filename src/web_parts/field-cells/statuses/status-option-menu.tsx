/*
 * Shows the side menu of one status: a name box, a delete button and the colours. The typed name
 * lives in local state and goes out when the box is blurred or removed, so closing the menu is
 * also what saves it. Escape is the exception, since it marks the text as dismissed before
 * closing. The delete itself runs in the caller, which reports its progress back through
 * `deleting`.
 */
import { Trash2 } from 'lucide-react'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { STATUS_COLOR_HEX, statusColorNameFor } from '../../../bridge/tasks/task-colors'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { Spinner } from '../../../renderer/shared/states/spinner'
import { StatusColorRadios } from '../../../renderer/shared/tasks/status-color-radios'
import { useLatest } from '../../../renderer/shared/use-latest'
import type { StatusColumn } from '../status-vocabulary'
import type { StatusEditor } from './status-editor'
import { useEscapeFirst } from './use-escape-first'

const MENU_COPY = {
  edit: (label: string) => `Edit ${label}`,
  name: 'Status name',
  remove: 'Delete',
}

type StatusOptionMenuProps = {
  readonly column: StatusColumn
  /** Why it can't be deleted. */
  readonly blockReason: string | null
  readonly editor: StatusEditor
  readonly deleting: boolean
  readonly onDelete: () => void
  readonly onClose: () => void
  readonly id: string
  readonly testId: string
}

/** Renames, colours and deletes one status. */
export function StatusOptionMenu(props: StatusOptionMenuProps) {
  const { column, blockReason, editor, deleting, onDelete, onClose, id, testId } = props
  const name = useStatusName(props)
  useEscapeFirst(() => {
    // Must come before onClose: closing moves the focus and removes the box, and either would save
    // the text that Escape should drop.
    name.dismiss()
    onClose()
  })

  return (
    // biome-ignore lint/a11y/useSemanticElements: it stands inside a dialog.
    <div
      role="group"
      aria-label={MENU_COPY.edit(column.label)}
      id={id}
      data-testid={testId}
      className="flex w-full shrink-0 flex-col gap-2 border-border border-t p-2 sm:w-40 sm:border-t-0 sm:border-l"
    >
      <input
        {...name.boxProps}
        name="status-name"
        aria-label={MENU_COPY.name}
        dir="auto"
        autoComplete="off"
        spellCheck={false}
        readOnly={deleting}
        className={cx(FIELD_CLASS, 'min-h-8 w-full')}
      />
      <button
        type="button"
        aria-busy={deleting || undefined}
        aria-disabled={deleting || undefined}
        data-testid={`${testId}-delete`}
        className="flex min-h-8 items-center gap-2 rounded-control px-2 text-destructive -outline-offset-2 unusable:cursor-not-allowed unusable:opacity-50 usable:hover:bg-hover any-pointer-coarse:min-h-11"
        {...heldBack(blockReason)}
        onClick={() => !blockReason && !deleting && onDelete()}
      >
        {deleting ? <Spinner /> : <StripIcon icon={Trash2} size={16} />}
        {MENU_COPY.remove}
      </button>
      <hr className="border-border" />
      <StatusColorRadios
        compact
        checked={statusColorNameFor(column.color)}
        disabled={deleting}
        testId={testId}
        onPick={(color) => {
          // Not awaited, so the menu closes at once and doesn't wait for the colour to be stored.
          void editor.recolor(column.key, STATUS_COLOR_HEX[color])
          onClose()
        }}
      />
    </div>
  )
}

/** Saves the typed name when the box loses the focus or is removed, whichever comes first. */
function useStatusName({ column, editor, deleting, onClose }: StatusOptionMenuProps) {
  const [text, setText] = useState(column.label)
  const boxRef = useRef<HTMLInputElement>(null)
  // A ref and not state, so the blur or removal that follows at once already sees it.
  const isDismissed = useRef(false)
  // The name last sent, starting as the label. It keeps blur and removal from both sending: with
  // label “To do” and text “Doing”, the blur stores “Doing” here, and the save at removal finds it
  // equal and returns.
  const asked = useRef(column.label)

  async function save() {
    if (isDismissed.current || deleting || text === column.label || text === asked.current) return
    asked.current = text
    // A rejected promise counts as a refused name. Resetting `asked` below then lets the same name
    // be sent again.
    if (await editor.rename(column.key, text).catch(() => false)) return
    asked.current = column.label
    // Text typed while the request ran is kept. Only the refused name gives way to the label.
    setText((now) => (now === text ? column.label : now))
  }

  useEffect(() => {
    boxRef.current?.focus()
    boxRef.current?.select()
  }, [])
  // A press outside the picker removes the box before it loses the focus.
  const latestSave = useLatest(save)
  // Does nothing at mount; the cleanup saves. It goes through the ref because a save captured at
  // mount would still hold the initial text.
  useEffect(() => () => void latestSave.current(), [latestSave])

  function onKeyDown(event: KeyboardEvent) {
    // Enter during composition confirms the input method's text and mustn't close the menu.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
    event.preventDefault()
    event.stopPropagation()
    // Needs no save of its own, as closing takes the focus and the box away.
    onClose()
  }
  return {
    dismiss() {
      isDismissed.current = true
    },
    boxProps: {
      ref: boxRef,
      value: text,
      onChange: ({ target }: { readonly target: HTMLInputElement }) => setText(target.value),
      onBlur: () => void save(),
      onKeyDown,
    },
  }
}
