type ToolWordProps = {
  readonly children: string
  /** The tooltip, if it isn't the word. */
  readonly tip?: string
}

/**
 * The word of a tool that has an icon. In a narrow tools row the icon stands alone, and the word is its tooltip. The
 * button must be `relative`.
 */
export function ToolWord({ children, tip }: ToolWordProps) {
  return (
    <span
      data-tip={tip}
      data-tip-cut
      // It covers the button, and its text lies beyond the edge.
      className="@max-2xl/tools:absolute @max-2xl/tools:inset-0 @max-2xl/tools:overflow-hidden @max-2xl/tools:whitespace-nowrap @max-2xl/tools:indent-[100%]"
    >
      {children}
    </span>
  )
}
