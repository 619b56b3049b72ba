/*
 * Shows the saved views as tabs in a row of links and holds which view has its menu open and which
 * is being renamed. The selected tab comes from `viewId` in the address, not from state. A tab
 * reports a position and its own element, from which the menu is mounted; the menu can then start
 * the rename modal. Changes end in a refetch, and answers that arrive late are checked against the
 * latest address before anything navigates.
 */
import { Plus } from 'lucide-react'
import { type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef, useState } from 'react'
import { spaceTabClassName } from '../../../renderer/shared/controls/space-tab-class'
import { restoreFocus } from '../../../renderer/shared/focus/restore-focus'
import { isMenuKey } from '../../../renderer/shared/overlays/is-menu-key'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { useLatest } from '../../../renderer/shared/use-latest'
import { Link } from '../../runtime/navigation/link'
import { usePathname, useRouter, useSearchParams } from '../../runtime/navigation/use-router'
import { isShownAsTab } from './built-in-tabs'
import type { MenuPosition } from './context-menu'
import { RenameSavedViewModal } from './rename-saved-view-modal'
import type { CreatedView, SavedView } from './saved-view'
import { SavedViewTabContextMenu } from './saved-view-tab-context-menu'
import { ViewTypeIcon } from './view-types'

const MENU_GAP_PX = 4

/** The address of a saved view, or of a type's own tab. */
export type BuildViewHref = (viewType: string, viewId: string | null) => string

type SavedViewTabsProps = {
  readonly views: readonly SavedView[]
  readonly onRefetch: () => void
  readonly buildViewHref: BuildViewHref
}
/**
 * Each opening makes a new object. Closing compares by identity, so a late close of an earlier
 * menu doesn't take away one opened since.
 */
type OpenMenu = { readonly view: SavedView; readonly position: MenuPosition; readonly opener: HTMLElement }

/** A tab for each saved view, with a menu on a right click and on the menu key. */
export function SavedViewTabs({ views, onRefetch, buildViewHref }: SavedViewTabsProps) {
  const router = useRouter()
  const selectedId = useSearchParams().get('viewId')
  const [menu, setMenu] = useState<OpenMenu | null>(null)
  const [renaming, setRenaming] = useState<SavedView | null>(null)
  const isMounted = useIsMounted()
  // The duplicate callback keeps this value from the time the menu was used; `latest` gives the
  // current one when the answer comes.
  const pathname = usePathname()
  const latest = useLatest({ pathname, selectedId, buildViewHref, router })

  /** Nobody is taken away from where they have gone meanwhile. */
  function openCreated({ id, viewType }: CreatedView, askedFrom: string, hasGoneOn: boolean) {
    // Comes before the check, since the new tab has to appear even if the person has moved on.
    onRefetch()
    const { pathname, buildViewHref, router } = latest.current
    // All three must hold: the row is still mounted, the path is the one the duplicate was asked
    // from, and the person has started nothing else.
    if (isMounted.current && pathname === askedFrom && !hasGoneOn) router.push(buildViewHref(viewType, id))
  }
  function leaveDeleted({ id, viewType }: SavedView) {
    onRefetch()
    // Read after the request, so it is the view selected now that counts. Deleting a view that
    // isn't open moves nobody.
    const { selectedId, buildViewHref, router } = latest.current
    // The Table has no tab of its own.
    if (isMounted.current && id === selectedId) {
      // Replaces the entry instead of pushing one, so that Back doesn't lead to the address of the
      // deleted view.
      router.replace(buildViewHref(viewType === 'table' ? 'list' : viewType, null))
    }
  }

  return (
    <>
      {views.filter(isShownAsTab).map((view) => (
        <SavedViewTab
          key={view.id}
          view={view}
          href={buildViewHref(view.viewType, view.id)}
          selected={view.id === selectedId}
          onMenu={(position, opener) => setMenu({ view, position, opener })}
        />
      ))}
      {menu && (
        <SavedViewTabContextMenu
          key={`menu-${menu.view.id}`}
          {...menu}
          onClose={() => setMenu((now) => (now === menu ? null : now))}
          onDeleted={leaveDeleted}
          onDuplicated={(created, hasGoneOn) => openCreated(created, pathname, hasGoneOn)}
          onPinned={onRefetch}
          onRequestRename={setRenaming}
          onUnconfirmed={onRefetch}
        />
      )}
      {renaming && (
        <RenameSavedViewModal
          key={`rename-${renaming.id}`}
          view={renaming}
          onClose={() => setRenaming(null)}
          onRenamed={() => {
            // Unmounts the modal, which then starts from the new name when it is opened again.
            setRenaming(null)
            onRefetch()
          }}
          onUnconfirmed={onRefetch}
        />
      )}
    </>
  )
}

