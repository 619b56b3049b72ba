/*
 * Lists clients as rows of a section that folds, and reports a pressed row through onPick. Whether
 * the section is open is kept here, while the current client comes from the parent, so a press
 * marks a row only once the parent passes a new currentId.
 */
import { useId, useState } from 'react'
import { cx } from '../../../shared/cx'
import { clientDotClass } from '../../../shared/faces/client-dot-class'
import { COLUMN_ROW_CLASS } from '../../../shared/layout/column-row-class'
import { FoldButton } from '../../../shared/layout/fold-button'
import { CALLS_COPY } from '../calls-copy'
import type { Client } from '../reads/use-calls-home-reads'

type CallsClientsSectionProps = {
  clients: readonly Client[]
  /**
   * Null if no client is current; then no row carries aria-current.
   */
  currentId: string | null
  onPick: (client: Client) => void
}

export function CallsClientsSection({ clients, currentId, onPick }: CallsClientsSectionProps) {
  // Local state, so the section is unfolded again after a remount.
  const [open, setOpen] = useState(true)
  const headerId = useId()
  // Stands below the hooks, because React needs the same hook calls in each render. Without
  // clients the heading goes as well.
  if (clients.length === 0) return null
  return (
    <section aria-labelledby={headerId} className="pt-4">
      <FoldButton id={headerId} open={open} onClick={() => setOpen(!open)}>
        {CALLS_COPY.clients}
      </FoldButton>
      {open && (
        <ul aria-label={CALLS_COPY.clients}>
          {clients.map((client) => (
            <li key={client.id}>
              <button
                type="button"
                aria-current={client.id === currentId || undefined}
                onClick={() => onPick(client)}
                className={COLUMN_ROW_CLASS}
              >
                <span
                  aria-hidden="true"
                  className={cx('mx-0.5 size-2 shrink-0 rounded-full', clientDotClass(client.id))}
                />
                <span dir="auto" data-tip-cut className="truncate">
                  {client.name}
                </span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </section>
  )
}
