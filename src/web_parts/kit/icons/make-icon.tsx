import type { LucideIcon } from 'lucide-react'

export const ICON_SIZE = { toolbar: 16, priorityStatus: 12 } as const
export const ICON_STROKE_WIDTH = 1.5

export interface IconProps {
  readonly size?: number
  readonly strokeWidth?: number
  readonly className?: string
  /** Without it the icon is hidden from screen readers. */
  readonly 'aria-label'?: string
  /** Its tooltip. */
  readonly title?: string
}

/** A glyph of the icon set, with the app's stroke width. Call it at module level. */
export function makeIcon(Glyph: LucideIcon) {
  function Icon({ size, strokeWidth = ICON_STROKE_WIDTH, className, 'aria-label': label, title }: IconProps) {
    return (
      <Glyph
        {...{ size, strokeWidth, className }}
        {...(label && { role: 'img', 'aria-label': label })}
        data-tip={title}
      />
    )
  }
  Icon.displayName = `Icon(${Glyph.displayName})`
  return Icon
}
