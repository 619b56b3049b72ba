import { toastsFromHere } from '../overlays/toast-list'

const SHOWN_MS = 8_000

const cutMessage = (max: number) =>
  `This field takes ${max.toLocaleString('en-US')} characters, so the end of your text was left out.`

/** Browsers cut what is written or pasted at a field's `maxLength` without a word. This says so. Returns a stop function. */
export function tellTextLimits(): () => void {
  let told: { readonly field: Element; readonly at: number } | null = null

  /** What is typed doesn't bring the message in anew with each further key. */
  function tell(field: LimitedField, at: number, isTyped: boolean) {
    if (isTyped && told?.field === field && at - told.at < SHOWN_MS) return
    told = { field, at }
    toastsFromHere().showToast({ message: cutMessage(field.maxLength), tone: 'error', durationMs: SHOWN_MS })
  }
  function onBeforeInput({ target, data, inputType, isComposing, timeStamp }: InputEvent) {
    if (!isLimited(target) || !data || isComposing || !inputType.startsWith('insert')) return
    const text = target instanceof HTMLInputElement ? data.replace(/[\r\n]/g, '') : data
    const replaced = (target.selectionEnd ?? 0) - (target.selectionStart ?? 0)
    if (target.value.length - replaced + text.length <= target.maxLength) return
    tell(target, timeStamp, inputType === 'insertText')
  }
  /** Until then, a composed word can still get shorter. The field has been cut, but the event has the whole word. */
  function onCompositionEnd({ target, data, timeStamp }: CompositionEvent) {
    if (!isLimited(target) || target.value.length < target.maxLength) return
    const beforeCaret = target.value.slice(0, target.selectionEnd ?? target.maxLength)
    if (!beforeCaret.endsWith(data)) tell(target, timeStamp, true)
  }
  window.addEventListener('beforeinput', onBeforeInput)
  window.addEventListener('compositionend', onCompositionEnd)
  return () => {
    window.removeEventListener('beforeinput', onBeforeInput)
    window.removeEventListener('compositionend', onCompositionEnd)
  }
}

type LimitedField = HTMLInputElement | HTMLTextAreaElement

function isLimited(target: EventTarget | null): target is LimitedField {
  const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
  return isField && target.maxLength >= 0
}
