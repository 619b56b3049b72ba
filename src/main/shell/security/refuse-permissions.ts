import { session } from 'electron'
import { APP_URL, isAppUrl } from './app-page'

/** Everything else is refused, reading the clipboard too. A feature that needs a permission adds it here. */
const GRANTED: ReadonlySet<string> = new Set(['fullscreen', 'clipboard-sanitized-write'])

type Asker = { readonly isMainFrame: boolean; readonly requestingUrl?: string }

export function refusePermissions() {
  const { defaultSession } = session
  defaultSession.setPermissionRequestHandler((_contents, permission, answer, details) =>
    answer(isGranted(permission, details, ('mediaTypes' in details && details.mediaTypes) || [])),
  )
  defaultSession.setPermissionCheckHandler((_contents, permission, _origin, details) =>
    isGranted(permission, details, [details.mediaType]),
  )
}

/** Of the devices, only the microphone is granted, for dictation, and never to a frame inside the page. */
function isGranted(permission: string, asker: Asker, mediaTypes: readonly unknown[]): boolean {
  if (permission !== 'media') return GRANTED.has(permission)
  const isSoundOnly = mediaTypes.length === 1 && mediaTypes[0] === 'audio'
  return isSoundOnly && asker.isMainFrame && isAppUrl(asker.requestingUrl ?? '', APP_URL)
}
