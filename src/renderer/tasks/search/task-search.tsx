/*
 * Finds tasks in one space as the person types, and opens one by key or click. The button opens a
 * card with the panel in it. The panel holds the typed text and passes it trimmed to the search
 * hook, whose state decides the options, the active one and the notes below. Focus stays in the
 * input throughout, and the active option is only pointed to by its id. A chosen task passes the
 * panel's check for a list, then the button's handler, which closes the card and hands the task to
 * the caller.
 */
import { type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { type FoundTask, TASK_SEARCH_LIMIT, TASK_SEARCH_MAX } from '../../../bridge/tasks/task-search'
import { Button } from '../../shared/controls/button'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { TaskIcon } from '../common/task-icon'
import { ToolWord } from '../common/tool-word'
import { PickerCard, PickerNote } from '../pickers/picker-card'
import { CutText, OPTION_CLASS, SEARCH_INPUT_CLASS, SEARCH_ROW_CLASS, useScrollToActive } from '../pickers/picker-list'
import { useOpenMenu } from '../pickers/use-open-menu'
import { useTaskSearch } from './use-task-search'

/**
 * A failed search looks up its message here by its reason, so the keys `failed` and `notAvailable`
 * must keep the names of those reasons.
 */
const SEARCH_COPY = {
  button: 'Search',
  label: 'Search tasks',
  placeholder: 'Search this space by name or ID',
  results: 'Found tasks',
  searching: 'Searching…',
  none: 'No tasks match.',
  more: 'There may be more. Type more of the name to find them.',
  failed: 'Couldn’t search. Check your connection and try again.',
  notAvailable: 'Searching from the app needs a newer version of Vemra.',
  hiddenList: 'This task is in a list that isn’t shared with you.',
}

type SearchProps = {
  readonly spaceId: string
  /** Names a list with its folder, since lists of several folders meet here. */
  readonly nameOfList?: (listId: string) => string | null
  /**
   * Gets only tasks whose `listId` isn't null, since the panel holds the others back.
   */
  readonly onOpen: (task: FoundTask) => void
}

export function TaskSearchButton({ spaceId, nameOfList, onOpen }: SearchProps) {
  const { card, close, triggerProps } = useOpenMenu<'search'>()
  function open(task: FoundTask) {
    close()
    onOpen(task)
  }
  return (
    <>
      <Button variant="quiet" size="bar" className="relative" {...triggerProps('search')}>
        <TaskIcon name="search" />
        <ToolWord>{SEARCH_COPY.button}</ToolWord>
      </Button>
      {card && (
        <PickerCard {...card} label={SEARCH_COPY.label} width="w-120" keepOpen tall>
          <SearchPanel spaceId={spaceId} nameOfList={nameOfList} onOpen={open} />
        </PickerCard>
      )}
    </>
  )
}

export function SearchPanel({ spaceId, nameOfList, onOpen }: SearchProps) {
  const listId = useId()
  const inputRef = useRef<HTMLInputElement>(null)
  const [text, setText] = useState('')
  // Trimming makes "echo" and "echo " the same words, so a space at the end starts no new search,
  // and spaces alone count as empty.
  const state = useTaskSearch(spaceId, text.trim())
  // The index is kept with the state it was chosen in. If index 3 was active and another state
  // object arrives, the two no longer match and the index is 0 in that same render, with no effect
  // to reset it.
  const [moved, setMoved] = useState({ within: state, index: 0 })
  const activeIndex = moved.within === state ? moved.index : 0 // A new result starts at its first task.
  const setActiveIndex = (index: number) => setMoved({ within: state, index })
  const tasks = state.status === 'ready' ? state.tasks : []
  // Undefined when there are no tasks, which also leaves the keys to the input.
  const active = tasks[activeIndex]
  // An old result stays on screen during the pause. With "organ" typed over the result for "echo",
  // this is false until the result for "organ" is there.
  const isCurrent = state.status === 'ready' && state.words === text.trim()
  // The options, `aria-activedescendant` and the scrolling must agree on this id. The prefix from
  // `useId` keeps it apart from the ids of another panel.
  const optionId = ({ id }: FoundTask) => `${listId}-${id}`

  // Runs once, before the first paint, so typing can start at once. `preventScroll` keeps the page
  // from jumping to the input.
  useLayoutEffect(() => inputRef.current?.focus({ preventScroll: true }), [])
  useScrollToActive(active && optionId(active))

  // Enter and a click both end here. `aria-disabled` on an option stops no click by itself, so
  // this check is what keeps a task without a list from opening.
  function open(task: FoundTask) {
    if (task.listId !== null) onOpen(task)
  }
  function onKeyDown(event: KeyboardEvent) {
    const { key } = event
    // While an input method is composing, Enter and the arrows belong to it: Enter may only
    // confirm the characters. Keys that aren't named here keep their usual effect in the input.
    if (!active || event.nativeEvent.isComposing || !['Enter', 'ArrowDown', 'ArrowUp'].includes(key)) return
    // Otherwise the arrows would also move the caret in the text.
    event.preventDefault()
    // While newer words are being looked for, Enter must not open a hit for the old ones.
    if (key === 'Enter') isCurrent && open(active)
    else setActiveIndex(nextRovingIndex(key, activeIndex, tasks.length) ?? 0)
  }

  return (
    <>
      <label className={`${SEARCH_ROW_CLASS} last:border-b-0`}>
        <TaskIcon name="search" className="size-4 text-secondary" />
        <input
          ref={inputRef}
          role="combobox"
          aria-label={SEARCH_COPY.label}
          aria-expanded={tasks.length > 0}
          aria-controls={listId}
          aria-activedescendant={active && optionId(active)}
          placeholder={SEARCH_COPY.placeholder}
          maxLength={TASK_SEARCH_MAX}
          autoComplete="off"
          spellCheck={false}
          value={text}
          onChange={({ target }) => setText(target.value)}
          onKeyDown={onKeyDown}
          className={SEARCH_INPUT_CLASS}
        />
      </label>
      {tasks.length > 0 && (
        <div id={listId} role="listbox" aria-label={SEARCH_COPY.results} className="py-1">
          {tasks.map((task, index) => (
            // biome-ignore lint/a11y/useFocusableInteractive lint/a11y/useKeyWithClickEvents: the box above has the keys.
            <div
              key={task.id}
              id={optionId(task)}
              role="option"
              aria-selected={task === active}
              data-active={task === active}
              {...(task.listId === null && { 'aria-disabled': true, 'data-tip': SEARCH_COPY.hiddenList })}
              onPointerMove={() => setActiveIndex(index)}
              onMouseDown={(event) => event.preventDefault()} // The focus stays where the keys work.
              onClick={() => open(task)}
              className={OPTION_CLASS}
            >
              <span className="min-w-12 shrink-0 text-muted tabular-nums type-caption">{task.key}</span>
              <CutText className="grow">{task.title}</CutText>
              {task.listName && (
                <CutText className="max-w-48 shrink-0 text-muted type-caption">
                  {(task.listId && nameOfList?.(task.listId)) ?? task.listName}
                </CutText>
              )}
            </div>
          ))}
        </div>
      )}
      {tasks.length >= TASK_SEARCH_LIMIT && <PickerNote role="status">{SEARCH_COPY.more}</PickerNote>}
      {state.status === 'searching' && <PickerNote role="status">{SEARCH_COPY.searching}</PickerNote>}
      {state.status === 'ready' && tasks.length === 0 && <PickerNote role="status">{SEARCH_COPY.none}</PickerNote>}
      {state.status === 'failed' && <PickerNote role="alert">{SEARCH_COPY[state.reason]}</PickerNote>}
    </>
  )
}
