import type { ReactNode } from 'react'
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
      className={foundationButtonClassName({ size: 'sm' })}
    >
      {children}
    </button>
  )
}
