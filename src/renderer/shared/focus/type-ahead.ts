import { frameKind } from '../frame-kind'
import { isLetterKey } from '../is-letter-key'
import { isTypingTarget } from '../undo-key'

/** Two requests, one after the other, may take that long. */
const WAIT_MS = 30_000

let endLast = () => {}

/**
 * Call it when the person presses something that opens a text which has to load first. What they type until its field
 * gets the focus is written there, instead of pressing the button that still has it. Escape, Tab, a shortcut and a press
 * of the mouse give it up, as does `isComing` when it rejects or resolves to false: the text isn't going to open. A press
 * into `text`, which the field will replace, or into the empty space around it, gives up nothing.
 */
export function typeAhead(isComing?: Promise<boolean>, text: Element | null = null) {
  endLast()
  const waiting = new AbortController()
  const end = () => waiting.abort()
  endLast = end
  // A field that has opened behind another window gets its "focusin" only when somebody is back.
  setTimeout(() => isTypingTarget(document.activeElement) || end(), WAIT_MS)
  isComing?.then((comes) => comes || end(), end)

  let typed = ''
  function onKeyDown(event: KeyboardEvent) {
    const { key, isComposing, target } = event
    if (isComposing || isTypingTarget(target)) return
    if (key === 'Escape' || key === 'Tab') return end()
    const letter = key === 'Enter' ? '\n' : key
    if (letter.length > 1 && key !== 'Backspace') return
    if (isShortcut(event)) return isForText(event) ? undefined : end()
    // While a refusal may come, a first space or Enter is for the button. A text that is sure to open may be gone on with.
    if (isComing && typed === '' && letter.trim() === '' && target instanceof HTMLButtonElement) return
    typed = key === 'Backspace' ? typed.slice(0, -1) : typed + letter
    event.preventDefault()
    event.stopPropagation()
  }
  async function onFocusIn({ target }: FocusEvent) {
    if (!isTypingTarget(target)) return
    end()
    await null // An editor has then selected its first block. If that is a widget, this key makes a line for the letters.
    if (target !== document.activeElement) return
    target?.dispatchEvent(new KeyboardEvent('keypress', { charCode: typed.charCodeAt(0) }))
    for (const letter of typed) {
      await null // The field places its caret, and formats what is there, before the next letter.
      document.execCommand('insertText', false, letter)
    }
  }
  function onMouseDown({ detail, target }: MouseEvent) {
    // The second half of a double click is still the press that opened the text, as is another one on its busy button.
    const isAgain = detail > 1 || (target instanceof Element && target.closest('button[aria-busy=true]'))
    const isInText = target instanceof Element && (text?.contains(target) || target.contains(text))
    if (!isAgain && !isInText) end()
  }
  const options = { capture: true, signal: waiting.signal }
  document.addEventListener('keydown', onKeyDown, options)
  document.addEventListener('focusin', onFocusIn, options)
  document.addEventListener('mousedown', onMouseDown, options)
}

/** Whether a shortcut selects, copies, changes or saves a text. Any other leads elsewhere. */
const isForText = (event: KeyboardEvent) => [...'acsvxyz'].some((letter) => isLetterKey(event, letter))

/** With AltGr, or with Option on a Mac, keys type characters such as "@". */
export function isShortcut(event: KeyboardEvent): boolean {
  if (event.getModifierState('AltGraph')) return false
  return event.ctrlKey || event.metaKey || (event.altKey && frameKind() !== 'mac')
}
