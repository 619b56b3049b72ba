// What stands around the panel's sections: the trail, the buttons, the tabs and the notes.
import { Fragment, type ReactNode, type Ref, useLayoutEffect, useRef } from 'react'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { Button } from '../../shared/controls/button'
import { buttonClass } from '../../shared/controls/button-class'
import { IconButton } from '../../shared/controls/icon-button'
import { RetryButton } from '../../shared/controls/retry-button'
import { SegmentedTabs } from '../../shared/controls/segmented-tabs'
import { cx } from '../../shared/cx'
import { keyboardStillIn } from '../../shared/focus/restore-focus'
import { PANEL_COPY } from '../../shared/tasks/panel-copy'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'
import { CutText } from '../pickers/picker-list'
import { TaskMenuButton, type TaskMenuItem } from '../pickers/task-menu-button'
import { CRUMB_CLASS } from '../screen/all-lists-menu'
import { folderScope, listScope, type PlacedScope, spaceScope } from '../screen/placed-scope'
import type { DetailState } from './use-task-detail'

/**
 * `as const` keeps the ids as literals, from which `PanelTab` is derived. A tab added here widens
 * that type by itself.
 */
const PANEL_TABS = [
  { id: 'details', label: TASKS_COPY.details, icon: 'longText' },
  { id: 'conversation', label: TASKS_COPY.conversation, icon: 'bubble' },
] as const
export type PanelTab = (typeof PANEL_TABS)[number]['id']

/**
 * Hidden from screen readers, which get the steps from the buttons around it.
 */
const SEPARATOR = (
  <span aria-hidden className="text-edge">
    ›
  </span>
)

type PanelSheetProps = {
  readonly titleId: string
  readonly title: string
  /** With another key, the content starts over, scrolled to its top. */
  readonly contentKey: string
  /** What stands before the close button. */
  readonly head?: ReactNode
  /** Stays in view under the head. */
  readonly note?: ReactNode
  /** The content's second block takes the rest of the height, and scrolls by itself. */
  readonly fills?: boolean
  readonly onClose: () => void
  readonly children: ReactNode
}

/** Fills the drawer: a head that stays, and content that scrolls. */
export function PanelSheet({ titleId, title, contentKey, head, note, fills, onClose, children }: PanelSheetProps) {
  // Set on the sheet's outer element, which outlives a change of `contentKey`; the keyed block
  // inside it doesn't.
  const ref = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the button that opened a subtask has gone with the old content.
  useLayoutEffect(() => {
    // Puts the focus on the element around the sheet, so the keyboard isn't left on something that
    // was removed. As a layout effect it runs before the browser paints. It also runs on the first
    // mount.
    if (keyboardStillIn()) ref.current?.parentElement?.focus()
  }, [contentKey])

  // The head and the note don't shrink, so the content block takes what is left and scrolls. With
  // `fills`, the first block gets its natural height and the second the rest, but no less than
  // 20rem, after which the outer block scrolls.
  return (
    <div ref={ref} className="flex h-full flex-col">
      <h2 id={titleId} className="sr-only">
        {title}
      </h2>
      <div className="flex shrink-0 items-center justify-end gap-0.5 pt-3 pr-3 pb-1 pl-6">
        {head}
        <PanelIconButton icon="close" label={TASKS_COPY.close} run={onClose} />
      </div>
      {note && <div className="shrink-0 px-6 pb-2">{note}</div>}
      <div
        key={contentKey}
        tabIndex={-1}
        className={cx(
          'relative grid min-h-0 grow grid-cols-1 gap-4 overflow-y-auto overscroll-contain px-6 outline-hidden',
          fills ? 'grid-rows-[auto_minmax(20rem,1fr)]' : 'content-start pb-8',
        )}
      >
        {children}
      </div>
    </div>
  )
}

