import { useEffect, useState } from 'react'

/** The global shortcut for a new clip. Null until it is read, and when another app holds it. */
export function useShortcutLabel(): string | null {
  const [label, setLabel] = useState<string | null>(null)
  useEffect(() => {
    vemra.clips.getShortcut().then(
      (shortcut) => setLabel(shortcut.available ? shortcut.label : null),
      (error) => console.warn('clip panel: the shortcut could not be read', error),
    )
  }, [])
  return label
}
