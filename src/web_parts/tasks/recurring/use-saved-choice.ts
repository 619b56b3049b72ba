import { useRef, useState } from 'react'

/**
 * A choice that shows at once and is saved behind. Saves go out one after another, and only the newest choice that
 * waits is sent, so the last one wins. When that one fails, what was saved last shows again.
 */
export function useSavedChoice<Choice>(initial: Choice, save: (choice: Choice) => Promise<boolean>) {
  const [shown, setShown] = useState(initial)
  const choices = useRef({ saved: initial, wanted: initial, isSaving: false }).current

  async function choose(choice: Choice) {
    choices.wanted = choice
    setShown(choice)
    if (choices.isSaving) return
    choices.isSaving = true
    let sent: Choice
    do {
      sent = choices.wanted
      if (await save(sent)) choices.saved = sent
      else if (choices.wanted === sent) choices.wanted = choices.saved
      else continue
    } while (choices.wanted !== choices.saved)
    choices.isSaving = false
    setShown(choices.saved)
  }
  return [shown, (choice: Choice) => void choose(choice)] as const
}
