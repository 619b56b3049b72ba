/** Whether this copy of the app can open at login. */
export type LoginItemAvailability = 'available' | 'unsupported-system' | 'dev-copy' | 'outside-applications'

export type LoginItemState = {
  readonly status: 'ready'
  readonly availability: LoginItemAvailability
  readonly on: boolean
  /** macOS waits for the person to allow the app in its Login Items. */
  readonly needsApproval: boolean
}
