/*
 * Lays out the signed-in window as a menu, an optional column and the page. The area and the
 * person's choices give the column its form, and the form decides whether the toggle, the account
 * menu and the column's slot sit in a wide aside, a narrow one or a bar over the page. A collapse
 * runs from the resizer's handlers through the width hook back into the form hook. The slot
 * elements are handed down to the page through a provider, so the page can fill a column that the
 * shell renders.
 */
import { type ReactNode, useState } from 'react'
import type { AuthUser } from '../../bridge/account/auth-state'
import { type AreaColumn, AreaColumnProvider } from '../shared/layout/area-column'
import { TopDragRow } from '../shared/layout/top-drag-row'
import { useRoomBeside } from '../shared/layout/use-room-beside'
import { type AreaId, areaOf } from '../shared/navigation/areas'
import { AccountMenu } from './account-menu/account-menu'
import { ColumnResizer } from './column/column-resizer'
import { ColumnToggle } from './column/column-toggle'
import { COLUMN_STRIP_WIDTH, COLUMN_WIDTH_DEFAULT } from './column/column-width'
import { useColumnForm } from './column/use-column-form'
import { useColumnWidth } from './column/use-column-width'
import { focusMainIfLost } from './focus-main-if-lost'
import { SearchButton } from './search/search-button'
import { SectionBar } from './strip/section-bar'
import { UpdateInColumn } from './update-card'

const APP_SHELL_COPY = { column: 'Sidebar' }

type AppShellProps = {
  user: AuthUser
  area: AreaId
  onNavigate: (area: AreaId) => void
  recording: boolean
  paused: boolean
  inboxCount?: number | null
  /** Replaces the section strip in an area that has its own page. */
  pageMenu?: ReactNode
  /**
   * Goes to the section strip alone, so it isn't called while `pageMenu` stands in the strip's
   * place.
   */
  onReachArea?: (area: AreaId) => void
  children: ReactNode
}

/** The window of a signed-in person: section strip, area column, page. */
export function AppShell({
  user,
  area,
  onNavigate,
  recording,
  paused,
  inboxCount,
  pageMenu,
  onReachArea,
  children,
}: AppShellProps) {
  // Must come before the width hook, which takes both the form and `collapse` from here.
  const { form, toggleRef, toggle, collapse } = useColumnForm(area)
  // Strip, bar and none all count as collapsed, so the keys and the drag then open the column and
  // don't resize it.
  const { attach, width, dragging, separatorProps } = useColumnWidth({
    collapsed: form !== 'column',
    onCollapse: collapse,
  })
  // A bar or a strip passes the full default of 272 px, while an open column or an area without
  // one passes 0.
  useRoomBeside('hidden-column', form === 'bar' || form === 'strip' ? COLUMN_WIDTH_DEFAULT : 0)
  // State and not a ref: React calls the setter with the new element, or with null on removal, and
  // the render that follows passes it on in `place`. A plain ref would change without a new
  // render.
  const [space, setSpace] = useState<HTMLElement | null>(null)
  // Filled in the wide column alone, whose header has this slot. In the other forms it is null.
  const [top, setTop] = useState<HTMLElement | null>(null)
  const { column, barViews } = areaOf(area)

  // One button for three possible places. The forms exclude one another, so `toggleRef` holds the
  // button of the form on screen.
  const toggleButton = <ColumnToggle ref={toggleRef} open={form === 'column'} onToggle={toggle} />
  const accountMenu = (compact: 'strip' | 'top' | false) => (
    <AccountMenu user={user} onNavigate={onNavigate} recording={recording} compact={compact} />
  )
  // `element` lags one render behind the form, because a slot is attached after rendering. It is
  // null at the first mount, and stays null in a bar whose area has no `barViews`.
  const place: AreaColumn | null = form === 'none' ? null : { place: form, element: space, top }

  // The provider keeps its position inside `main` whatever the form is, so the page isn't
  // remounted and keeps its state when the column opens or closes.
  return (
    <div className="relative flex h-dvh overflow-clip">
      {pageMenu || (
        <SectionBar
          area={area}
          onNavigate={onNavigate}
          recording={recording}
          paused={paused}
          inboxCount={inboxCount}
          onReach={onReachArea}
        />
      )}
      {form === 'column' && (
        <aside
          aria-label={APP_SHELL_COPY.column}
          ref={attach}
          style={{ width }}
          // The resizer lies over the padding, and so over no scroll bar.
          className="flex shrink-0 flex-col bg-side pr-1.5 any-pointer-coarse:pr-3"
        >
          <div className="window-drag flex h-11 shrink-0 items-center gap-1 px-2">
            <SearchButton look="row" />
            <div ref={setTop} className="flex items-center gap-1 empty:hidden" />
            {toggleButton}
          </div>
          <div ref={setSpace} className="flex min-h-0 flex-1 flex-col" />
          <UpdateInColumn />
          {accountMenu(false)}
        </aside>
      )}
      {form === 'strip' && (
        <aside
          aria-label={APP_SHELL_COPY.column}
          ref={attach}
          style={{ width: COLUMN_STRIP_WIDTH }}
          className="flex shrink-0 flex-col items-center bg-side"
        >
          <div className="window-drag flex h-11 w-full shrink-0 items-center justify-center">{toggleButton}</div>
          <div ref={setSpace} className="flex min-h-0 w-full flex-1 flex-col" />
          {accountMenu('strip')}
        </aside>
      )}
      <main
        ref={focusMainIfLost}
        className="relative flex min-w-0 flex-1 flex-col border-border border-l bg-page outline-hidden"
      >
        {/* Stays mounted during a drag that has collapsed the column, so that the drag can reopen it. */}
        {column && (form !== 'bar' || dragging) && (
          <ColumnResizer dragging={dragging} collapsed={form !== 'column'} separatorProps={separatorProps} />
        )}
        <TopDragRow />
        {form === 'bar' && (
          <div
            data-screen-header
            data-column-bar
            className="window-drag flex h-12 shrink-0 items-center gap-1 border-border border-b pr-[max(0.5rem,var(--window-controls))] pl-2"
          >
            {toggleButton}
            <div ref={barViews ? setSpace : null} className="flex min-w-0 flex-1 items-center overflow-x-auto" />
            <SearchButton look="icon" />
            {accountMenu('top')}
          </div>
        )}
        <AreaColumnProvider value={place}>{children}</AreaColumnProvider>
        {/* After the page, or the drag region of its header would cover the top of the resizer. */}
        {column && form !== 'bar' && (
          <div
            aria-hidden
            className="pointer-events-none absolute inset-y-0 left-0 w-1.5 any-pointer-coarse:w-3 [app-region:no-drag]"
          />
        )}
      </main>
    </div>
  )
}
