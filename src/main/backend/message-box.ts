export type MessageBox = {
  readonly type: 'info' | 'warning' | 'question'
  readonly message: string
  readonly detail: string
  /** The first is the default, and the last is what Escape chooses. */
  readonly buttons: readonly string[]
}

/** Resolves with the index of the chosen button. */
export type ShowMessageBox = (box: MessageBox) => Promise<number>
