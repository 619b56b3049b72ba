import type { FrameKind } from '../../bridge/app-info'

/** The window frame's style, which also tells which system's keyboard conventions apply. */
export function frameKind({ userAgent } = navigator): FrameKind {
  if (userAgent.includes('Mac OS X')) return 'mac'
  return userAgent.includes('Windows') ? 'windows' : 'plain'
}

/** A shortcut as this system writes it. */
export const shortcutText = (key: string) => (frameKind() === 'mac' ? `⌘${key}` : `Ctrl+${key}`)
