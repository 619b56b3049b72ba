import type { FrameKind } from '../../bridge/app-info'

/** How this window is framed, which also tells whose habits the keyboard follows. */
export function frameKind({ userAgent } = navigator): FrameKind {
  if (userAgent.includes('Mac OS X')) return 'mac'
  return userAgent.includes('Windows') ? 'windows' : 'plain'
}
