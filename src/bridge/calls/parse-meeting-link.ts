/**
 * Turns typed text into a meeting link with a platform and a key, or into a reason for refusing
 * it. The text is trimmed, given a scheme if it is a bare host, and parsed as a URL; then the host
 * picks the platform, and that platform's path rule looks for a meeting. The host is judged before
 * the path, so `missing_meeting_code` implies a supported platform.
 */
const MEETING_LINK_MAX_LENGTH = 2_048
const BARE_HOST = /^[a-z\d-]+(\.[a-z\d-]+)+([/?#]|$)/i
const MEET_CODE = /^[a-z]{3}-[a-z]{4}-[a-z]{3}$/
const MEETING_NUMBER = /^\d+$/
const PERSONAL_LINK_NAME = /^[a-z\d][\w.-]*$/

export type MeetingLinkProblem = 'unsupported_platform' | 'missing_meeting_code'
export type MeetingLink =
  | {
      readonly ok: true
      readonly platform: 'meet' | 'zoom' | 'teams'
      readonly meetingUrl: string
      /** The same for every spelling of the link. It has no query, and so no passcode. */
      readonly key: string
    }
  | { readonly ok: false; readonly reason: MeetingLinkProblem }

const UNSUPPORTED = { ok: false, reason: 'unsupported_platform' } as const

/** Whether a text is a link to a meeting that the notetaker can join. */
export function parseMeetingLink(text: string): MeetingLink {
  const typed = text.trim()
  if (typed.length > MEETING_LINK_MAX_LENGTH || /\s/.test(typed)) return UNSUPPORTED
  const meetingUrl = BARE_HOST.test(typed) ? `https://${typed}` : typed
  if (!URL.canParse(meetingUrl)) return UNSUPPORTED
  const { protocol, username, password, hostname, pathname } = new URL(meetingUrl)
  const platform = platformOf(hostname)
  if (!platform || username || password || !/^https?:$/.test(protocol)) return UNSUPPORTED

  const path = pathname.toLowerCase().split('/').filter(Boolean)
  // A Meet code is the whole identity, so `/abc-defg-hij/x` keeps only its first segment. The
  // other platforms keep their full path in the key.
  const segments = platform === 'meet' ? path.slice(0, 1) : path
  const hasMeeting = {
    meet: MEET_CODE.test(segments[0] ?? ''),
    zoom: hasZoomMeeting(segments),
    teams: hasTeamsMeeting(hostname, segments),
  }
  if (!hasMeeting[platform]) return { ok: false, reason: 'missing_meeting_code' }
  return { ok: true, platform, meetingUrl, key: [hostname, ...segments].join('/') }
}

function platformOf(host: string) {
  if (host === 'meet.google.com') return 'meet'
  if (host === 'teams.microsoft.com' || host === 'teams.live.com') return 'teams'
  // The leading dot lets in `us02web.zoom.us` but not `notzoom.us`.
  return host === 'zoom.us' || host.endsWith('.zoom.us') ? 'zoom' : null
}

function hasZoomMeeting([first, second = '', third = '']: readonly string[]): boolean {
  if (first === 'j') return MEETING_NUMBER.test(second)
  if (first === 'my') return PERSONAL_LINK_NAME.test(second)
  if (first !== 'wc') return false
  // The number may follow `join` or precede it: `wc/join/123` and `wc/123/join` pass, but `wc/123`
  // doesn't.
  return second === 'join' ? MEETING_NUMBER.test(third) : third === 'join' && MEETING_NUMBER.test(second)
}

function hasTeamsMeeting(host: string, [first, second = '', third]: readonly string[]): boolean {
  if (first === 'meet') return MEETING_NUMBER.test(second)
  return host === 'teams.microsoft.com' && first === 'l' && second === 'meetup-join' && third !== undefined
}
