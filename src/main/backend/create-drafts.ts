import { createUnsentTexts, type UnsentDeps } from './create-unsent-texts'
import type { Log } from './logger'
import type { OnShutdown } from './quit-hooks'

type Deps = { readonly unsent: UnsentDeps; readonly onShutdown: OnShutdown; readonly log: Log }

/**
 * The bridge area `drafts`: half-written chat messages and comments, by the id of the thread, the task or the comment that
 * they answer. A box asks for its text when it appears.
 */
export function createDrafts({ unsent, onShutdown, log }: Deps) {
  const newTexts = (userId: string | null) => createUnsentTexts({ ...unsent, kind: 'draft', userId, log })
  let person: string | null = null
  let texts = newTexts(person)
  onShutdown(() => texts.written())

  return {
    /** An empty text forgets it. */
    hold(id: string, text: string) {
      if (text !== '') return texts.set(id, { text, workspaceId: null })
      texts.delete(id)
      void texts.written() // At once: it was probably sent, and must not be back after a crash.
    },

    async held(id: string): Promise<string> {
      const { loaded, get } = texts
      await loaded
      return get(id)?.text ?? ''
    },

    /** Also called for the same person, such as when the computer is online again. */
    setActive(_isActive: boolean, _cause?: 'asked' | 'lost', userId: string | null = null) {
      if (userId === person) return
      void texts.written()
      person = userId
      texts = newTexts(userId)
    },
  }
}