/** Where the task's list is. Each step opens its place. */
export function TaskTrail({ placed, onOpen }: { placed: PlacedScope; onOpen: (scope: TaskScope) => void }) {
  const { space, folder, list } = placed
  // The space is always the first step; the folder and the list follow if they are set. A list
  // outside any folder gives two steps, space and list, and a place that is a space alone gives
  // one.
  const steps = [
    { ...space, scope: spaceScope(space.id) },
    ...(folder ? [{ ...folder, scope: folderScope(space.id, folder.id) }] : []),
    ...(list ? [{ ...list, scope: listScope(space.id, list.id) }] : []),
  ]
  // Separators stand between the steps, and the last step has the stronger colour because it is
  // the nearest place.
  return (
    <nav aria-label={TASKS_COPY.taskLocation} className="-ml-1.5 flex min-w-0 items-center type-caption">
      {steps.map(({ id, name, scope }, index) => (
        <Fragment key={id}>
          {index > 0 && SEPARATOR}
          <button
            type="button"
            onClick={() => onOpen(scope)}
            className={cx(CRUMB_CLASS, index === steps.length - 1 ? 'text-secondary' : 'text-muted')}
          >
            <CutText>{name}</CutText>
          </button>
        </Fragment>
      ))}
    </nav>
  )
}

type SubtaskPathProps = {
  /** The outermost first. */
  readonly parents: readonly { readonly id: string; readonly title: string }[]
  /**
   * Gets the position in `parents`, so 0 is the outermost task.
   */
  readonly onOpen: (index: number) => void
}

/** The parents of a subtask. Its own title follows as the last step. */
export function SubtaskPath({ parents, onOpen }: SubtaskPathProps) {
  // Unlike in the trail, a separator follows every step, the last one too, because the subtask's
  // own title comes after it.
  return (
    <nav aria-label={PANEL_COPY.parents} className="-ml-1.5 flex flex-wrap items-center">
      {parents.map(({ id, title }, index) => (
        <Fragment key={id}>
          <button type="button" onClick={() => onOpen(index)} className={cx(CRUMB_CLASS, 'max-w-64 text-secondary')}>
            <CutText>{title}</CutText>
          </button>
          {SEPARATOR}
        </Fragment>
      ))}
    </nav>
  )
}

/**
 * These two must be used for the tab and its panel alike, as the accessible link between them
 * rests on equal ids. The prefix "p" with the tab "details" gives `p-tab-details` and
 * `p-panel-details`.
 */
export const tabId = (idPrefix: string, tab: string) => `${idPrefix}-tab-${tab}`
export const tabPanelId = (idPrefix: string, tab: string) => `${idPrefix}-panel-${tab}`

type TaskPanelTabsProps = { readonly tab: PanelTab; readonly idPrefix: string; readonly onTab: (tab: PanelTab) => void }

export function TaskPanelTabs({ tab, idPrefix, onTab }: TaskPanelTabsProps) {
  // The icon names become elements here, so the list of tabs can stay plain data. The chosen id is
  // looked up in that list to get it back as a `PanelTab`; an unknown id leaves the current tab
  // chosen.
  return (
    <SegmentedTabs
      appearance="underline"
      ariaLabel={TASKS_COPY.taskView}
      tabs={PANEL_TABS.map(({ icon, ...one }) => ({ ...one, icon: <TaskIcon name={icon} className="size-3.5" /> }))}
      activeId={tab}
      onChange={(chosen) => onTab(PANEL_TABS.find(({ id }) => id === chosen)?.id ?? tab)}
      tabDomId={(id) => tabId(idPrefix, id)}
      panelDomId={(id) => tabPanelId(idPrefix, id)}
    />
  )
}

type TaskAddersProps = {
  /**
   * Left out when nothing may be added, which disables the button and shows `offReason`.
   */
  readonly onSubtask?: () => void
  /** Why there is no `onSubtask`. */
  readonly offReason?: string
}

