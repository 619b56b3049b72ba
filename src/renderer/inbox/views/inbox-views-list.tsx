/*
 * Lists the places the person can go to on the inbox page: the box tabs, the fixed views and the
 * projects. It is drawn in the area's column, in a popover or in a sheet, and `place` changes only
 * the look of the tabs. Position and counts come in as props and choices go out through the two
 * callbacks. The one thing it remembers itself is whether the projects are folded.
 */
import { Archive, AtSign, Bot, CircleCheck, Inbox, Send } from 'lucide-react'
import { type ReactNode, type RefObject, useState } from 'react'
import type { InboxCount } from '../../../bridge/inbox/inbox-list'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import { StripIcon } from '../../shared/icons/strip-icon'
import { COLUMN_ROW_CLASS } from '../../shared/layout/column-row-class'
import { FoldButton } from '../../shared/layout/fold-button'
import { inboxEntryName, inboxPillText } from '../count/count-text'
import { type InboxBox, type InboxView, projectView, type ViewCounts, type ViewProject } from '../data/inbox-data'
import { boxCount, InboxBoxSwitch } from './inbox-box-switch'
import { ProjectDot } from './project-cards'
import { VIEW_LABELS, VIEWS_COPY } from './views-copy'

/**
 * The rows appear in this order. Each id is also looked up in `VIEW_LABELS` and in `countTexts`,
 * so a new view needs an entry in both.
 */
const VIEW_ICONS = [
  ['needs-you', Inbox],
  ['mentions', AtSign],
  ['approvals', CircleCheck],
  ['from-agents', Bot],
  ['completed', Send],
] as const

/** Where the person is on the inbox page, and where they can go. */
export type InboxNavigation = {
  readonly box: InboxBox
  readonly view: InboxView
  readonly counts: InboxCount | null
  /**
   * Null while there are no counts for the views. The rows for approvals and agents then show no
   * number, while mentions fall back on `counts`.
   */
  readonly viewCounts: ViewCounts | null
  readonly projects: readonly ViewProject[]
  readonly onChooseBox: (box: InboxBox) => void
  readonly onChoose: (view: InboxView) => void
}

type Props = InboxNavigation & {
  readonly place: 'area' | 'popover' | 'sheet'
  /** Gets the current view's row or, in another box, that box's tab. */
  readonly currentRef?: RefObject<HTMLButtonElement | null>
}

export function InboxViewsList({ place, currentRef, ...navigation }: Props) {
  const { box, view, counts, viewCounts, projects, onChooseBox, onChoose } = navigation
  // Kept in the mounted list, so a popover that is opened again starts with the projects unfolded.
  const [showsProjects, setShowsProjects] = useState(true)
  // The inbox's number without mail, whichever box is current. It feeds both the pill and the
  // spoken name of `needs-you`.
  const waiting = boxCount('inbox', counts)
  const countTexts = {
    'needs-you': inboxPillText(waiting),
    // The server's count is exact, but only the list knows of notices of other kinds.
    mentions: viewCounts ? viewCounts.mentions : inboxPillText(counts?.mentions ?? null),
    approvals: viewCounts?.approvals,
    'from-agents': viewCounts?.fromAgents,
    completed: null,
  }

  // Serves the fixed views and the projects alike, so both mark the current row in the same way.
  // In another box no row is current, even though `view` still has a value. That leaves
  // `currentRef` to the tab there, and the two never compete for it.
  function row(id: InboxView, icon: ReactNode, label: string, count: ReactNode) {
    const isCurrent = box === 'inbox' && view === id
    return (
      <li key={id}>
        <button
          ref={isCurrent ? currentRef : undefined}
          type="button"
          aria-current={isCurrent || undefined}
          aria-label={id === 'needs-you' ? inboxEntryName(label, waiting) : undefined}
          onClick={() => onChoose(id)}
          className={COLUMN_ROW_CLASS}
        >
          {icon}
          <span dir="auto" data-tip-cut className="flex-1 truncate text-left">
            {label}
          </span>{' '}
          <span className="text-muted tabular-nums type-caption">{count}</span>
        </button>
      </li>
    )
  }

  return (
    <nav aria-label={VIEWS_COPY.views} className="grid grid-cols-1 content-start gap-3">
      <InboxBoxSwitch
        {...{ box, counts }}
        look={place === 'area' ? 'column' : 'popover'}
        selectedRef={box === 'inbox' ? undefined : currentRef}
        onChoose={onChooseBox}
      />
      <ul className="grid grid-cols-1 gap-px">
        {VIEW_ICONS.map(([id, icon]) => row(id, <StripIcon icon={icon} size={16} />, VIEW_LABELS[id], countTexts[id]))}
        <li data-tip={VIEWS_COPY.archiveReason} className="cursor-not-allowed">
          <button
            type="button"
            disabled
            aria-description={VIEWS_COPY.archiveReason}
            className={cx(COLUMN_ROW_CLASS, 'pointer-events-none opacity-50')}
          >
            <StripIcon icon={Archive} size={16} />
            {VIEWS_COPY.archive}
          </button>
        </li>
      </ul>
      {projects.length > 0 && (
        <div>
          <FoldButton open={showsProjects} onClick={() => setShowsProjects(!showsProjects)}>
            {VIEWS_COPY.projects}
          </FoldButton>
          {showsProjects && (
            <ul aria-label={VIEWS_COPY.projects} className="grid grid-cols-1 gap-px">
              {projects.map((one) =>
                row(projectView(one.id), <ProjectDot project={one} />, one.name, one.count || null),
              )}
            </ul>
          )}
        </div>
      )}
    </nav>
  )
}

/** Points down while open, and right while folded. */
export function ChevronIcon({ open = true }: { readonly open?: boolean }) {
  // The icon is drawn pointing down, so the folded state is a quarter turn to the left of that.
  return <CallIcon name="chevronDown" className={cx('size-3.5 shrink-0', !open && '-rotate-90')} />
}
