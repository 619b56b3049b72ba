import { CallIcon } from '../../../../../renderer/shared/icons/call-icon'

/** What the figures of the board were worked out without. */
export function BoardNotices({ notices }: { readonly notices: readonly string[] }) {
  if (notices.length === 0) return null
  return (
    <ul data-board-notices="" className="grid gap-1 text-secondary">
      {[...new Set(notices)].map((notice) => (
        <li key={notice} className="flex items-start gap-2">
          <CallIcon name="info" className="mt-0.5 size-4 shrink-0" />
          <span className="measure wrap-anywhere">{notice}</span>
        </li>
      ))}
    </ul>
  )
}
