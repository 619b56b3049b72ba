/*
 * Draws the bar above the board: the slot for adding a task, links to other weeks, the range in
 * words, the switch between layouts and the tray. Week and layout both live in the address, so the
 * bar holds no state of its own. Changing the week is a link, while changing the layout edits the
 * search parameters in place. Both start from the instant parameters, which may be ahead of what
 * the page shows.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import type { ReactNode } from 'react'
import { buttonClass } from '../../../../renderer/shared/controls/button-class'
import { SegmentedRadio } from '../../../../renderer/shared/controls/segmented-radio'
import { parseYmd } from '../../../../renderer/shared/dates/day-text'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { Link } from '../../../runtime/navigation/link'
import { useInstantSearchParams } from '../../../runtime/navigation/use-instant-search-params'
import { usePathname } from '../../../runtime/navigation/use-router'
import { LinkBusyLabel } from '../../table/link-busy-label'
import { currentWeekStartParam, shiftWeekStartParam } from '../model/weeks'
import { LAYOUT_OPTIONS, WORKLOAD_REDESIGN_COPY, type WorkloadLayout } from '../workload-copy'

export const TOP_ROW_CLASS = 'flex min-h-12 shrink-0 flex-wrap items-center gap-x-2 gap-y-1 px-4 py-2 sm:px-8'

/**
 * A missing or unknown value means the grid. The planner reads the layout through this too, so the
 * switch and the board can't disagree.
 */
export const layoutFromSearch = (search: URLSearchParams): WorkloadLayout =>
  search.get('layout') === 'people' ? 'people' : 'grid'

type TopRowProps = {
  /**
   * The first week that the page shows, which may lag behind the address.
   */
  readonly weekStart: string
  readonly rangeText: string
  /**
   * This and `noDate` come ready made, so the bar needs to know nothing of tasks or edits.
   */
  readonly addTask: ReactNode
  readonly noDate: ReactNode
}

export function WorkloadV3TopRow({ weekStart, rangeText, addTask, noDate }: TopRowProps) {
  const { searchParams, updateSearchParams } = useInstantSearchParams()
  function showLayout(layout: WorkloadLayout) {
    // The grid is what a missing key means, so choosing it removes the key and the address stays
    // short.
    updateSearchParams((params) => (layout === 'people' ? params.set('layout', layout) : params.delete('layout')), {
      answeredOnScreen: true,
    })
  }
  return (
    <div className={TOP_ROW_CLASS}>
      {addTask}
      <WeekLinks weekStart={weekStart} />
      <span className="whitespace-nowrap px-1 text-secondary tabular-nums">{rangeText}</span>
      <span className="ml-auto flex items-center gap-2">
        <SegmentedRadio
          label={WORKLOAD_REDESIGN_COPY.layoutGroup}
          options={LAYOUT_OPTIONS}
          value={layoutFromSearch(searchParams)}
          onChange={showLayout}
        />
        {noDate}
      </span>
    </div>
  )
}

/** Links to other weeks, which keep everything else that the address says. */
export function WeekLinks({ weekStart }: { readonly weekStart: string }) {
  const pathname = usePathname()
  const { searchParams } = useInstantSearchParams()
  function hrefTo(week: string) {
    // A copy, because `set` changes its object in place. Without it, building one link would alter
    // the parameters that the next link and other readers use.
    const search = new URLSearchParams(searchParams)
    search.set('weekStart', week)
    return `${pathname}?${search}`
  }
  /** The address is ahead of the page while a week is read, so each of several quick presses counts. */
  const asked = searchParams.get('weekStart') ?? ''
  // The address can hold any text, so it counts only if it parses as a day. Otherwise, as when the
  // key is missing, steps go from the week on the page: 2026-03-09 leads to 2026-03-02 and
  // 2026-03-16. The link to the current week doesn't depend on this.
  const from = parseYmd(asked) ? asked : weekStart
  const { today, earlier, later } = WORKLOAD_REDESIGN_COPY
  return (
    <span className="flex items-center">
      <Link href={hrefTo(currentWeekStartParam())} className={buttonClass('secondary', 'bar')}>
        <LinkBusyLabel>{today}</LinkBusyLabel>
      </Link>
      <Link
        href={hrefTo(shiftWeekStartParam(from, -1))}
        aria-label={earlier}
        data-tip={earlier}
        className={buttonClass('quiet', 'icon')}
      >
        <StripIcon icon={ChevronLeft} size={16} />
      </Link>
      <Link
        href={hrefTo(shiftWeekStartParam(from, 1))}
        aria-label={later}
        data-tip={later}
        className={buttonClass('quiet', 'icon')}
      >
        <StripIcon icon={ChevronRight} size={16} />
      </Link>
    </span>
  )
}
