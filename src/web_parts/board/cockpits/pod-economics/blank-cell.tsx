import { BLANK_CELL } from '../../leadership/pod-economics/pod-economics-sheet-copy'

/** A cell that is blank in the sheet. A zero there is a figure. */
export function BlankCell({ title }: { readonly title?: string | undefined }) {
  return (
    <span data-blank data-tip={title} className="text-muted">
      {BLANK_CELL}
      {title && <span className="sr-only">. {title}</span>}
    </span>
  )
}
