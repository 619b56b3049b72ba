/*
 * Draws the open account menu: who is signed in, settings, a workspace picker with a search, and
 * sign-out. It keeps no state of its own: the search text and the rows that match it come in as
 * props, and typing or picking goes back out through callbacks. The items share one menu handle
 * and are numbered without a gap in the order they are shown. Those numbers have to agree with the
 * item count that AccountMenu gives to usePopupMenu.
 */
import type { AuthUser } from '../../bridge/account/auth-state'
import type { Workspace } from '../../bridge/account/workspace-choice'
import { SearchField } from '../shared/controls/search-field'
import { workspaceInitial } from '../shared/faces/name-initials'
import { CallIcon } from '../shared/icons/call-icon'
import { MenuItem, PopupMenu } from '../shared/overlays/popup-menu'
import type { PopupMenuHandle } from '../shared/overlays/use-popup-menu'
import { PersonAvatar } from './person-avatar'

const ACCOUNT_COPY = { menu: 'Account', settings: 'Settings', signOut: 'Sign out' }
/**
 * Exported because AccountMenu shows some of these texts on and above its button while the panel
 * is closed.
 */
export const WORKSPACE_COPY = {
  label: 'Workspace',
  choose: 'Choose a workspace',
  search: 'Find a workspace',
  noMatch: 'No workspace matches.',
  changing: 'Changing the workspace…',
  nextCall: 'This call stays in its workspace. Your next one goes to the new one.',
  loadFailed: "Couldn't load your workspaces.",
}

type AccountMenuPanelProps = {
  user: AuthUser
  menu: PopupMenuHandle
  search: string
  onSearch: (search: string) => void
  /** Those that match the search. */
  rows: readonly Workspace[]
  /**
   * Not the same as having rows: a search without a match empties rows, but the search field has
   * to stay so that the text can be changed.
   */
  offersWorkspaces: boolean
  readFailed: boolean
  chosenId: string | null
  changing: boolean
  onPick: (workspaceId: string) => void
  onSettings: () => void
  /**
   * Null leaves the sign-out item out.
   */
  onSignOut: (() => void) | null
}

/** The keyboard goes through it from top to bottom: settings, search, workspaces, sign-out. */
export function AccountMenuPanel(props: AccountMenuPanelProps) {
  // The number of rows places sign-out. With the picker and 3 matches it gets 1 + 1 + 3 = 5, after
  // the workspaces at 2 to 4. Without the picker there are no rows, and it gets 1, right after
  // settings.
  const { user, menu, rows, offersWorkspaces, readFailed, onSettings, onSignOut } = props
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
          index={0}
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
            index={1 + (offersWorkspaces ? 1 : 0) + rows.length}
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
 * Rendered only when workspaces are offered, which is why the places 1 and 2 can be fixed here.
 * During a change each row carries a disabled reason. The chosen row calls onPick like the others,
 * and AccountMenu ignores that pick.
 */
function WorkspaceRows({ menu, search, onSearch, rows, chosenId, changing, onPick }: AccountMenuPanelProps) {
  return (
    <div className="mt-1 border-border border-t pt-2">
      <SearchField
        ref={(element) => {
          // The search field isn't a MenuItem, so it is entered by hand at place 1, between
          // settings at 0 and the first workspace at 2. With a tabIndex of -1 it is out of the Tab
          // order, so this entry is how the menu can reach it.
          menu.itemRefs.current[1] = element
        }}
        tabIndex={-1}
        spellCheck={false}
        label={WORKSPACE_COPY.search}
        placeholder={WORKSPACE_COPY.search}
        value={search}
        onChange={onSearch}
        className="mx-2 mb-1"
      />
      <div role="menu" aria-label={WORKSPACE_COPY.label} className="max-h-24 overflow-y-auto">
        {rows.map(({ id, name }, place) => (
          <MenuItem
            key={id}
            menu={menu}
            index={2 + place}
            icon={<WorkspaceTile name={name} />}
            label={name}
            checked={id === chosenId}
            disabledReason={changing ? WORKSPACE_COPY.changing : null}
            onSelect={() => onPick(id)}
          />
        ))}
      </div>
      <p role="status" className="px-3.5 text-secondary not-empty:py-1">
        {rows.length === 0 && WORKSPACE_COPY.noMatch}
      </p>
    </div>
  )
}

/**
 * Hidden from screen readers, since the item's label already says the name.
 */
function WorkspaceTile({ name }: { name: string }) {
  return (
    <span
      aria-hidden
      className="type-caption grid size-6 shrink-0 place-items-center rounded-control bg-dark text-on-dark"
    >
      {workspaceInitial(name)}
    </span>
  )
}
