/*
 * Draws a small foundation-styled button that tells assistive technology through `aria-pressed`
 * whether it is on; the caller holds that state and changes it in `onPress`, as the button keeps
 * none.
 */
import type { ReactNode } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { foundationButtonClassName } from '../../../kit/controls/foundation-button'

interface ToggleButtonProps {
  readonly pressed: boolean
  readonly onPress: () => void
  readonly children: ReactNode
}

export function ToggleButton({ pressed, onPress, children }: ToggleButtonProps) {
  return (
    <button
      type="button"
      aria-pressed={pressed}
      onClick={onPress}
      className={cx(
        foundationButtonClassName({ size: 'sm' }),
        'chosen:border-primary chosen:bg-selected chosen:text-primary',
      )}
    >
      {children}
    </button>
  )
}
