/** The system's notifications, as services use them. Tests pass a fake. */
export type NotificationHost = {
  readonly isSupported: () => boolean
  readonly create: (content: { readonly title: string; readonly body: string }) => {
    readonly onClick: (listener: () => void) => void
    readonly onShow: (listener: () => void) => void
    readonly onFailed: (listener: (error: string) => void) => void
    readonly onClose: (listener: () => void) => void
    readonly show: () => void
  }
}
