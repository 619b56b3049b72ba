/*
 * Draws the bar for the ticked tasks: a count, five menus, Delete with a question before it, a
 * hint and Clear. One menu can be open at a time, and its name decides which picker is drawn. A
 * pick closes the picker first and then runs the matching bulk action, which tells its own
 * outcome. While the bar is there it marks the toast region, and when it goes it removes that mark
 * and may hand the focus back to the view.
 */
import { useEffect, useLayoutEffect, useState } from 'react'
import type { SpaceTree } from '../../../bridge/tasks/space-tree'
import type { TaskPerson, TaskStatus } from '../../../bridge/tasks/task'
import { Button } from '../../shared/controls/button'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { QuestionDialog } from '../../shared/overlays/question-dialog'
import { toastRegion } from '../../shared/overlays/toast-region'
import { moveGroups } from '../add/move-groups'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { TaskPersonMenu, TaskPriorityMenu, TaskStatusMenu } from '../pickers/attribute-menus'
import { TaskDueMenu } from '../pickers/date-menus'
import { type Anchored, PickerCard } from '../pickers/picker-card'
import { CutText, PickerList } from '../pickers/picker-list'
import { useOpenMenu } from '../pickers/use-open-menu'
import { SELECTION_COPY } from './selection-copy'
import type { BulkActions } from './use-bulk-actions'

type MenuName = 'assign' | 'status' | 'priority' | 'due' | 'move'

/**
 * The order here is the order in the bar. Each name opens its menu and picks the case in
 * `BarMenu`, so a new entry needs a case there too.
 */
const MENUS: readonly { readonly name: MenuName; readonly label: string; readonly icon: TaskIconName }[] = [
  { name: 'assign', label: SELECTION_COPY.assign, icon: 'person' },
  { name: 'status', label: SELECTION_COPY.setStatus, icon: 'status' },
  { name: 'priority', label: SELECTION_COPY.priority, icon: 'flag' },
  { name: 'due', label: SELECTION_COPY.dueDate, icon: 'date' },
  { name: 'move', label: SELECTION_COPY.moveToList, icon: 'moveTo' },
]

type SelectionBarProps = {
  /**
   * Above 0 whenever the bar is drawn; the delete question and the move search use it as well.
   */
  readonly count: number
  readonly people: readonly TaskPerson[]
  /** Those that the lists of all selected tasks have. */
  readonly statuses: readonly TaskStatus[]
  /** The assignee of all selected tasks: null for nobody, undefined when they differ. */
  readonly assigneeId: string | null | undefined
  readonly spaces: SpaceTree
  /** The list that holds all selected tasks, and is no place to move them to. */
  readonly onlyListId: string | null
  readonly today: string
  /** Why Delete is off. */
  readonly deleteOff: string | null
  readonly actions: BulkActions
  readonly onClear: () => void
  /**
   * Fills the space between Delete and Clear, and is cut when it doesn't fit.
   */
  readonly hint: string | null
}

/**
 * Keeps only the open menu and the delete question as state; both are lost when the bar goes with
 * the last tick.
 */
export function SelectionBar(props: SelectionBarProps) {
  const { count, statuses, deleteOff, actions, onClear, hint } = props
  const menu = useOpenMenu<MenuName>()
  const [isAsking, setAsking] = useState(false)
  // Set once the server has answered that bulk changes aren't available. It turns off all menus
  // and Delete, and its reason is shown before any other. Clear stays on.
  const allOff = actions.unavailable ? SELECTION_COPY.needsNewer : null
  // With no status in common there is nothing to pick, so only the status button is turned off.
  const statusOff = statuses.length === 0 ? SELECTION_COPY.noSharedStatus : null
  // Nothing happens on mount: the effect just returns `handFocusToView` as its cleanup, and the
  // empty dependencies make that run when the bar is removed.
  useEffect(() => handFocusToView, [])
  // Toasts stay above the bar, and behind its menus.
  useLayoutEffect(() => {
    // The mark is set in a layout effect, so toasts are in place before the bar is painted. The
    // value is empty while no menu is open; the attribute itself is there as long as the bar is.
    const { dataset } = toastRegion()
    dataset.raised = menu.name ? 'behind-menu' : ''
    // Also runs between two menus, just before the new value is set. `void` is needed because
    // `delete` gives a boolean and a cleanup should return nothing.
    return () => void delete dataset.raised
  }, [menu.name])

  // The question closes at once, without waiting for the deletes, which report by message.
  function confirmDelete() {
    setAsking(false)
    void actions.deleteSelected()
  }

  return (
    <section
      aria-label={SELECTION_COPY.bar}
      // Under the view, so that the first tick moves no row away from the pointer.
      className="@container order-last mx-4 my-2 flex shrink-0 flex-wrap items-center gap-x-0.5 gap-y-1 rounded-card border border-border bg-subtle p-1 sm:mx-8"
    >
      <p aria-live="polite" className="flex items-center gap-1.5 px-2 text-accent tabular-nums type-strong">
        <TaskIcon name="check" />
        {SELECTION_COPY.selected(count)}
      </p>
      {MENUS.map(({ name, label, icon }) => (
        <Button
          key={name}
          variant="quiet"
          size="small"
          {...menu.triggerProps(name)}
          disabledReason={allOff ?? (name === 'status' ? statusOff : null)}
        >
          <TaskIcon name={icon} className="size-3.5 @max-5xl:hidden" />
          {label}
        </Button>
      ))}
      <Button
        variant="delete"
        size="small"
        className="ml-1"
        disabledReason={allOff ?? deleteOff}
        onClick={() => setAsking(true)}
      >
        {SELECTION_COPY.delete}
      </Button>
      <CutText className="w-0 grow px-2 text-right! text-secondary type-caption">{hint}</CutText>
      <Button variant="quiet" size="small" onClick={onClear}>
        {SELECTION_COPY.clear}
      </Button>

      {menu.name && menu.card && <BarMenu key={menu.name} name={menu.name} card={menu.card} {...props} />}
      <QuestionDialog
        open={isAsking}
        variant="confirm-delete"
        copy={{
          title: SELECTION_COPY.deleteTitle(count),
          text: SELECTION_COPY.deleteBody,
          cancel: SELECTION_COPY.cancel,
          confirm: SELECTION_COPY.deleteConfirm,
        }}
        onCancel={() => setAsking(false)}
        onConfirm={confirmDelete}
      />
    </section>
  )
}

