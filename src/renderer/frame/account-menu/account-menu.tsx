/*
 * Shows the signed-in person as a button and opens the account menu from it. The workspaces come
 * from the frame's kept pages, are filtered by the search and then cut to a row limit that grows
 * as the list is scrolled. The panel gets only those rows, and the item count is based on them
 * too, so the keyboard order matches what is drawn. Search and row limit go back to their start
 * whenever the menu is closed. The outcome of a workspace change is shown beside the button and
 * also in the panel.
 */
import { type KeyboardEvent, useId, useState } from 'react'
import type { AuthUser } from '../../../bridge/account/auth-state'
import { cx } from '../../shared/cx'
import { CallIcon } from '../../shared/icons/call-icon'
import type { AreaId } from '../../shared/navigation/areas'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { useKeptPages } from '../../shared/reads/kept-pages'
import { matches, searchKey } from '../../shared/search-text'
import { useSignOut } from '../../shared/use-sign-out'
import { useWorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { WORKSPACE_COPY } from '../../shared/workspace/workspace-copy'
import { AccountMenuPanel, accountItemIndexes } from './account-menu-panel'
import { PersonAvatar } from './person-avatar'

/** Rendering a thousand rows at once would make the menu slow to open. */
const FIRST_ROWS = 40
/** The workspace list scrolls on its own, so the menu around it shouldn't. */
const TALLEST_PX = 400

type AccountMenuProps = {
  user: AuthUser
  onNavigate: (area: AreaId) => void
  recording: boolean
  /** Avatar only: at the bottom of the narrow strip, or in the bar across the top of the page. */
  compact: false | 'strip' | 'top'
}

export function AccountMenu({ user, onNavigate, recording, compact }: AccountMenuProps) {
  // The hidden text with this id gives the button the email as its description, unless the email
  // is already visible.
  const emailId = useId()
  const signOut = useSignOut()
  const workspaces = useKeptPages()?.workspaces // From the frame, since this menu remounts with the column.
  const change = useWorkspaceSwitch(recording)
  const [search, setSearch] = useState('')
  // Grows by 100 at a time while matches remain: 40, 140, 240.
  const [rowLimit, setRowLimit] = useState(FIRST_ROWS)

  // Without kept pages, workspaces is undefined and counts as not ready, just like loading or a
  // failure: nothing is offered and nothing is chosen.
  const offered = workspaces?.status === 'ready' ? workspaces.options : []
  const chosen = workspaces?.status === 'ready' ? workspaces.chosen : null
  // Worked out once here instead of once for each workspace in the filter.
  const key = searchKey(search)
  const matchingWorkspaces = offered.filter(({ name }) => matches(key, name))
  // Cut after filtering, so the search covers all workspaces and not just those drawn. If 12 of
  // 1000 match, all 12 are shown.
  const rows = matchingWorkspaces.slice(0, rowLimit)
  // The place of sign-out equals the number of items before it. With 60 matches and 40 drawn it is
  // 42, so the count is 43 with sign-out and 42 without.
  const itemCount = accountItemIndexes(offered.length > 0, rows.length).signOut + (signOut ? 1 : 0)
  const align = compact === 'top' ? 'end' : compact ? 'left' : 'start'
  const menu = usePopupMenu({ itemCount, align, tallest: TALLEST_PX })
  // Set while rendering, so React renders again at once. The second condition, here and on the
  // next line, is false after the reset, which ends the repeat.
  if (!menu.open && search) setSearch('')
  // Scrolling may have added hundreds of rows; the next opening starts with the short list again.
  if (!menu.open && rowLimit > FIRST_ROWS) setRowLimit(FIRST_ROWS)

  const name = user.name || user.email
  // The function below is hoisted, but it reads offered and workspaces, so this call has to stay
  // after both are set.
  const line = chosen?.name ?? lineWithoutWorkspace()
  const message = change.error ?? (change.appliesNextCall ? WORKSPACE_COPY.nextCall : null)

  // Null drops the line. That happens for a person without a name, whose email already stands in
  // the line above, once the read has ended with nothing to offer.
  function lineWithoutWorkspace() {
    if (offered.length > 0) return WORKSPACE_COPY.choose
    if (!workspaces || workspaces.status === 'loading') return '\u00a0' // Reserves the line's height.
    return user.name ? user.email : null
  }

  function onKeyDown(event: KeyboardEvent) {
    // An open menu gets no arrow handling from here. A closed one opens at the first item on Down
    // and at the last drawn item on Up.
    if (menu.open || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return
    event.preventDefault()
    menu.openMenu(event.key === 'ArrowDown' ? 0 : itemCount - 1)
  }

  return (
    <div
      {...menu.rootProps}
      className={cx('relative shrink-0', compact === false && 'px-2 pb-1', compact === 'strip' && 'pb-1.5')}
    >
      {message && (
        <p
          role={change.error ? 'alert' : 'status'}
          className={cx(
            'type-caption text-pretty wrap-anywhere',
            change.error ? 'text-destructive' : 'text-secondary',
            compact ? 'absolute z-20 w-56 rounded-menu border border-border bg-elevated p-3 shadow-float' : 'px-2 pb-1',
            compact === 'strip' && 'bottom-full left-0 mb-1',
            compact === 'top' && 'top-full right-0 mt-1',
          )}
        >
          {message}
        </p>
      )}
      <button
        type="button"
        {...menu.triggerProps}
        aria-haspopup="dialog"
        aria-describedby={emailId}
        aria-busy={change.changing || undefined}
        data-tip={compact && !menu.open ? name : undefined}
        className={cx(
          'flex items-center gap-2 rounded-card text-start transition-colors duration-80 focus-visible:-outline-offset-2 aria-busy:opacity-60',
          'hover:bg-hover hover:[--muted:var(--secondary)] aria-expanded:bg-selected aria-expanded:[--muted:var(--secondary)]',
          compact ? 'p-1' : 'w-full px-2 py-1',
        )}
        onKeyDown={onKeyDown}
      >
        <PersonAvatar user={user} />
        <span className={compact ? 'sr-only' : 'min-w-0 flex-1'}>
          <span dir="auto" data-tip-cut className="type-strong block truncate">
            {name}
          </span>
          {line && (
            <span dir="auto" data-tip-cut className="type-caption block truncate text-muted">
              {line}
            </span>
          )}
        </span>
        {!compact && <CallIcon name="chevronUpDown" className="mx-px size-3.5 shrink-0 text-secondary" />}
      </button>
      <span id={emailId} hidden>
        {user.name && line !== user.email && user.email}
      </span>
      {menu.open && (
        <AccountMenuPanel
          user={user}
          menu={menu}
          search={search}
          onSearch={setSearch}
          rows={rows}
          onMoreRows={() => rows.length < matchingWorkspaces.length && setRowLimit(rowLimit + 100)}
          offersWorkspaces={offered.length > 0}
          readFailed={workspaces?.status === 'error'}
          chosenId={chosen?.id ?? null}
          change={change}
          message={message}
          onSettings={() => onNavigate('settings')}
          onSignOut={signOut?.request ?? null}
        />
      )}
    </div>
  )
}
