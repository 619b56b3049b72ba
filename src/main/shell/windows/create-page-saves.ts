import { createListeners } from '../../../bridge/create-listeners'

/** Asks the main window's page to send what it still holds, before a quit and before the window goes. */
export function createPageSaves() {
  const asked = createListeners()
  /** Whether a page is open that will answer. */
  let answers = false
  let saving: { readonly saved: Promise<void>; readonly end: () => void } | null = null

  function pageSaved() {
    saving?.end()
    saving = null
  }

  return {
    /** Resolves once the page has saved, or is gone. The caller sets a limit. */
    async savePage() {
      if (!answers) return
      let end = () => {}
      const saved = new Promise<void>((resolve) => {
        end = resolve
      })
      saving ??= { saved, end }
      const { saved: allSaved } = saving
      asked.notify()
      await allSaved
    },
    onSaveAsked: asked.add,
    pageSaved,
    /** A page that was loaded anew doesn't know what the one before it was asked. */
    pageAnswers(open: boolean) {
      answers = open
      pageSaved()
    },
  }
}
