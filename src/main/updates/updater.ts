/** What the updates service uses of electron-updater, and what the simulation provides. */
export type Updater = {
  readonly on: {
    (event: 'checking-for-update' | 'update-not-available', listener: () => void): unknown
    (event: 'update-available' | 'update-downloaded', listener: (update: { version: string }) => void): unknown
    /** Also how a failed install is reported. */
    (event: 'error', listener: (error: Error) => void): unknown
  }
  /** While a check runs, it returns that check's promise again. */
  readonly checkForUpdates: () => Promise<{ readonly downloadPromise?: Promise<unknown> | null } | null | undefined>
  readonly quitAndInstall: (isSilent: boolean, startsAgain: boolean) => void
}

/** On a Mac a download can be installed only after the system's own updater has staged it. */
export type Staging = { readonly onStaged: (listener: () => void) => void }
