/** Moves the window by its top edge, where the window draws its own frame. A screen header takes its place. */
export function TopDragRow() {
  return <div aria-hidden data-window-band className="window-drag h-11 shrink-0" />
}
