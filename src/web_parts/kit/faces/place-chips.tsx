import { InitialChip } from './initial-chip'

type ColorProps = { readonly color: string | null }

type SpaceChipProps = ColorProps & {
  readonly name: string
  /** A letter or an emoji. Without it, the name's first letter. */
  readonly icon: string | null
}

/** A space of the task tree. Its name stands beside it. */
export const SpaceChip = ({ name, color, icon }: SpaceChipProps) => (
  <InitialChip glyph={icon ?? initialOf(name)} color={color} ariaHidden />
)

/** A folder of the task tree. Its name stands beside it. */
export const FolderChip = ({ name, color }: ColorProps & { readonly name: string }) => (
  <InitialChip glyph={initialOf(name)} color={color} ariaHidden />
)

/** A list of the task tree. */
export const ListChip = ({ color }: ColorProps) => <InitialChip glyph="≡" color={color} ariaHidden />

function initialOf(name: string): string {
  return [...name.trim()][0]?.toUpperCase() ?? ''
}
