const SLASH_MENU_CARET_GAP = 4
const SLASH_MENU_VIEWPORT_MARGIN = 8
export const SLASH_MENU_REDESIGN_MAX_HEIGHT_PX = 400

type Caret = { readonly top: number; readonly bottom: number; readonly left: number }
type Size = { readonly width: number; readonly height: number }
type Layout = { caret: Caret; menu: Size; viewport: Size; gap?: number; margin?: number }

/** Places the classic menu, in pixels of the window. It covers the caret before it leaves the window. */
export function computeSlashMenuPosition(layout: Layout) {
  const { caret, menu, viewport, gap = SLASH_MENU_CARET_GAP, margin = SLASH_MENU_VIEWPORT_MARGIN } = layout
  const roomBelow = viewport.height - caret.bottom - gap - margin
  const roomAbove = caret.top - gap - margin
  const placement = menu.height <= roomBelow || roomBelow >= roomAbove ? 'below' : 'above'

  const keepInside = (wanted: number, room: number) => Math.max(margin, Math.min(wanted, room - margin))
  const wantedTop = placement === 'below' ? caret.bottom + gap : caret.top - gap - menu.height
  const top = keepInside(wantedTop, viewport.height - menu.height)
  const left = keepInside(caret.left, viewport.width - menu.width)
  return { top, left, placement, maxHeight: Math.max(0, Math.min(menu.height, viewport.height - margin - top)) }
}

/** The redesigned menu is never taller than the roomier side of the caret, so it can always avoid the caret's line. */
export function computeSlashMenuRedesignMaxHeight(caret: Caret, viewport: Size, capPx: number): number {
  const room = Math.max(caret.top, viewport.height - caret.bottom) - SLASH_MENU_CARET_GAP - SLASH_MENU_VIEWPORT_MARGIN
  return Math.max(0, Math.min(capPx, Math.floor(room)))
}
