import type { RecorderMeeting } from '../../../bridge/recorder/recorder-state'

/** The meeting app behind an engine's platform word, such as "google-meet" or "zoom.us". */
export function appNamed(platform: string): RecorderMeeting['app'] {
  const whole = platform.trim().toLowerCase()
  const words = whole.split(/[-_\s.]+/)
  if (words.includes('zoom')) return 'zoom'
  if (words.includes('meet') || whole === 'googlemeet') return 'meet'
  if (words.includes('teams') || words.includes('msteams')) return 'teams'
  return words.includes('slack') ? 'slack' : null
}
