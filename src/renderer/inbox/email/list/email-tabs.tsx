/*
 * Sorts the drafts into tabs by their outcome and draws the tab row, with a count on each tab. The
 * chosen tab is held by the parent: it comes in as a prop, and a click goes out through
 * `onChoose`. Counts and visible rows come from the same filter, so the number on a tab matches
 * what it lists.
 */
import type { EmailDraft } from '../../../../bridge/inbox/email-drafts'
import { moveTabFocus } from '../../views/inbox-box-switch'
import { EMAIL_COPY } from '../email-copy'

/**
 * Sets the order on screen and is the source of the `EmailTab` type. Apart from 'all', the entries
 * must be spelled like the outcomes, because the filter compares the two directly.
 */
const EMAIL_TABS = ['all', 'draft-ready', 'needs-input', 'cannot-reply'] as const
export type EmailTab = (typeof EMAIL_TABS)[number]

export const EMAIL_TAB_LABELS: Readonly<Record<EmailTab, string>> = {
  all: 'All',
  'draft-ready': 'Drafts',
  'needs-input': 'Questions',
  'cannot-reply': 'No reply',
}

/**
 * For 'all' this is the array that came in, not a copy.
 */
export const emailTabRows = (tab: EmailTab, rows: readonly EmailDraft[]) =>
  tab === 'all' ? rows : rows.filter(({ outcome }) => outcome === tab)

type Props = {
  readonly tab: EmailTab
  readonly rows: readonly EmailDraft[]
  /**
   * Must be the id of the panel that the parent renders, since `aria-controls` points there.
   */
  readonly panelId: string
  readonly onChoose: (tab: EmailTab) => void
}

/** As in the box switch, the arrow keys only move the focus. */
export function EmailTabs({ tab, rows, panelId, onChoose }: Props) {
  // The chosen tab alone has `tabIndex` 0, so the Tab key stops here once. Enter or Space on a
  // focused button fires its click, and that is what chooses it.
  return (
    <div
      role="tablist"
      aria-label={EMAIL_COPY.tabs}
      onKeyDown={moveTabFocus}
      className="flex gap-5 inset-shadow-[0_-1px_var(--border)]"
    >
      {EMAIL_TABS.map((one) => (
        <button
          key={one}
          type="button"
          role="tab"
          aria-selected={one === tab}
          aria-controls={panelId}
          tabIndex={one === tab ? 0 : -1}
          onClick={() => onChoose(one)}
          className="flex min-h-9 items-center gap-1.5 whitespace-nowrap border-transparent border-b-2 text-secondary transition-colors duration-80 type-strong hover:text-primary focus-visible:rounded-tick chosen:border-primary chosen:text-primary"
        >
          {EMAIL_TAB_LABELS[one]} <span className="tabular-nums type-caption">{emailTabRows(one, rows).length}</span>
        </button>
      ))}
    </div>
  )
}
