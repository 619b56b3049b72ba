import { List } from 'lucide-react'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { InitialChip } from './initial-chip'

type ColorProps = { readonly color: string | null }

/** A folder of the task tree. Its name stands beside it. */
export const FolderChip = ({ name, color }: ColorProps & { readonly name: string }) => (
  <InitialChip glyph={[...name.trim()][0]?.toUpperCase() ?? ''} color={color} ariaHidden />
)

/** A list of the task tree. */
export const ListChip = ({ color }: ColorProps) => (
  <span aria-hidden style={color ? { color } : undefined} className="inline-flex shrink-0 text-secondary">
    <StripIcon icon={List} size={16} />
  </span>
)
