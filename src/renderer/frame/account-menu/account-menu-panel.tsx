/*
 * Draws the open account menu, with settings, a searchable workspace list and sign-out. State
 * stays with the caller: it passes the rows to draw, and the panel asks for more as the list is
 * scrolled near its end. Every item's place in the focus order comes from accountItemIndexes,
 * which AccountMenu also uses for its item count, so the two can't drift apart. Picks go straight
 * to the workspace switch, and its outcome is shown under the list.
 */
import { useId } from 'react'
import type { AuthUser } from '../../../bridge/account/auth-state'
import type { Workspace } from '../../../bridge/account/workspace-choice'
import { cx } from '../../shared/cx'
import { WorkspaceTile } from '../../shared/faces/workspace-tile'
import { SearchField } from '../../shared/fields/search-field'
import { CallIcon } from '../../shared/icons/call-icon'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import type { PopupMenuHandle } from '../../shared/overlays/use-popup-menu'
import type { useWorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import { WORKSPACE_COPY } from '../../shared/workspace/workspace-copy'
import { PersonAvatar } from './person-avatar'

const ACCOUNT_COPY = { menu: 'Account', settings: 'Settings', signOut: 'Sign out' }
/**
 * How close to its end, in pixels, the list is scrolled when more rows are requested. The margin
 * lets them be added before the end is reached.
 */
const MORE_ROWS_AT_PX = 400

type AccountMenuPanelProps = {
  user: AuthUser
  menu: PopupMenuHandle
  search: string
  onSearch: (search: string) => void
  /** The first workspaces that match the search. More are added on scroll. */
  rows: readonly Workspace[]
  /**
   * Can be called on many scroll events in a row, also when no rows are left, so the caller
   * decides whether there is anything to add.
   */
  onMoreRows: () => void
  /**
   * True as long as there are workspaces at all, even if the search matches none. Otherwise the
   * search field would vanish along with the last match.
   */
  offersWorkspaces: boolean
  readFailed: boolean
  chosenId: string | null
  /**
   * The whole result of the switch: the rows use changing and choose, and the message takes its
   * colour from error.
   */
  change: ReturnType<typeof useWorkspaceSwitch>
  /** The outcome of the last workspace change. */
  message: string | null
  onSettings: () => void
  /**
   * Null leaves the sign-out item out.
   */
  onSignOut: (() => void) | null
}

/** The places of the menu's items in the focus order. */
export function accountItemIndexes(offersWorkspaces: boolean, rowCount: number) {
  // With workspaces and 3 rows, the rows take 2 to 4 and sign-out takes 5. Without workspaces,
  // sign-out moves up to 1, and the search and firstWorkspace places go unused. Since places start
  // at 0, signOut is also the number of items before it, which AccountMenu relies on when it
  // counts.
  return { settings: 0, search: 1, firstWorkspace: 2, signOut: offersWorkspaces ? 2 + rowCount : 1 }
}

export function AccountMenuPanel(props: AccountMenuPanelProps) {
  const { user, menu, rows, offersWorkspaces, readFailed, onSettings, onSignOut } = props
  // Takes the number of rows drawn, not of all matches, so sign-out moves down as scrolling adds
  // rows.
  const indexes = accountItemIndexes(offersWorkspaces, rows.length)
  return (
    <PopupMenu menu={menu} label={user.name || user.email} width="choices" role="dialog">
      <div className="flex items-center gap-3 px-3 py-2">
        <PersonAvatar large user={user} />
        <div className="min-w-0">
          <p dir="auto" data-tip-cut className="type-strong truncate">
            {user.name || user.email}
          </p>
          {user.name && (
            <p data-tip-cut className="type-caption truncate text-secondary">
              {user.email}
            </p>
          )}
        </div>
      </div>
      <div role="menu" aria-label={ACCOUNT_COPY.menu}>
        <MenuItem
          menu={menu}
          index={indexes.settings}
          ruleAbove
          icon={<CallIcon name="settings" className="size-4" />}
          label={ACCOUNT_COPY.settings}
          onSelect={onSettings}
        />
      </div>
      {readFailed && (
        <p className="mt-1 border-border border-t px-3.5 py-2 text-secondary">{WORKSPACE_COPY.loadFailed}</p>
      )}
      {offersWorkspaces && <WorkspaceRows {...props} />}
      {onSignOut && (
        <div role="menu" aria-label={ACCOUNT_COPY.signOut}>
          <MenuItem
            menu={menu}
            index={indexes.signOut}
            ruleAbove
            icon={<CallIcon name="logOut" className="size-4" />}
            label={ACCOUNT_COPY.signOut}
            onSelect={onSignOut}
          />
        </div>
      )}
    </PopupMenu>
  )
}

/**
 * Rendered only when workspaces are offered, hence the fixed true for accountItemIndexes. Picking
 * the workspace that is already chosen does nothing, and during a change each row carries a
 * disabled reason.
 */
function WorkspaceRows({ menu, search, onSearch, rows, onMoreRows, chosenId, change, message }: AccountMenuPanelProps) {
  // Links the message to the group as its description. The group refers to it only while there is
  // a message, so the reference never points at a missing element.
  const messageId = useId()
  const indexes = accountItemIndexes(true, rows.length)
  return (
    <fieldset
      aria-label={WORKSPACE_COPY.label}
      aria-describedby={message ? messageId : undefined}
      className="mt-1 min-w-0 border-border border-t"
    >
      <div aria-hidden className="type-label px-3.5 pt-2.5 pb-1.5 text-muted">
        {WORKSPACE_COPY.label}
      </div>
      <SearchField
        ref={(element) => {
          // The search field isn't a MenuItem, so it enters itself in the menu's refs. Its
          // tabIndex of -1 takes it out of the Tab order, and this entry lets the menu reach it.
          menu.itemRefs.current[indexes.search] = element
        }}
        tabIndex={-1}
        spellCheck={false}
        label={WORKSPACE_COPY.search}
        placeholder={WORKSPACE_COPY.search}
        value={search}
        onChange={onSearch}
        className="mx-2 mb-1"
      />
      <div
        role="menu"
        aria-label={WORKSPACE_COPY.label}
        className="max-h-24 overflow-y-auto"
        onScroll={({ currentTarget: box }) => {
          // The height still hidden below the visible part. With 1400 px of rows, a box of 100 px
          // and a scrollTop of 900, 400 is left and nothing happens; one pixel further leaves 399
          // and asks for more.
          const left = box.scrollHeight - box.scrollTop - box.clientHeight
          if (left < MORE_ROWS_AT_PX) onMoreRows()
        }}
      >
        {rows.map(({ id, name }, place) => (
          <MenuItem
            key={id}
            menu={menu}
            index={indexes.firstWorkspace + place}
            icon={<WorkspaceTile name={name} />}
            label={name}
            checked={id === chosenId}
            disabledReason={change.changing ? WORKSPACE_COPY.changing : null}
            onSelect={() => id !== chosenId && change.choose(id)}
          />
        ))}
      </div>
      <p role="status" className="px-3.5 text-secondary not-empty:py-1">
        {rows.length === 0 && WORKSPACE_COPY.noMatch}
      </p>
      {message && (
        <p
          id={messageId}
          className={cx('type-caption text-pretty px-3.5 py-1', change.error ? 'text-destructive' : 'text-muted')}
        >
          {message}
        </p>
      )}
    </fieldset>
  )
}
