/*
 * Creates tasks from names typed into a box that stays open for the next one. The box hands its
 * text to a queue, and the queue calls `add`, which answers null for a created task or the message
 * to show beside a retry. As long as the queue isn't idle the list item is held, and a box that
 * has lost the focus waits for the queue before it closes. Escape and Cancel close it at once. At
 * a section's foot the box takes turns with a button, while in a status group the parent decides
 * whether it exists.
 */
import { type FocusEvent, type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react'
import type { TaskList, TaskStatus } from '../../../../bridge/tasks/task'
import { TASK_TITLE_MAX } from '../../../../bridge/tasks/task-change'
import { Button } from '../../../shared/controls/button'
import { heldBack } from '../../../shared/controls/held-back'
import { cx } from '../../../shared/cx'
import { mayTypeOn } from '../../../shared/focus/leave-field'
import type { BegunWork } from '../../../shared/unsent/begin-work'
import { RefusedTexts } from '../../common/refused-texts'
import { TaskIcon } from '../../common/task-icon'
import { addTaskTo } from '../../common/task-labels'
import { TASKS_COPY } from '../../common/tasks-copy'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { useTextQueue } from '../../common/use-text-queue'
import type { TaskAdding } from '../../data/use-task-work'
import { loggedByName, saveFailure } from '../../edits/save-failure'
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

  // Serves the foot alone. In a status group the spread of `group` comes later among the props and
  // puts its own `onClose` in place of this one.
  function close(isExplicit: boolean) {
    setComposing(false)
    // The button isn't on the page until the box has been replaced, so the focus can't be moved
    // right here.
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
  const boxRef = useRef<HTMLDivElement>(null)
  const inputRef = useRef<HTMLInputElement>(null)
  const sayIfGone = useSayIfGone()
  const queue = useTextQueue(add, tidyTitle)
  const { text, refused, waiting, isIdle } = queue
  // The hold follows the queue and not just the field, so names that are still being sent keep the
  // item too.
  useHold(!isIdle, onHold)
  const hasFailed = refused.length > 0

  /** Null when the task was added, else why not. */
  async function add(title: string, { workspaceId }: BegunWork): Promise<string | null> {
    // At the section's foot there is no status, and the property is then left out altogether.
    const task = { listId: list.id, title, ...(status && { status: status.key }) }
    // The task goes to the workspace that was recorded when the work began. A rejected call ends
    // as an answer as well, so the lines below handle both kinds of failure.
    const answer = await vemra.tasks.create(task, workspaceId).catch(loggedByName('tasks.quick_add_failed'))
    if (answer.status === 'ok') {
      adding.onAdded(answer.task, list.name)
      return null
    }
    // A failure that allows a retry is also treated as one after which the task may exist all the
    // same, and `onUnconfirmed` is told of it. A plain refusal isn't reported there.
    const { message, canRetry: mayHaveArrived } = saveFailure(answer, true)
    sayIfGone(message, title)
    if (mayHaveArrived) adding.onUnconfirmed()
    return message
  }

  // A click on Save has moved the focus to that button. It goes back to the input first, so that
  // the next name can be typed straight away.
  function submit() {
    inputRef.current?.focus()
    queue.submit()
  }

  // Each added task moves the box down.
  useEffect(() => {
    // Scrolls once nothing is waiting, and just while the input has the focus, so that somebody
    // who works elsewhere by now isn't pulled back here.
    if (waiting === 0 && document.activeElement === inputRef.current) {
      inputRef.current?.scrollIntoView?.({ block: 'nearest' })
    }
  }, [waiting])

  // Left with a name in it, the box closes once that has been added.
  const isLeft = useRef(false)
  // `isLeft` changes on blur alone and can still be true after the focus has come back, hence the
  // second look at the active element. As an effect event this reads the latest `onClose` without
  // making the effect below run for it.
  const closeIfLeft = useEffectEvent(() => {
    if (isLeft.current && !boxRef.current?.contains(document.activeElement)) onClose(false)
  })
  useEffect(() => {
    if (isIdle) closeIfLeft()
  }, [isIdle])

  function onKeyDown(event: KeyboardEvent) {
    // While an input method composes, Enter and Escape belong to it: Enter may just confirm the
    // characters.
    if (event.nativeEvent.isComposing) return
    // Enter on one of the buttons must remain a press of that button. Without the check on the
    // target, Enter on Cancel would submit the name.
    if (event.key === 'Enter' && event.target === inputRef.current) submit()
    if (event.key !== 'Escape') return
    event.preventDefault()
    // Keeps the same Escape from also reaching the key handlers of the elements around the box.
    event.stopPropagation()
    onClose(true)
  }

  // A move between the input and the buttons stays inside and doesn't count as leaving. When the
  // focus does leave, an idle box closes at once. Otherwise its text is submitted, and the effect
  // on `isIdle` closes the box later.
  function onBlur(event: FocusEvent) {
    isLeft.current = !mayTypeOn(event) && !event.currentTarget.contains(event.relatedTarget)
    if (!isLeft.current) return
    if (isIdle) onClose(false)
    else queue.submit()
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys and the focus come from the input and its buttons.
    <div
      ref={boxRef}
      onKeyDown={onKeyDown}
      onBlurCapture={onBlur}
      className={cx('flex min-w-0 grow items-center gap-1.5', hasFailed && '-mr-2 sm:-mr-5')}
    >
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
        placeholder={ROW_COPY.taskNamePlaceholder}
        maxLength={TASK_TITLE_MAX}
        value={text}
        onChange={({ target }) => queue.change(target.value)}
        className={cx(
          INLINE_FIELD_CLASS,
          'ml-0.5 shrink-0',
          hasFailed ? 'w-[18cqw]' : 'w-[calc(var(--title-width)-4rem)]',
        )}
      />
      <Button
        variant="quiet"
        size="small"
        aria-label={ROW_COPY.cancel}
        data-tip={hasFailed ? ROW_COPY.cancel : undefined}
        onClick={() => onClose(true)}
      >
        {/* The failure needs the room. */}
        {hasFailed ? <TaskIcon name="close" className="size-3.5" /> : ROW_COPY.cancel}
      </Button>
      <Button variant="secondary" size="small" aria-disabled={tidyTitle(text) === ''} onClick={submit}>
        {ROW_COPY.save}
      </Button>
      <span role="status" className="text-muted type-caption empty:hidden">
        {waiting > 0 && TASKS_COPY.adding}
      </span>
      {/* The line has room for one. An older one comes back after it. */}
      <RefusedTexts
        refused={refused.slice(-1)}
        onRetry={(text) => {
          // The focus leaves the retry button before the retry starts, so it isn't lost should the
          // button disappear with its text.
          inputRef.current?.focus()
          queue.retry(text)
        }}
      />
    </div>
  )
}
