import { DASH } from './call-analyzer-copy'

/** Opens a scored call. The calls area finds it by its mark, to give it the focus on the way back. */
export function OpenCallButton({ onClick, children }: { readonly onClick: () => void; readonly children: string }) {
  return (
    <button
      type="button"
      data-open-call
      dir="auto"
      data-tip-cut
      onClick={onClick}
      className="block min-h-6 max-w-full truncate rounded-tick text-start text-primary underline-offset-2 hover:underline"
    >
      {children}
    </button>
  )
}

export function Score({ value, label }: { readonly value: number | null; readonly label: string | null }) {
  return (
    <span className="whitespace-nowrap text-primary tabular-nums type-strong">
      {value ?? DASH}
      {label && <span className="ml-1.5 inline-block min-w-11 text-left text-muted type-caption"> {label}</span>}
    </span>
  )
}
