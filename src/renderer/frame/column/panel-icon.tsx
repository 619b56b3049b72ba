/** A window with its side column. */
export function PanelIcon() {
  // Hidden from screen readers, so the control around it must carry the name. It takes the text
  // colour.
  return (
    <svg
      aria-hidden="true"
      viewBox="0 0 24 24"
      width={16}
      height={16}
      fill="none"
      stroke="currentColor"
      strokeWidth={1.5}
    >
      <rect x="3.5" y="4" width="17" height="16" rx="3" />
      <path d="M9.2 4v16" />
    </svg>
  )
}
