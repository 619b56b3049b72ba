/*
 * Shows the signed-in person as a button that opens the account menu. The workspaces are read
 * here, filtered by the search text and handed to AccountMenuPanel as rows. A pick comes back to
 * useWorkspaceSwitch, whose error or next-call notice is shown beside the button, so it can be
 * seen with the menu closed. The item count is worked out here and the item numbers in the panel,
 * so a new item has to be added in both.
 */
import { type KeyboardEvent, useId, useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { cx } from '../shared/cx'
import { CallIcon } from '../shared/icons/call-icon'
import { usePopupMenu } from '../shared/overlays/use-popup-menu'
import { matches, searchKey } from '../shared/search-text'
import { useWorkspaceSwitch } from '../shared/use-workspace-switch'
import { useWorkspaces } from '../shared/use-workspaces'
import { AccountMenuPanel, WORKSPACE_COPY } from './account-menu-panel'
import type { AreaId } from './areas'
import { PersonAvatar } from './person-avatar'
import { useSignOut } from './sign-out'

type AccountMenuProps = {
  user: AuthUser
  onNavigate: (area: AreaId) => void
  recording: boolean
  /** Where there is no room for words: at the foot of the narrow strip, or in the bar across the page's top. */
  compact: false | 'strip' | 'top'
}

export function AccountMenu({ user, onNavigate, recording, compact }: AccountMenuProps) {
  // Ties the button to a hidden text with the email. That text is left empty when the email is
  // already visible as the name or as the second line.
  const emailId = useId()
  const signOut = useSignOut()
  const workspaces = useWorkspaces()
  const change = useWorkspaceSwitch(recording)
  const [search, setSearch] = useState('')

  // Loading and failure both give an empty list, which hides the picker. The panel learns of a
  // failure separately, through readFailed.
  const offered = workspaces.status === 'ready' ? workspaces.options : []
  const chosen = workspaces.status === 'ready' ? workspaces.chosen : null
  const rows = offered.filter(({ name }) => matches(searchKey(search), name))
  // Settings, the search field if there are workspaces, and sign-out if it is available. With all
  // of them and 3 matches the count is 3 + 3 = 6, so the last index is 5, the one the panel gives
  // to sign-out.
  const fixedItems = 1 + (offered.length > 0 ? 1 : 0) + (signOut ? 1 : 0)
  const itemCount = fixedItems + rows.length
  // 'top' is tested first because both compact forms are truthy; what is left for 'left' is the
  // strip.
  const menu = usePopupMenu({ itemCount, align: compact === 'top' ? 'end' : compact ? 'left' : 'start' })
  // Set while rendering, so React renders again at once with the empty search. It covers every way
  // the menu can close, and the test for a non-empty search keeps it from looping.
  if (!menu.open && search) setSearch('')

  const name = user.name || user.email
  // The email is used only under a name. Without a name the line above is already the email, and
  // this one is dropped.
  const line = chosen?.name ?? (offered.length > 0 ? WORKSPACE_COPY.choose : user.name ? user.email : null)
  // An error takes precedence over the notice about the next call.
  const message = change.error ?? (change.appliesNextCall ? WORKSPACE_COPY.nextCall : null)

  function onKeyDown(event: KeyboardEvent) {
    // Once the menu is open, the arrow keys are no longer handled here. While it is closed, Down
    // opens it at the first item and Up at the last.
    if (menu.open || (event.key !== 'ArrowDown' && event.key !== 'ArrowUp')) return
    // Keeps the arrow key from also scrolling the page.
    event.preventDefault()
    menu.openMenu(event.key === 'ArrowDown' ? 0 : itemCount - 1)
  }

  return (
    <div
      {...menu.rootProps}
      className={cx('relative shrink-0', compact === false && 'px-2 pb-2', compact === 'strip' && 'pb-3')}
    >
      {message && (
        <p
          role={change.error ? 'alert' : 'status'}
          className={cx(
            'type-caption wrap-anywhere',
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
          'flex items-center gap-2 rounded-card text-start transition-colors duration-80 hover:bg-hover aria-expanded:bg-selected focus-visible:-outline-offset-2 aria-busy:opacity-60',
          compact ? 'p-1' : 'w-full px-2 py-1.5',
        )}
        onKeyDown={onKeyDown}
      >
        <PersonAvatar user={user} />
        <span className={compact ? 'sr-only' : 'min-w-0 flex-1'}>
          <span dir="auto" data-tip-cut className="type-strong block truncate">
            {name}
          </span>
          {line && (
            <span dir="auto" data-tip-cut className="type-caption block truncate text-secondary">
              {line}
            </span>
          )}
        </span>
        {!compact && <CallIcon name="chevronUpDown" className="size-3.5 shrink-0 text-secondary" />}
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
          offersWorkspaces={offered.length > 0}
          readFailed={workspaces.status === 'error'}
          chosenId={chosen?.id ?? null}
          changing={change.changing}
          onPick={(workspaceId) => workspaceId !== chosen?.id && change.choose(workspaceId)}
          onSettings={() => onNavigate('settings')}
          onSignOut={signOut?.request ?? null}
        />
      )}
    </div>
  )
}
