import type { CallListItem } from '../../bridge/calls/call-list'

/** How a call was recorded, tested in this order: the first that holds wins. */
export const CALL_CAPTURE_KINDS = ['notetaker', 'local', 'recorder'] as const
export type CaptureKind = (typeof CALL_CAPTURE_KINDS)[number]

const NOTETAKER_LABEL = 'Recorded by the notetaker'
const LOCAL_LABEL = 'Recorded on a computer'
const RECORDER_LABEL = 'Recorded by Vemra'
const CAPTURE_LABELS: Readonly<Record<CaptureKind, string>> = {
  notetaker: NOTETAKER_LABEL,
  local: LOCAL_LABEL,
  recorder: RECORDER_LABEL,
}
/** The providers that are Vemra itself. Their calls weren't imported. */
const OWN_PROVIDERS: ReadonlyMap<string, string> = new Map([
  ['notetaker', 'Notetaker'],
  ['desktop', 'This app'],
])

type Captured = Pick<CallListItem, 'recorderSourceKind' | 'recordedByVemraRecorder'>

export function callCaptureMark({ recorderSourceKind, recordedByVemraRecorder }: Captured) {
  const holds: Readonly<Record<CaptureKind, boolean>> = {
    notetaker: recorderSourceKind === 'bot',
    local: recorderSourceKind === 'desktop_upload',
    recorder: recordedByVemraRecorder === true,
  }
  const kind = CALL_CAPTURE_KINDS.find((candidate) => holds[candidate])
  return kind ? { kind, label: CAPTURE_LABELS[kind] } : null
}

/** The name of any way of capturing a call, as the filter offers it. */
export function callCaptureBadgeLabel(provider: string): string {
  return OWN_PROVIDERS.get(provider) ?? provider.charAt(0).toUpperCase() + provider.slice(1)
}

/** The outside service that a call was brought in from, if there is one. */
export function captureProviderLabel(provider: string | null): string | null {
  return provider && !OWN_PROVIDERS.has(provider) ? callCaptureBadgeLabel(provider) : null
}

export const importedFrom = (providerLabel: string) => `Imported from ${providerLabel}`