type SavedViewTabProps = {
  readonly view: SavedView
  readonly href: string
  readonly selected: boolean
  readonly onMenu: (position: MenuPosition, opener: HTMLElement) => void
}

function SavedViewTab({ view, href, selected, onMenu }: SavedViewTabProps) {
  const ref = useRef<HTMLAnchorElement>(null)
  // The tab of a deleted view takes the focus with it.
  useLayoutEffect(() => {
    // Both are looked up while the tab is in its row. The cleanup of a layout effect runs before
    // the element is removed, so it can still be the active one; after the removal the focus would
    // already be lost.
    const tab = ref.current
    const row = tab?.closest('nav')
    return () => {
      // Acts only if this tab had the focus. It goes to the selected tab or, if there is none, to
      // the first button of the row.
      if (tab === document.activeElement)
        restoreFocus(() => row?.querySelector<HTMLElement>('[aria-current]') ?? row?.querySelector('button'))
    }
  }, [])
  // A row that scrolls may hide the tab that has just been made.
  useLayoutEffect(() => {
    // With "nearest" a tab that is already in full view doesn't scroll. The second `?.` covers an
    // environment without `scrollIntoView`.
    if (selected) ref.current?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' })
  }, [selected])

  function onContextMenu(event: MouseEvent<HTMLElement>) {
    // Keeps the browser's own menu away; the next line keeps the event from handlers further up.
    event.preventDefault()
    event.stopPropagation()
    // `currentTarget` is the link itself, even when the click hit the icon or the name in it. It
    // gets the focus back later.
    onMenu({ top: event.clientY, left: event.clientX }, event.currentTarget)
  }
  function onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (!isMenuKey(event)) return
    event.preventDefault()
    // A key has no pointer position, so the menu goes under the tab: with its bottom at 40 the
    // menu starts at 44, level with the left edge.
    const { bottom, left } = event.currentTarget.getBoundingClientRect()
    onMenu({ top: bottom + MENU_GAP_PX, left }, event.currentTarget)
  }
  // A tab that isn't selected carries no `aria-current` at all. The focus lookup above relies on
  // that, as it matches the bare attribute.
  return (
    <Link
      ref={ref}
      href={href}
      aria-current={selected ? 'page' : undefined}
      draggable={false}
      {...{ onContextMenu, onKeyDown }}
      className={spaceTabClassName(selected)}
    >
      <ViewTypeIcon type={view.viewType} />
      <span dir="auto" data-tip-cut className="max-w-48 truncate">
        {view.name}
      </span>
    </Link>
  )
}

/**
 * Opens a dialog and is never the current page, so it takes the look of an unselected tab for
 * good.
 */
export function AddViewTab({ onOpen }: { readonly onOpen: () => void }) {
  return (
    // A list has a "View" button too, for its settings.
    <button
      type="button"
      aria-label="New view"
      aria-haspopup="dialog"
      onClick={onOpen}
      className={spaceTabClassName(false)}
    >
      <Plus aria-hidden strokeWidth={1.5} className="size-4" />
      View
    </button>
  )
}
