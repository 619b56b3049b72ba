import { createListeners } from '../../../bridge/create-listeners'

/** What the main window shows, as its page reports it. */
export type AreaReport = { readonly area: string | null; readonly unsavedWork: boolean }

/** `reopen`: the area that the main window is to open on, handed out once. */
export function createWindowReports(reopen: string | null) {
  const listeners = createListeners()
  let latest: AreaReport = { area: null, unsavedWork: false }
  let reopenArea = reopen

  function report(next: AreaReport) {
    const flipped = next.unsavedWork !== latest.unsavedWork
    latest = next
    if (flipped) listeners.notify()
  }
  return {
    report,
    latest: () => latest,
    onUnsavedWorkChanged: listeners.add,
    /** Resolves at the next report of a page without unsaved work. */
    nothingUnsaved: () =>
      new Promise<void>((resolve) => {
        const stop = listeners.add(() => {
          if (latest.unsavedWork) return
          stop()
          resolve()
        })
      }),
    /** A closed window holds no unsaved work. */
    windowClosed: () => report({ ...latest, unsavedWork: false }),
    takeReopenArea() {
      const area = reopenArea
      reopenArea = null
      return area
    },
  }
}
