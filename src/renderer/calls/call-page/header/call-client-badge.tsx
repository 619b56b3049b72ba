/*
 * Shows a call's client as a tile of initials beside the name, with a dashed mark while the source
 * is `proposed`. A null or empty name draws nothing. The word in the mark is exported, so that the
 * client chip in the header uses the same one.
 */
import { cx } from '../../../shared/cx'
import { FACE_SIZES, INITIALS_CLASS } from '../../../shared/faces/face-sizes'
import { nameInitials } from '../../../shared/faces/name-initials'

export const CLIENT_SUGGESTED = 'Suggested'

type CallClientBadgeProps = { readonly clientName: string | null; readonly source: string | null }

/** A call's client by name, marked while it is only a suggestion. */
export function CallClientBadge({ clientName, source }: CallClientBadgeProps) {
  if (!clientName) return null
  return (
    <p className="flex min-w-0 items-center gap-2">
      <ClientInitialTile name={clientName} />
      <span dir="auto" data-tip-cut className="truncate">
        {clientName}
      </span>
      {source === 'proposed' && (
        <span className="shrink-0 rounded-full border border-edge border-dashed px-1.5 type-caption text-muted">
          {CLIENT_SUGGESTED}
        </span>
      )}
    </p>
  )
}

export function ClientInitialTile({ name }: { readonly name: string }) {
  // Hidden from screen readers, so whoever uses the tile has to give the name as text beside it.
  return (
    <span aria-hidden className={cx(INITIALS_CLASS, FACE_SIZES[24], 'rounded-control tone-gray')}>
      {nameInitials(name)}
    </span>
  )
}
