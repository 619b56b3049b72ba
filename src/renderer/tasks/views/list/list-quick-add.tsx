import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react'
import { errorName } from '../../../../bridge/error-name'
import type { TaskList, TaskStatus } from '../../../../bridge/tasks/task'
import { TASK_TITLE_MAX } from '../../../../bridge/tasks/task-change'
import { Button } from '../../../shared/controls/button'
import { heldBack } from '../../../shared/controls/held-back'
import { cx } from '../../../shared/cx'
import { TaskIcon } from '../../common/task-icon'
import { addTaskTo } from '../../common/task-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import { useSayIfGone } from '../../common/use-say-if-gone'
import type { TaskAdding } from '../../data/use-task-work'
import { saveFailure, THROWN } from '../../edits/save-failure'
import { useFocusLater } from '../../pickers/use-focus-later'
import { ToneDot } from '../../pickers/value-marks'
import { tidyTitle } from '../../values/task-text'
import { ROW_COPY } from '../row-copy'
import { INLINE_FIELD_CLASS } from '../task-title-input'
import { useHold } from '../use-hold'
import { CARET_CLASS, LINE_CLASS } from './list-look'

const addTaskInListLabel = (status: string, listName: string) => `${addTaskTo(listName)}, in ${status}`

/** Explicit is by Escape or Cancel, after which the focus goes back to what opened the box. */
type OnClose = (isExplicit: boolean) => void

type ListQuickAddProps = {
  readonly list: TaskList
  readonly adding: TaskAdding
  /** In a status group the box is open from the start. Without it this is the section's foot. */
  readonly group?: { readonly status: TaskStatus; readonly onClose: OnClose }
  /** The item is held while its box has text, which scrolling must not lose. */
  readonly onHold: (isHeld: boolean) => void
}

/** Adds tasks by their names, one after another. */
export function ListQuickAdd({ group, ...props }: ListQuickAddProps) {
  const { list } = props
  const [isComposing, setComposing] = useState(false)
  const { ref, focusLater } = useFocusLater()

  function close(isExplicit: boolean) {
    setComposing(false)
    if (isExplicit) focusLater('button')
  }

  return (
    <div ref={ref} className={LINE_CLASS}>
      {group || isComposing ? (
        <QuickAddBox {...props} onClose={close} {...group} />
      ) : (
        <button
          type="button"
          aria-label={addTaskTo(list.name)}
          onClick={() => setComposing(true)}
          {...heldBack(list.canAdd ? null : TASKS_COPY.addRefused)}
          className="flex min-h-7 items-center gap-1 rounded-control pr-2 text-muted transition-colors duration-80 usable:hover:bg-hover usable:hover:text-primary unusable:cursor-not-allowed"
        >
          <TaskIcon name="plus" className="mx-1.25 size-3.5" />
          {TASKS_COPY.addTask}
        </button>
      )}
    </div>
  )
}

type QuickAddBoxProps = Omit<ListQuickAddProps, 'group'> & { readonly status?: TaskStatus; readonly onClose: OnClose }

function QuickAddBox({ list, adding, status, onClose, onHold }: QuickAddBoxProps) {
  const inputRef = useRef<HTMLInputElement>(null)
  const isRunning = useRef(false)
  const [text, setText] = useState('')
  const [isSaving, setSaving] = useState(false)
  const [failure, setFailure] = useState<string | null>(null)
  const sayIfGone = useSayIfGone()
  const title = tidyTitle(text)
  useHold(title !== '', onHold)

  /** Resolves to whether the task was added. */
  async function add(): Promise<boolean> {
    if (title === '' || isRunning.current) return false
    isRunning.current = true
    setSaving(true)
    setFailure(null)
    const answer = await vemra.tasks
      .create({ listId: list.id, title, ...(status && { status: status.key }) })
      .catch((error) => {
        console.error('tasks.quick_add_failed', { error: errorName(error) })
        return THROWN
      })
    isRunning.current = false
    setSaving(false)
    if (answer.status === 'ok') {
      setText('')
      adding.onAdded(answer.task, list.name)
      return true
    }
    const { message, canRetry: mayHaveArrived } = saveFailure(answer, true)
    setFailure(message)
    sayIfGone(message, title)
    if (mayHaveArrived) adding.onUnconfirmed()
    return false
  }

  function submit() {
    inputRef.current?.focus()
    void add()
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter' && event.target === inputRef.current) submit()
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    onClose(true)
  }

  async function onBlur({ currentTarget: box, target, relatedTarget }: FocusEvent) {
    const isLeft = !box.contains(relatedTarget) && document.activeElement !== target // Not when the window lost the focus.
    // After a failure the task may be there already, so only the person sends it again.
    if (!isLeft || isRunning.current || failure) return
    if (title === '') return onClose(false)
    if ((await add()) && box.isConnected && !box.contains(document.activeElement)) onClose(false)
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys and the focus come from the input and its buttons.
    <div onKeyDown={onKeyDown} onBlur={onBlur} className="flex min-w-0 grow items-center gap-1.5">
      <span className={cx(CARET_CLASS, '-mr-2')}>
        {status ? <ToneDot tone={status.tone} /> : <TaskIcon name="plus" className="size-3.5" />}
      </span>
      <input
        ref={inputRef}
        type="text"
        // biome-ignore lint/a11y/noAutofocus: the person has just opened it.
        autoFocus
        autoComplete="off"
        spellCheck={false}
        dir="auto"
        aria-label={status ? addTaskInListLabel(status.label, list.name) : addTaskTo(list.name)}
        aria-invalid={failure !== null}
        placeholder={ROW_COPY.taskNamePlaceholder}
        maxLength={TASK_TITLE_MAX}
        readOnly={isSaving}
        value={text}
        onChange={({ target }) => setText(target.value)}
        className={cx(
          INLINE_FIELD_CLASS,
          'ml-0.5 shrink-0',
          failure ? 'w-[24cqw]' : 'w-[calc(var(--title-width)-4rem)]',
        )}
      />
      <Button variant="quiet" size="small" onClick={() => onClose(true)}>
        {ROW_COPY.cancel}
      </Button>
      <Button variant="secondary" size="small" aria-disabled={title === '' || isSaving} onClick={submit}>
        {ROW_COPY.save}
      </Button>
      <span role="status" className="text-muted type-caption empty:hidden">
        {isSaving && TASKS_COPY.adding}
      </span>
      {failure && (
        <span role="alert" data-tip={failure} className="line-clamp-2 text-destructive type-caption">
          {failure}
        </span>
      )}
    </div>
  )
}
