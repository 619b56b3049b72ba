import { frameKind } from '../frame-kind'

/** A shortcut as this system writes it. */
export const shortcutText = (key: string) => (frameKind() === 'mac' ? `⌘${key}` : `Ctrl+${key}`)
