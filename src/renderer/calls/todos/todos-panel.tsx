/*
 * Shows the review of a call's to-dos with a toolbar that selects, copies and pushes them. The
 * selection lives at the top and reaches the rows through context and the toolbar through props.
 * PushTodosControl wraps the body and hands back its trigger, which is placed in the toolbar, so
 * the dialog stays mounted even when the toolbar goes. Copying uses the selection, but pushing
 * doesn't: it gets only the count of raised to-dos.
 */
import { type ReactNode, useEffect, useState } from 'react'
import { errorName } from '../../../bridge/error-name'
import { IconButton } from '../../shared/controls/icon-button'
import { TickBox } from '../../shared/fields/tick-box'
import { CallIcon } from '../../shared/icons/call-icon'
import { writeToClipboard } from '../../shared/write-to-clipboard'
import { useIsOpen } from '../call-page/bot/use-is-open'
import { KindPanelBody, type KindPanelProps } from '../review/kind-panel-body'
import type { ReviewItem } from '../review/review-items'
import { PushTodosControl } from './push-todos-control'
import { todoLine } from './todo-line'
import {
  displayedTodos,
  type TodoSelection,
  TodoSelectionContext,
  todoBlocks,
  useTodoSelection,
} from './todo-selection'
import { copiedLine, selectedCountLine, TODOS_TOOLBAR_COPY, todoCountLine } from './todos-copy'

const COPIED_MS = 3_000

/** The review of to-dos: the body of any kind, with tick boxes and a toolbar. */
export function TodosPanel(props: KindPanelProps) {
  const { kind, context, decisions } = props
  const { push, announce } = decisions
  const todos = displayedTodos(kind)
  const selection = useTodoSelection(todoBlocks(kind))

  // Without rows there is no toolbar, and so no push trigger either. That can happen after a
  // re-read, which is why the control is also given the pending block's id for the focus.
  const toolbar = (pushTrigger: ReactNode) =>
    todos.length > 0 && (
      <TodosToolbar
        totalCount={kind.items.length}
        callUtcYear={context.callUtcYear}
        {...{ todos, selection, pushTrigger, announce }}
      />
    )
  return (
    <TodoSelectionContext value={selection}>
      <PushTodosControl
        pushableCount={kind.raised.length}
        focusFallbackId={decisions.pendingBlockId('actionItems')}
        {...{ push, announce }}
      >
        {(trigger) => <KindPanelBody {...props} toolbar={toolbar(trigger)} />}
      </PushTodosControl>
    </TodoSelectionContext>
  )
}

type ToolbarProps = {
  readonly todos: readonly ReviewItem[]
  /** Also counts the rejected and the failed. */
  readonly totalCount: number
  readonly callUtcYear: number | null
  readonly selection: TodoSelection
  readonly pushTrigger: ReactNode
  readonly announce: (text: string) => void
}

function TodosToolbar({ todos, totalCount, callUtcYear, selection, pushTrigger, announce }: ToolbarProps) {
  const { selected, state, toggleAll } = selection
  const { outcome, copy } = useCopyTodos(announce)
  const todosToCopy = state === 'none' ? todos : todos.filter(({ key }) => selected.has(key))
  return (
    <div className="grid gap-1">
      <fieldset aria-label={TODOS_TOOLBAR_COPY.groupLabel} className="flex min-w-0 flex-wrap items-center gap-x-1">
        <TickBox
          aria-label={TODOS_TOOLBAR_COPY.selectAll}
          checked={state === 'some' ? 'mixed' : state === 'all'}
          onChange={toggleAll}
        />
        <span className="flex-1 ps-1.5 text-secondary">
          {state === 'none' ? todoCountLine(totalCount) : selectedCountLine(selected.size)}
        </span>
        <IconButton
          size="icon-small"
          label={TODOS_TOOLBAR_COPY.copyLabel}
          data-tip={TODOS_TOOLBAR_COPY.copyTitle}
          onClick={() => copy(todosToCopy.map((todo) => todoLine(todo, callUtcYear)))}
        >
          <CallIcon name={outcome?.status === 'copied' ? 'check' : 'copy'} className="size-4" />
        </IconButton>
        {pushTrigger}
      </fieldset>
      {outcome?.status === 'copied' && <p className="type-caption text-success">{outcome.text}</p>}
      {outcome?.status === 'failed' && <p className="type-caption text-destructive">{TODOS_TOOLBAR_COPY.copyFailed}</p>}
    </div>
  )
}

/**
 * A success keeps its own text, because the selection may change while the message is still shown.
 */
type CopyOutcome = { readonly status: 'copied'; readonly text: string } | { readonly status: 'failed' }

function useCopyTodos(announce: (text: string) => void) {
  const [outcome, setOutcome] = useState<CopyOutcome | null>(null)
  const isOpen = useIsOpen()

  useEffect(() => {
    // Only a success disappears by itself. A failure stays until the next copy.
    if (outcome?.status !== 'copied') return
    const timer = setTimeout(() => setOutcome(null), COPIED_MS)
    // Cancels the timer on a new outcome or on unmount, so an old timer can't cut a newer message
    // short.
    return () => clearTimeout(timer)
  }, [outcome])

  function finish(next: CopyOutcome) {
    // Read after the clipboard has answered, by which time the person may have left.
    if (!isOpen.current) return
    setOutcome(next)
    announce(next.status === 'copied' ? next.text : TODOS_TOOLBAR_COPY.copyFailed)
  }

  async function copy(lines: readonly string[]) {
    // Clears the earlier outcome first, so that an old check mark or error isn't taken for the
    // result of this copy.
    setOutcome(null)
    try {
      // One to-do to a line, so the number of lines is also the number in the message.
      await writeToClipboard(lines.join('\n'))
      finish({ status: 'copied', text: copiedLine(lines.length) })
    } catch (error) {
      console.warn('calls.copy_todos_failed', errorName(error))
      finish({ status: 'failed' })
    }
  }

  return { outcome, copy }
}
