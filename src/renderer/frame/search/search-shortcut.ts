/*
 * Matches a key press against the search shortcut: presses held by an input method or carrying Alt
 * or Shift fail first, then K needs exactly one platform modifier.
 */
import type { FrameKind } from '../../../bridge/app-info'
import { isLetterKey } from '../../shared/is-letter-key'

type Press = Pick<KeyboardEvent, 'key' | 'code' | 'metaKey' | 'ctrlKey' | 'altKey' | 'shiftKey' | 'isComposing'>

/** Command+K on a Mac, Control+K elsewhere. */
export function isSearchShortcut(press: Press, frame: FrameKind): boolean {
  const { key, metaKey, ctrlKey, altKey, shiftKey, isComposing } = press
  if (isComposing || key === 'Process' || altKey || shiftKey) return false
  // Holding both Command and Control matches on no system, since each side demands that the other
  // modifier is up.
  return isLetterKey(press, 'k') && (frame === 'mac' ? metaKey && !ctrlKey : ctrlKey && !metaKey)
}
