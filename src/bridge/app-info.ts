/** The window's frame style, which also tells pages which system's conventions to follow. */
export type FrameKind = 'mac' | 'windows' | 'plain'

/** Facts about the running app. */
export type AppInfo = {
  readonly version: string
  readonly logsFolder: string
  /** The web app's origin, or null where this build has none. */
  readonly webOrigin: string | null
  readonly system: FrameKind
  /** A development switch makes the notch rules take this computer for a Mac. */
  readonly notchAsMac?: boolean
}
