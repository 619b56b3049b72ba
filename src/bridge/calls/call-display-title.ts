import { cutText } from '../cut-text'
import { CALL_SOURCE_LABELS, type CallSource } from './call-values'

/** What meeting platforms call a meeting that nobody named. */
export const GENERIC_CALL_TITLES: ReadonlySet<string> = new Set([
  'Call',
  'Google Meet',
  'Huddle',
  'Instant meeting',
  'Meeting',
  'Microsoft Teams meeting',
  'New meeting',
  'Untitled',
  'Untitled meeting',
  'Zoom Meeting',
])
const TITLE_MAX_LENGTH = 200
const ISO_DAY_SHAPE = /^\d{4}-\d{2}-\d{2}/

type TitledCall = {
  readonly title: string | null
  readonly meetingSource: CallSource
  readonly startedAtISO: string | null
}

/** A call's title wherever it is shown: its own, or else its platform and date. */
export function callDisplayTitle({ title, meetingSource, startedAtISO }: TitledCall): string {
  const own = title?.trim() ?? ''
  if (own !== '' && !GENERIC_CALL_TITLES.has(own)) return cutText(own, TITLE_MAX_LENGTH)
  const [day] = startedAtISO?.match(ISO_DAY_SHAPE) ?? []
  return [CALL_SOURCE_LABELS[meetingSource], day].filter(Boolean).join(' · ')
}
