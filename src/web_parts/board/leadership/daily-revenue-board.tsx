/*
 * Turns an unchecked payload into a month's revenue board: a header, the sheet setting, two tabs
 * of sections and an optional note. The exported component parses `data` before anything is drawn,
 * and a failed parse ends in a short notice in place of the board. What passes goes down as plain
 * props, so the components here hold no state of their own. Both tabs run through the same
 * `Sections`, which gives each section a card.
 */
import { Tabs } from '../../kit/controls/tabs'
import { Tooltip } from '../../kit/overlays/tooltip'
import { TitledNoteCard } from '../charts/card/card-notes'
import { monthLabel } from '../contract/board-days'
import {
  type DailyRevenueSection,
  type DailyRevenueView,
  parseDailyRevenueBoardPayload,
} from './daily-revenue/daily-revenue-payload'
import { DAILY_REVENUE_BOARD_COPY as COPY, dailyRevenueRefreshedLabel } from './daily-revenue/daily-revenue-texts'
import { SectionCard } from './daily-revenue/section-card'
import { DailyReportSheetSetting } from './sheet-link/daily-report-sheet-setting'

type A2uiDailyRevenueBoardProps = { readonly title: string; readonly data: unknown }

/** What came in this month, beside what the finance team's own sheet says. */
export function A2uiDailyRevenueBoard({ title, data }: A2uiDailyRevenueBoardProps) {
  const payload = parseDailyRevenueBoardPayload(data)
  // One notice serves each way that parsing can fail: null, an empty object or a single malformed
  // line all arrive here as null.
  if (!payload) return <TitledNoteCard title={title}>{COPY.unreadable}</TitledNoteCard>
  // A `sheetId` that is absent or null becomes null here. `drawn` takes the payload as it came in,
  // not the parsed view.
  return <DailyRevenueBoard view={payload.view} title={title} sheetId={payload.sheetId ?? null} drawn={data} />
}

type DailyRevenueBoardProps = {
  readonly view: DailyRevenueView
  readonly title: string
  readonly sheetId?: string | null
  readonly drawn?: unknown
}

function DailyRevenueBoard({ view, title, sheetId = null, drawn = view }: DailyRevenueBoardProps) {
  return (
    <div className="grid min-w-0 gap-4 type-body">
      <DailyRevenueHeader title={title} month={view.month} readAt={view.readAt} />
      <DailyReportSheetSetting sheetId={sheetId} drawn={drawn} />
      <div className="min-w-0">
        <Tabs
          ariaLabel={COPY.tabsLabel}
          tabs={[
            { id: 'today', label: COPY.today, panel: <Sections sections={view.today} /> },
            { id: 'start-of-month', label: COPY.startOfMonth, panel: <Sections sections={view.startOfMonth} /> },
          ]}
          tabDomId={(id) => `daily-revenue-tab-${id}`}
          panelDomId={(id) => `daily-revenue-panel-${id}`}
        />
      </div>
      {view.note && <p className="text-muted type-caption">{view.note}</p>}
    </div>
  )
}

type DailyRevenueHeaderProps = Pick<DailyRevenueView, 'month' | 'readAt'> & { readonly title: string }

/**
 * A null or empty `readAt` leaves out the read time together with its tooltip, while the title and
 * month stay.
 */
function DailyRevenueHeader({ title, month, readAt }: DailyRevenueHeaderProps) {
  return (
    <div className="flex flex-wrap items-baseline gap-x-3 gap-y-1">
      <h2 className="wrap-anywhere type-page">{title}</h2>
      <span className="text-secondary">{monthLabel(month)}</span>
      {readAt && (
        <Tooltip label={COPY.refreshedTip} tapToOpen>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reads the tooltip from here. */}
          <span role="note" tabIndex={0} className="rounded-tick text-muted type-caption">
            {COPY.refreshed} {dailyRevenueRefreshedLabel(readAt)}
          </span>
        </Tooltip>
      )}
    </div>
  )
}

/**
 * Section ids are the React keys, so they must differ within a tab. An empty list draws an empty
 * grid without a message.
 */
function Sections({ sections }: { readonly sections: readonly DailyRevenueSection[] }) {
  return (
    <div className="grid min-w-0 gap-8">
      {sections.map((section) => (
        <SectionCard key={section.id} section={section} />
      ))}
    </div>
  )
}
