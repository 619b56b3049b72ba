import { cx } from '../../shared/cx'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'
import { TAB_NAMES, type TabName } from './tasks-place'

const TABS: Readonly<Record<TabName, { readonly label: string; readonly icon: TaskIconName }>> = {
  list: { label: TASKS_COPY.list, icon: 'tabList' },
  board: { label: TASKS_COPY.board, icon: 'tabBoard' },
  timeline: { label: TASKS_COPY.timeline, icon: 'tabTimeline' },
  calendar: { label: TASKS_COPY.calendar, icon: 'tabCalendar' },
  brief: { label: TASKS_COPY.brief, icon: 'tabBrief' },
}

export function TasksTabs({ tab, onTab }: { tab: TabName; onTab: (tab: TabName) => void }) {
  return (
    <nav
      aria-label={TASKS_COPY.views}
      data-tabs-row
      // The rule is a shadow, so that the current tab's line can cover it inside a row that scrolls.
      className="flex shrink-0 gap-1 overflow-x-auto px-2 shadow-[inset_0_-1px_var(--border)] sm:px-6"
    >
      {TAB_NAMES.map((name) => (
        <button
          key={name}
          type="button"
          aria-current={name === tab ? 'page' : undefined}
          onClick={() => onTab(name)}
          className={cx(
            'relative flex min-h-10 shrink-0 items-center gap-1.5 rounded-control px-2 -outline-offset-2 transition-colors duration-80 type-strong any-pointer-coarse:min-h-11',
            name === tab
              ? 'text-primary after:absolute after:inset-x-2 after:bottom-0 after:border-primary after:border-b-2'
              : 'text-secondary hover:text-primary',
          )}
        >
          <TaskIcon name={TABS[name].icon} />
          {TABS[name].label}
        </button>
      ))}
    </nav>
  )
}
