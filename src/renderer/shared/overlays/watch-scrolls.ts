/**
 * Calls `onScroll` for every scroll in the window, until the returned function is called. It starts with the next
 * frame: the browser reports a scroll one frame late, and the one that brought a button into view must not close what
 * that button has just opened.
 */
export function watchScrolls(onScroll: (event: Event) => void): () => void {
  const frame = requestAnimationFrame(() => window.addEventListener('scroll', onScroll, true))
  return () => {
    cancelAnimationFrame(frame)
    window.removeEventListener('scroll', onScroll, true)
  }
}
