import { InitialChip } from './initial-chip'

type ColorProps = { readonly color: string | null }

/** A folder of the task tree. Its name stands beside it. */
export const FolderChip = ({ name, color }: ColorProps & { readonly name: string }) => (
  <InitialChip glyph={[...name.trim()][0]?.toUpperCase() ?? ''} color={color} ariaHidden />
)

/** A list of the task tree. */
export const ListChip = ({ color }: ColorProps) => <InitialChip glyph="≡" color={color} ariaHidden />
