import { type FocusEvent, useRef, useState } from 'react'
import { mayTypeOn } from '../../../../../renderer/shared/focus/leave-field'

/**
 * Whether an amount is being edited. `editedText` then stands in its field, without commas: a digit more or less would
 * leave them in the wrong place.
 */
export function useAmountFocus(editedText: string) {
  const [isFocused, setFocused] = useState(false)
  const isPressed = useRef(false)
  return {
    isFocused,
    onPointerDown() {
      isPressed.current = true
    },
    onFocus({ currentTarget: input }: FocusEvent<HTMLInputElement>) {
      setFocused(true)
      if (input.value === editedText) return
      // Another text loses the selection that Tab has made. React then finds the text in place, and leaves it alone.
      input.value = editedText
      if (!isPressed.current) input.select()
    },
    onBlur(event: FocusEvent) {
      isPressed.current = false
      setFocused(mayTypeOn(event))
    },
  }
}
