/** Hides or shows the page, as minimising the window does. */
export function setPageHidden(isHidden: boolean): void {
  const state = isHidden ? 'hidden' : 'visible'
  if (document.visibilityState === state) return
  Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
  document.dispatchEvent(new Event('visibilitychange'))
}
