import type { HTMLAttributes, ReactElement } from 'react'
import { cloneElement } from 'react'

interface TooltipProps {
  /** Line breaks are kept, and long lines wrap. */
  readonly label: string
  /** Also shows on a tap, for a trigger that does nothing else. */
  readonly tapToOpen?: boolean
  readonly disabled?: boolean
  /** Off when the trigger's own name says the same. */
  readonly describesTrigger?: boolean
  /** An element, or a component that hands its attributes on to one. */
  readonly children: ReactElement<HTMLAttributes<Element>>
}

/** The window's tooltip, as a component. Where neither taps nor a description matter, `data-tip` alone is enough. */
export function Tooltip({ label, tapToOpen, disabled, describesTrigger = true, children }: TooltipProps) {
  if (disabled || !label) return children
  const saysMore = describesTrigger && children.props['aria-label'] !== label
  const attributes = {
    'data-tip': label,
    'data-tip-tap': tapToOpen ? '' : undefined,
    'aria-description': saysMore ? label : undefined,
  }
  return cloneElement(children, attributes)
}
