/** The drag region at the top of a window without a native title bar. A screen header replaces it. */
export function TopDragRow() {
  return <div aria-hidden data-window-band className="window-drag h-11 shrink-0" />
}
