import type { CallListItem } from '../../bridge/calls/call-list'

/** How a call was recorded, tested in this order: the first that holds wins. */
export const CALL_CAPTURE_KINDS = ['notetaker', 'local', 'recorder'] as const
export type CaptureKind = (typeof CALL_CAPTURE_KINDS)[number]

const CAPTURE_LABELS: Readonly<Record<CaptureKind, string>> = {
  notetaker: 'Recorded by the notetaker',
  local: 'Recorded on a computer',
  recorder: 'Recorded by Vemra',
}
/** What the platform calls a way of recording, and how people know it. */
const PROVIDER_LABELS: Readonly<Record<string, string>> = {
  notetaker: 'Notetaker',
  desktop: 'This app',
  fathom: 'Fathom',
  zoom: 'Zoom',
}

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

/** The outside service that a call was brought in from. */
export function captureProviderLabel(provider: string | null): string | null {
  if (!provider) return null
  return PROVIDER_LABELS[provider] ?? provider.charAt(0).toUpperCase() + provider.slice(1)
}
