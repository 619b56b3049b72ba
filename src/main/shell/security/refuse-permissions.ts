import { session, systemPreferences, type WebContents } from 'electron'
import { errorMessage } from '../../backend/error-message'
import { logger } from '../../backend/logger'
import { APP_URL, isAppUrl } from './app-page'

/** Everything else is refused, reading the clipboard too. A feature that needs a permission adds it here. */
const GRANTED: ReadonlySet<string> = new Set(['fullscreen', 'clipboard-sanitized-write'])

const log = logger.create('permissions')

type Requester = { readonly isMainFrame: boolean; readonly requestingUrl?: string }

export function refusePermissions() {
  const { defaultSession } = session
  defaultSession.setPermissionRequestHandler((_contents, permission, answer, details) => {
    const mayHave = isGranted(permission, details, requestedMedia(details))
    if (mayHave && permission === 'media') void systemGrantsMicrophone().then(answer)
    else answer(mayHave)
  })
  defaultSession.setPermissionCheckHandler((_contents, permission, _origin, details) =>
    isGranted(permission, details, [details.mediaType]),
  )
}

/** A Mac asks the person once. A page that doesn't wait for their answer records silence. */
async function systemGrantsMicrophone(): Promise<boolean> {
  if (process.platform !== 'darwin') return true
  try {
    return await systemPreferences.askForMediaAccess('microphone')
  } catch (error) {
    log.error('permissions.microphone_not_asked', { error: errorMessage(error) })
    return false
  }
}

/** Of the devices, only the microphone is granted, for dictation, and never to a frame inside the page. */
function isGranted(permission: string, requester: Requester, mediaTypes: readonly unknown[]): boolean {
  if (permission !== 'media') return GRANTED.has(permission)
  const isSoundOnly = mediaTypes.length === 1 && mediaTypes[0] === 'audio'
  return isSoundOnly && isOwnPage(requester)
}

/** Screen and camera are granted only in the session that records clips, and there only to the pages that `allows` names. */
export function grantCapturePermissions(
  partition: string,
  allows: (pageId: number, permission: string, mediaTypes: readonly string[]) => boolean,
) {
  const mayHave = (
    contents: WebContents | null,
    permission: string,
    requester: Requester,
    mediaTypes: readonly string[],
  ) => contents !== null && isOwnPage(requester) && allows(contents.id, permission, mediaTypes)
  const captureSession = session.fromPartition(partition)
  captureSession.setPermissionRequestHandler((contents, permission, answer, details) =>
    answer(mayHave(contents, permission, details, requestedMedia(details))),
  )
  captureSession.setPermissionCheckHandler((contents, permission, _origin, details) =>
    mayHave(contents, permission, details, details.mediaType ? [details.mediaType] : []),
  )
}

function isOwnPage({ isMainFrame, requestingUrl = '' }: Requester): boolean {
  return isMainFrame && isAppUrl(requestingUrl, APP_URL)
}

/** A request names all its media types, where a check names one. */
function requestedMedia(details: Requester & { readonly mediaTypes?: readonly string[] }): readonly string[] {
  return details.mediaTypes ?? []
}
