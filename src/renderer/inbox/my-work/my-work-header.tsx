// What stands above the groups: the greeting, the five figures and the views.
import {
  MY_WORK_GLANCE_KEYS,
  MY_WORK_GLANCE_VIEW,
  MY_WORK_VIEWS,
  type MyWorkData,
  type MyWorkGlanceKey,
  type MyWorkQuery,
} from '../../../bridge/inbox/my-work'
import { Button } from '../../shared/controls/button'
import { SegmentedTabs } from '../../shared/controls/segmented-tabs'
import { cx } from '../../shared/cx'
import { useNow } from '../../shared/dates/use-now'
import { TaskIcon } from '../../tasks/common/task-icon'
import { dayPartFor, firstNameOf, localLongDate, MY_WORK_COPY, myWorkGreeting, myWorkSubtitle } from './my-work-copy'

/** For a figure above zero. */
const GLANCE_TONE: Readonly<Record<MyWorkGlanceKey, string>> = {
  overdue: 'text-destructive',
  dueToday: 'text-warning',
  inProgress: 'text-primary',
  highPriority: 'text-primary',
  recentlyDone: 'text-success',
}

/**
 * Shared by the figures and the view tabs, since both set the same query. A figure chooses a view
 * together with a filter; a tab chooses a view and clears the filter.
 */
type ChoiceProps = {
  readonly query: MyWorkQuery
  /** Of the tab panel that shows the choice. */
  readonly panelId: string
  /**
   * Takes a whole query, not a change to the current one, so a caller has to give both the view
   * and the filter.
   */
  readonly onChoose: (query: MyWorkQuery) => void
}

type HeaderProps = ChoiceProps & {
  readonly personName: string
  /**
   * Null until there is data. Each figure then shows the dash, and the line under the greeting is
   * the date alone.
   */
  readonly glance: MyWorkData['glance']
  readonly isAdding: boolean
  /**
   * Receives the pressed button, which the caller uses as the anchor of the panel it opens.
   */
  readonly onNewTask: (button: HTMLElement) => void
}

/**
 * A figure is pressed when the filter equals its key, so at most one is, and none while the filter
 * is null. Zero and absent differ: 0 is shown as a number in the plain colour, and the dash
 * appears just for a figure that is missing. An `overdue` of 3 gets its own tone.
 */
export function MyWorkHeader({ personName, glance, isAdding, onNewTask, query, panelId, onChoose }: HeaderProps) {
  // One reading serves both the greeting and the date, so the two can't fall on different sides of
  // midnight.
  const now = useNow()
  const date = localLongDate(now)
  return (
    <>
      <div className="flex items-center justify-between gap-4">
        <div className="min-w-0">
          <p data-tip-cut className="truncate type-title">
            {myWorkGreeting(dayPartFor(new Date(now).getHours()), firstNameOf(personName))}
          </p>
          <p className="text-muted">
            {glance?.nextSevenDays === undefined ? date : myWorkSubtitle(date, glance.nextSevenDays)}
          </p>
        </div>
        <Button
          variant="primary"
          size="bar"
          aria-haspopup="dialog"
          aria-expanded={isAdding}
          onClick={({ currentTarget }) => onNewTask(currentTarget)}
        >
          <TaskIcon name="plus" className="size-4" />
          {MY_WORK_COPY.newTask}
        </Button>
      </div>
      <fieldset
        aria-label={MY_WORK_COPY.glanceLabel}
        className="grid min-w-0 grid-cols-5 divide-x divide-border overflow-hidden rounded-card border border-border bg-surface"
      >
        {MY_WORK_GLANCE_KEYS.map((key) => (
          <button
            key={key}
            type="button"
            aria-pressed={query.filter === key}
            aria-controls={panelId}
            onClick={() => onChoose({ view: MY_WORK_GLANCE_VIEW[key], filter: key })}
            className="grid grid-cols-1 px-3 py-2.5 text-left -outline-offset-2 transition-colors duration-80 first:rounded-l-card last:rounded-r-card hover:bg-hover chosen:bg-selected @2xl:px-4 @2xl:py-3"
          >
            <span data-tip-cut className="truncate text-secondary type-caption">
              {MY_WORK_COPY.glance[key]}
            </span>{' '}
            <span className={cx('tabular-nums type-display', glance?.[key] ? GLANCE_TONE[key] : 'text-secondary')}>
              {glance?.[key] ?? MY_WORK_COPY.noFigure}
            </span>
          </button>
        ))}
      </fieldset>
    </>
  )
}

/**
 * The tabs and the tab panel's `aria-labelledby` both build the id here, and the label is lost if
 * they differ. Panel id `p` and view `today` give `p-today`.
 */
export const myWorkViewTabId = (panelId: string, view: string) => `${panelId}-${view}`

/**
 * All tabs name the same panel, because its content changes and not the element. The id from
 * `onChange` is looked up among the known views; one that isn't found keeps the current view,
 * though the filter is still cleared. Without counts the tabs show their labels alone.
 */
export function MyWorkViewSwitch({ counts, query, panelId, onChoose }: ChoiceProps & { counts: MyWorkData['views'] }) {
  return (
    <div className="flex flex-wrap items-center justify-between gap-x-4 inset-shadow-[0_-1px_var(--border)]">
      <SegmentedTabs
        appearance="underline"
        ariaLabel={MY_WORK_COPY.viewSwitchLabel}
        tabs={MY_WORK_VIEWS.map((id) => ({ id, label: MY_WORK_COPY.views[id], trailing: counts?.[id] }))}
        activeId={query.view}
        onChange={(id) => onChoose({ view: MY_WORK_VIEWS.find((view) => view === id) ?? query.view, filter: null })}
        tabDomId={(view) => myWorkViewTabId(panelId, view)}
        panelDomId={() => panelId}
      />
      <p className="whitespace-nowrap text-muted type-caption @max-xl:sr-only">
        {MY_WORK_COPY.groupByLabel} <span className="text-secondary">{MY_WORK_COPY.groupByValue}</span>
      </p>
    </div>
  )
}
