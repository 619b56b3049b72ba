import { FolderChip, ListChip, SpaceChip } from '../../kit/faces/place-chips'
import type { PlaceKind } from './destinations'

/** The glyph of a place, without a colour or an icon of its own. */
export function PlaceGlyph({ kind, name }: { readonly kind: PlaceKind; readonly name: string }) {
  if (kind === 'listId') return <ListChip color={null} />
  return kind === 'folderId' ? (
    <FolderChip name={name} color={null} />
  ) : (
    <SpaceChip name={name} color={null} icon={null} />
  )
}