/** What can be added to a task that has none of it yet. */
export function TaskAdders({ onSubtask, offReason = TASKS_COPY.webOnly }: TaskAddersProps) {
  return (
    <fieldset aria-label={TASKS_COPY.addToTask} className="flex items-center">
      <TaskIcon name="plus" className="size-3.5 text-muted" />
      <Button
        variant="quiet"
        size="small"
        className="-ml-0.75"
        disabledReason={onSubtask ? null : offReason}
        onClick={onSubtask}
      >
        {TASKS_COPY.subtask}
      </Button>
    </fieldset>
  )
}

/**
 * Callers pass `run` or `runAt`, or neither for a button that is shown but does nothing.
 */
type PanelIconButtonProps = {
  readonly icon: TaskIconName
  readonly iconSize?: string
  readonly label: string
  /** The tooltip, if it isn't the label. */
  readonly title?: string
  readonly run?: () => void
  /** For an action that opens something at the button. */
  readonly runAt?: (button: HTMLElement) => void
  /** Layout classes. */
  readonly display?: string
  /**
   * Handed to the button itself, for a caller that needs its element.
   */
  readonly ref?: Ref<HTMLButtonElement>
}

/** Disabled when it has no action. */
export function PanelIconButton(props: PanelIconButtonProps) {
  // `runAt` wins if both actions are given, and gets the button as its anchor. With neither, the
  // button is marked by `aria-disabled` and a click falls through to `run?.()`, which does
  // nothing.
  const { icon, iconSize = 'size-3.5', label, title = label, run, runAt, display, ref } = props
  return (
    <IconButton
      ref={ref}
      size="icon-small"
      label={label}
      data-tip={title}
      aria-disabled={run || runAt ? undefined : true}
      onClick={({ currentTarget }) => (runAt ? runAt(currentTarget) : run?.())}
      className={display}
    >
      <TaskIcon name={icon} className={iconSize} />
    </IconButton>
  )
}

export function PanelMoreMenu({ items }: { items: readonly TaskMenuItem[] }) {
  return (
    <TaskMenuButton label={TASKS_COPY.more} items={items} className={buttonClass('quiet', 'icon-small')}>
      <TaskIcon name="dots" className="size-3.5" />
    </TaskMenuButton>
  )
}

/**
 * Says why the detail is missing, and stays empty for the states that have nothing to explain.
 */
export function PanelDetailNote({ state, onRetry }: { state: DetailState; onRetry: () => void }) {
  switch (state.status) {
    // The one state with a retry. It is announced as an alert, while a task that is gone gets the
    // milder status role.
    case 'failed':
      return (
        <div className="flex items-center justify-between gap-3">
          <p role="alert" className="text-secondary">
            {PANEL_COPY.detailFailed}
          </p>
          <RetryButton onClick={onRetry} />
        </div>
      )
    case 'not-available':
      return (
        <p className="flex items-center gap-2 text-muted">
          <TaskIcon name="text" className="size-3.5" />
          {PANEL_COPY.detailNotAvailable}
        </p>
      )
    case 'gone':
      return (
        <p role="status" className="text-secondary">
          {PANEL_COPY.detailGone}
        </p>
      )
    // Loading and ready end up here, so a caller can render the note without testing the state
    // first.
    default:
      return null
  }
}

type SaveNoteProps = { readonly message: string; readonly onRetry?: () => void; readonly onDismiss: () => void }

/** Why a change wasn't saved. */
export function SaveNote({ message, onRetry, onDismiss }: SaveNoteProps) {
  // The retry button appears only for a caller that passes `onRetry`; dismissing is always
  // possible. The message may hold long unbroken text, so it is allowed to wrap anywhere.
  return (
    <div className="flex items-center gap-2 rounded-card py-1.5 pr-1.5 pl-3 tone-red">
      <p role="alert" className="grow wrap-anywhere">
        {message}
      </p>
      {onRetry && <RetryButton size="small" onClick={onRetry} />}
      <PanelIconButton icon="close" label={TASKS_COPY.dismiss} run={onDismiss} />
    </div>
  )
}