/** The bar goes with the last tick, and takes the focused button along. */
function handFocusToView() {
  // Goes to the first task title in the document, if there is one. `preventScroll` keeps the view
  // where it is.
  if (keyboardStillIn()) document.querySelector<HTMLElement>('[data-task-title]')?.focus({ preventScroll: true })
}

/**
 * Takes out what every picker needs; `bar` holds the remaining props, of which each case uses its
 * own few.
 */
function BarMenu({ name, card, actions, ...bar }: SelectionBarProps & { name: MenuName; card: Anchored }) {
  // Closes the card before running the action, so the menu isn't left open during the request. The
  // action's promise is dropped on purpose, as it gives its own messages.
  function closeAnd<Value>(run: (value: Value) => unknown) {
    return (value: Value) => {
      card.onClose()
      run(value)
    }
  }
  switch (name) {
    case 'assign':
      return (
        <TaskPersonMenu {...card} people={bar.people} currentId={bar.assigneeId} onPick={closeAnd(actions.assign)} />
      )
    case 'status':
      // `current` is null because the bar isn't told of a status that the tasks share; the same
      // goes for the priority and the due day below. Only the assignee is compared.
      return <TaskStatusMenu {...card} statuses={bar.statuses} current={null} onPick={closeAnd(actions.setStatus)} />
    case 'priority':
      return <TaskPriorityMenu {...card} current={null} onPick={closeAnd(actions.setPriority)} />
    case 'due':
      return (
        <TaskDueMenu
          {...card}
          day={null}
          today={bar.today}
          label={SELECTION_COPY.dueDateMenu}
          clearLabel={SELECTION_COPY.noDate}
          onPick={closeAnd(actions.setDueDay)}
        />
      )
    case 'move':
      return <SelectionMoveMenu {...card} {...bar} onPick={closeAnd(actions.moveToList)} />
  }
}

type SelectionMoveMenuProps = Anchored &
  Pick<SelectionBarProps, 'count' | 'spaces' | 'onlyListId'> & {
    readonly onPick: (list: { readonly id: string; readonly name: string }) => void
  }

function SelectionMoveMenu({ anchor, onClose, count, spaces, onlyListId, onPick }: SelectionMoveMenuProps) {
  // The list that already holds all the tasks is passed as the one to leave out; it is null when
  // they are spread over several.
  const groups = moveGroups(spaces, { without: onlyListId })
  function pick(id: string) {
    // The picker reports only a key, so the option is looked up again for its text, which becomes
    // the destination in the "Moved …" message. A key that isn't found does nothing.
    const option = groups.flatMap(({ options }) => options).find(({ key }) => key === id)
    if (option) onPick({ id, name: option.text })
  }
  return (
    <PickerCard anchor={anchor} onClose={onClose} label={SELECTION_COPY.moveMenu} width="w-80" tall>
      <PickerList
        label={SELECTION_COPY.moveMenu}
        searchLabel={SELECTION_COPY.moveSearch(count)}
        noMatch={SELECTION_COPY.noMatchingLists}
        groups={groups}
        onPick={pick}
      />
    </PickerCard>
  )
}
