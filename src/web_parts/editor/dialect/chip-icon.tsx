import type { LucideIcon } from 'lucide-react'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'

/** Leads a chip's text. The word joiner after it keeps it from being left alone at the end of a line. */
export function ChipIcon({ icon }: { readonly icon: LucideIcon }) {
  return (
    <span aria-hidden className="whitespace-nowrap after:content-['\2060']">
      <StripIcon icon={icon} className="me-1 inline size-[1em] align-[-0.15em]" />
    </span>
  )
}
