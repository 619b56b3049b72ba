/** Calls back at this pace while the page is visible, and never while it is hidden. Gives the way to stop. */
export function startVisibleInterval(callback: () => void, intervalMs: number): () => void {
  let timer: ReturnType<typeof setInterval> | undefined
  const follow = () => {
    clearInterval(timer)
    timer = document.visibilityState === 'hidden' ? undefined : setInterval(callback, intervalMs)
  }
  follow()
  document.addEventListener('visibilitychange', follow)
  return () => {
    clearInterval(timer)
    document.removeEventListener('visibilitychange', follow)
  }
}
