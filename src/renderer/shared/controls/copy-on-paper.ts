/**
 * What is copied is mostly pasted onto white, and takes the colours of the page along. So a copy has the light ones in
 * both themes, and the looks of `copied:` classes. The page has its own again before it is painted. Returns a stop function.
 */
export function copyOnPaper(): () => void {
  const onCopy = () => {
    // So it is also for text that is selected in a field.
    if (getSelection()?.isCollapsed) return
    document.body.dataset.onPaper = ''
    requestAnimationFrame(() => delete document.body.dataset.onPaper)
  }
  window.addEventListener('copy', onCopy)
  return () => window.removeEventListener('copy', onCopy)
}
