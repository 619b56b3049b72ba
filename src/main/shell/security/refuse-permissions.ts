import { session } from 'electron'

/** Pages get nothing beyond what every page may do. A feature that needs more adds its permission here: recordings fill the screen. */
const GRANTED: ReadonlySet<string> = new Set(['fullscreen'])

export function refusePermissions() {
  const { defaultSession } = session
  defaultSession.setPermissionRequestHandler((_contents, permission, answer) => answer(GRANTED.has(permission)))
  defaultSession.setPermissionCheckHandler((_contents, permission) => GRANTED.has(permission))
}
