import type { ReactNode } from 'react'
import { paletteFor } from '../../../renderer/shared/faces/avatar-tone-class'
import { nameInitials } from '../../../renderer/shared/faces/name-initials'
import { passFocusOn } from '../../../renderer/shared/focus/pass-focus-on'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { Skeleton } from '../../kit/controls/skeleton'
import { AvatarBubble } from '../../kit/faces/avatar-bubble'
import { SHARE_LOADING_LABEL, SHARE_PEOPLE_HEADING, SHARE_SHEET_COPY } from './share-copy'

export const SHARE_ROW_CLASS = 'flex min-h-11 items-center gap-3'

export function PeopleWithAccess({ children }: { readonly children: ReactNode }) {
  return (
    <div>
      <h3 className="mb-1 text-muted type-caption">{SHARE_PEOPLE_HEADING}</h3>
      <ul aria-label={SHARE_PEOPLE_HEADING}>{children}</ul>
    </div>
  )
}

export function ShareFace({ id, name, avatarUrl }: { id: string; name: string; avatarUrl?: string | null }) {
  return <AvatarBubble size="lg" label={nameInitials(name)} tone={paletteFor(id)} imageUrl={avatarUrl} />
}

export function ShareRowText({ primary, secondary }: { primary: string; secondary?: string | null }) {
  return (
    <span className="grid min-w-0 grow grid-cols-1 text-left">
      <span data-tip-cut className="truncate">
        {primary}
      </span>
      {secondary && secondary !== primary && <span className="truncate text-muted type-caption">{secondary}</span>}
    </span>
  )
}

export function RowSkeleton() {
  return (
    <div role="status" aria-busy className="grid gap-2">
      <span className="sr-only">{SHARE_LOADING_LABEL}</span>
      {[1, 2, 3].map((row) => (
        <Skeleton key={row} decorative className="h-10" />
      ))}
    </div>
  )
}

export function ErrorStrip({ message, onRetry }: { readonly message: string; readonly onRetry: () => void }) {
  return (
    <div ref={passFocusOn} className="flex items-center justify-between gap-3 rounded-card px-4 py-3 tone-red">
      <p role="alert">{message}</p>
      <FoundationButton size="sm" onClick={onRetry}>
        {SHARE_SHEET_COPY.retry}
      </FoundationButton>
    </div>
  )
}
