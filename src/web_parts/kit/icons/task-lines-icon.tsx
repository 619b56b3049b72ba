import { ICON_STROKE_WIDTH, type IconProps } from './make-icon'

/** Lines of a task list, of which the last is shorter. */
export function TaskLinesIcon({ size = 16, strokeWidth = ICON_STROKE_WIDTH, className }: IconProps) {
  return (
    <svg
      aria-hidden
      width={size}
      height={size}
      viewBox="0 0 16 16"
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidth}
      strokeLinecap="round"
      className={className}
    >
      <path d="M2.5 4h11M2.5 8h11M2.5 12h7" />
    </svg>
  )
}
