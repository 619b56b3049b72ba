import { type ReactNode, useEffect } from 'react'
import type { TaskScope } from '../../../bridge/tasks/task-view'
import { FADING_SCROLLER_CLASS, useScrollEdges } from '../../../web_parts/kit/controls/use-scroll-edges'
import { spaceTabClassName } from '../../shared/controls/space-tab-class'
import { cx } from '../../shared/cx'
import { TaskIcon, type TaskIconName } from '../common/task-icon'
import { TASKS_COPY } from '../common/tasks-copy'
import { TASK_PAGES_COPY } from '../web/task-pages-copy'
import { hasTab, TAB_NAMES, type TabName } from './tasks-place'

const TABS: Readonly<Record<(typeof TAB_NAMES)[number], { readonly label: string; readonly icon: TaskIconName }>> = {
  list: { label: TASKS_COPY.list, icon: 'tabList' },
  board: { label: TASKS_COPY.board, icon: 'tabBoard' },
  timeline: { label: TASKS_COPY.timeline, icon: 'tabTimeline' },
  calendar: { label: TASKS_COPY.calendar, icon: 'tabCalendar' },
  workload: { label: TASKS_COPY.workload, icon: 'tabWorkload' },
  brief: { label: TASKS_COPY.brief, icon: 'tabBrief' },
  forms: { label: TASK_PAGES_COPY.forms, icon: 'tabForms' },
  overview: { label: TASK_PAGES_COPY.overview, icon: 'tabOverview' },
}

type TasksTabsProps = {
  readonly scope: TaskScope
  readonly tab: TabName
  readonly onTab: (tab: TabName) => void
  /** One of the children is the current tab. */
  readonly savedViewOpen: boolean
  /** The tabs of the saved views. */
  readonly children: ReactNode
}

export function TasksTabs({ scope, tab, onTab, savedViewOpen, children }: TasksTabsProps) {
  const current = savedViewOpen ? null : tab
  const { ref, edges, onScroll } = useScrollEdges<HTMLElement>(true)
  useEffect(onScroll) // The saved views' tabs arrive later.
  // In a narrow window the place may open on a tab at the far end. A saved view's tab does this by itself.
  useEffect(() => {
    const tab = current && ref.current?.querySelector('[aria-current]')
    if (tab) tab.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }, [current, ref])
  return (
    // The rule is a shadow, so that the current tab's line can cover it inside a row that scrolls.
    <div data-tabs-row className="shrink-0 shadow-[inset_0_-1px_var(--border)]">
      <nav
        ref={ref}
        aria-label={TASKS_COPY.views}
        onScroll={onScroll}
        data-scroll-fade-start={edges.start ? '' : undefined}
        data-scroll-fade-end={edges.end ? '' : undefined}
        className={cx('flex gap-1 px-2 sm:px-6', FADING_SCROLLER_CLASS)}
      >
        {TAB_NAMES.filter((name) => hasTab(scope, name)).map((name) => (
          <button
            key={name}
            type="button"
            aria-current={name === current ? 'page' : undefined}
            onClick={() => onTab(name)}
            className={spaceTabClassName(name === current)}
          >
            <TaskIcon name={TABS[name].icon} />
            {TABS[name].label}
          </button>
        ))}
        {children}
      </nav>
    </div>
  )
}
