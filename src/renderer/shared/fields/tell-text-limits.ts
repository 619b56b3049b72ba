import { toastsFromHere } from '../overlays/toast-list'

const SHOWN_MS = 8_000

const cutMessage = (max: number) =>
  `This field takes ${max.toLocaleString('en-US')} characters, so the end of your text was left out.`

/** Browsers cut what is typed or pasted at a field's `maxLength` without a word. This says so. Returns a stop function. */
export function tellTextLimits(): () => void {
  let told: { readonly field: Element; readonly at: number } | null = null

  function onBeforeInput({ target, data, inputType, isComposing, timeStamp }: InputEvent) {
    const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement
    if (!isField || target.maxLength < 0 || !data || isComposing || !inputType.startsWith('insert')) return
    const text = target instanceof HTMLInputElement ? data.replace(/[\r\n]/g, '') : data
    const replaced = (target.selectionEnd ?? 0) - (target.selectionStart ?? 0)
    if (target.value.length - replaced + text.length <= target.maxLength) return
    // Each further key would bring the message in anew.
    if (inputType === 'insertText' && told?.field === target && timeStamp - told.at < SHOWN_MS) return
    told = { field: target, at: timeStamp }
    toastsFromHere().showToast({ message: cutMessage(target.maxLength), tone: 'error', durationMs: SHOWN_MS })
  }
  window.addEventListener('beforeinput', onBeforeInput)
  return () => window.removeEventListener('beforeinput', onBeforeInput)
}
