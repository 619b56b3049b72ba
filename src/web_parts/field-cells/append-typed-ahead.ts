/** Adds what was typed before the box appeared, as if it were typed now. Answers whether the box took it. */
export function appendTypedAhead(box: Element, text: string): boolean {
  const isTextBox = box instanceof HTMLInputElement || box instanceof HTMLTextAreaElement
  if (text === '' || !isTextBox || box.disabled || box.readOnly) return false
  // React ignores a change that is made through the element's own property.
  const prototype = box instanceof HTMLInputElement ? HTMLInputElement.prototype : HTMLTextAreaElement.prototype
  Object.getOwnPropertyDescriptor(prototype, 'value')?.set?.call(box, box.value + text)
  box.dispatchEvent(new Event('input', { bubbles: true }))
  return true
}
