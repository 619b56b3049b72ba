import { useRef, useState } from 'react'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { holdUntilSent } from '../../../renderer/shared/unsent/unsent-work'

/** False when it failed. */
type Save<Choice> = (choice: Choice, workspaceId: string) => Promise<boolean>

/**
 * A choice that shows at once and is saved behind. Saves go out one after another, and only the newest choice that
 * waits is sent, so the last one wins. When that one fails, what was saved last shows again.
 */
export function useSavedChoice<Choice>(initial: Choice, save: Save<Choice>) {
  const [shown, setShown] = useState(initial)
  const choices = useRef({ saved: initial, wanted: initial, isSaving: false }).current

  async function choose(choice: Choice) {
    choices.wanted = choice
    setShown(choice)
    if (choices.isSaving) return
    choices.isSaving = true
    const begun = beginWork()
    let sent: Choice
    do {
      sent = choices.wanted
      if (begun.isOver()) return
      if (await save(sent, begun.workspaceId)) choices.saved = sent
      else if (choices.wanted === sent) choices.wanted = choices.saved
    } while (choices.wanted !== choices.saved)
    choices.isSaving = false
    setShown(choices.saved)
  }
  return [shown, (choice: Choice) => void holdUntilSent(choose(choice))] as const
}
