import type { FrameKind } from '../../../bridge/app-info'

type Press = Pick<KeyboardEvent, 'key' | 'code' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'isComposing'>

/** Command+K on a Mac, Control+K elsewhere. On non-Latin layouts the physical K key counts. */
export function isSearchShortcut(press: Press, frame: FrameKind): boolean {
  const { key, code, metaKey, ctrlKey, altKey, shiftKey, isComposing } = press
  if (isComposing || key === 'Process' || altKey || shiftKey) return false
  const isK = /^[a-z]$/i.test(key) ? key.toLowerCase() === 'k' : code === 'KeyK'
  return isK && (frame === 'mac' ? metaKey && !ctrlKey : ctrlKey && !metaKey)
}
