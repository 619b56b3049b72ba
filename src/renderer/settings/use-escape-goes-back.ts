import { useEffect, useEffectEvent } from 'react'

/** Escape leaves the settings, unless something on the page has a use for it. */
export function useEscapeGoesBack(onBack: () => void) {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Escape' || escapeBelongsElsewhere(event)) return
    event.preventDefault()
    onBack()
  })
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listen)
    return () => window.removeEventListener('keydown', listen)
  }, [])
}

/** Open menus and dialogs have taken it by now. In a field it ends the typing. */
function escapeBelongsElsewhere({ defaultPrevented, isComposing, target }: KeyboardEvent): boolean {
  const field = 'input:not([type=checkbox], [type=radio]), textarea, select, [contenteditable]'
  return defaultPrevented || isComposing || (target instanceof Element && target.closest(field) !== null)
}
