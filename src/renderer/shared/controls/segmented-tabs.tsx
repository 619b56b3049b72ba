import { Fragment, type KeyboardEvent, type ReactNode } from 'react'
import { cx } from '../cx'
import { nextRovingIndex } from '../focus/next-roving-index'
import { heldBack } from './held-back'

export type Tab = {
  readonly id: string
  readonly label: ReactNode
  readonly icon?: ReactNode
  /** A count or a badge after the label. */
  readonly trailing?: ReactNode
  readonly disabled?: boolean
  /** Why it can't be chosen. A reason alone disables it too. */
  readonly disabledReason?: string | null
  readonly dividerBefore?: boolean
}

type SegmentedTabsProps = {
  tabs: readonly Tab[]
  /** Null while something else is shown in the tabs' place. The keys then start from the first tab. */
  activeId: string | null
  onChange: (id: string) => void
  ariaLabel: string
  tabDomId: (id: string) => string
  panelDomId: (id: string) => string
  /** Underlined on a page; pills inside a card or popover; choices over a chart, which they change. */
  appearance?: keyof typeof LOOKS
  size?: 'default' | 'compact'
  /** Off inside a scroller, where the tabs stay on one line. */
  wraps?: boolean
  /** Off makes every tab a stop of the Tab key. */
  roves?: boolean
  className?: string
  tabClassName?: string
}

const LOOKS = {
  underline: {
    strip: 'gap-5 inset-shadow-[0_-1px_var(--border)]',
    height: 'min-h-9 type-strong',
    tab: 'focus-visible:rounded-tick border-transparent border-b-2 chosen:border-primary',
  },
  pill: {
    strip: 'gap-0.5 rounded-control border border-border bg-side p-0.5',
    height: 'min-h-7 type-strong',
    tab: 'focus-visible:-outline-offset-2 flex-1 justify-center rounded-tick px-2.5 chosen:bg-elevated chosen:shadow-card chosen:inset-ring chosen:inset-ring-border',
  },
  choice: {
    strip: 'gap-1.5',
    height: 'min-h-7 type-caption',
    tab: 'rounded-full border border-border px-2.5 chosen:border-primary',
  },
}

/** Only the tab list. The caller renders the selected tab's panel, with the id that `panelDomId` gives. */
export function SegmentedTabs({
  tabs,
  activeId,
  onChange,
  ariaLabel,
  tabDomId,
  panelDomId,
  appearance = 'pill',
  size = 'default',
  wraps = true,
  roves = true,
  className,
  tabClassName,
}: SegmentedTabsProps) {
  const look = LOOKS[appearance]
  const usable = tabs.filter((tab) => !tab.disabled && !tab.disabledReason)
  const tabStop = usable.find((tab) => tab.id === activeId) ?? usable[0]

  function move(event: KeyboardEvent) {
    const current = tabStop ? usable.indexOf(tabStop) : -1
    const next = usable[nextRovingIndex(event.key, current, usable.length) ?? -1]
    if (!next) return
    event.preventDefault()
    onChange(next.id)
    document.getElementById(tabDomId(next.id))?.focus()
  }

  return (
    <div
      role="tablist"
      aria-label={ariaLabel}
      onKeyDown={move}
      className={cx('flex', wraps ? 'flex-wrap' : 'w-max', look.strip, className)}
    >
      {tabs.map((tab) => (
        <Fragment key={tab.id}>
          {tab.dividerBefore && <span aria-hidden className="h-4 w-px shrink-0 self-center bg-border" />}
          <button
            type="button"
            role="tab"
            id={tabDomId(tab.id)}
            aria-selected={tab.id === activeId}
            aria-controls={panelDomId(tab.id)}
            tabIndex={tab === tabStop || !roves ? 0 : -1}
            aria-disabled={tab.disabled || undefined}
            onClick={() => tab.disabled || onChange(tab.id)}
            className={cx(
              'flex shrink-0 items-center gap-1.5 text-secondary transition-colors duration-80 usable:hover:text-primary unusable:cursor-not-allowed unusable:opacity-50 chosen:text-primary any-pointer-coarse:min-h-11 any-pointer-coarse:min-w-11',
              size === 'compact' ? 'min-h-6 type-caption' : look.height,
              look.tab,
              tabClassName,
            )}
            {...heldBack(tab.disabledReason)}
          >
            {tab.icon}
            {tab.label}{' '}
            {tab.trailing !== undefined && <span className="type-caption tabular-nums">{tab.trailing}</span>}
          </button>
        </Fragment>
      ))}
    </div>
  )
}
