import { type FocusEvent, useState } from 'react'

/**
 * Whether an amount is being edited. `editedText` then stands in its field, without commas: a digit more or less would
 * leave them in the wrong place.
 */
export function useAmountFocus(editedText: string) {
  const [isFocused, setFocused] = useState(false)
  return {
    isFocused,
    onFocus({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
      setFocused(true)
      if (input.value === editedText) return
      // Tab has selected the whole amount, and another text loses the selection. React finds the new text in place.
      const isSelected = input.selectionStart === 0 && input.selectionEnd === input.value.length
      input.value = editedText
      if (isSelected) input.select()
    },
    onBlur({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
      // A window that loses the focus keeps its field, and the caret in it.
      setFocused(document.activeElement === input)
    },
  }
}
