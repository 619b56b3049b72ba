/*
 * Draws an access note beside a lock: the line, then the hint and the link where the note has
 * them. The `caption` size shrinks both the text and the icon, from 16 to 12, and `body` leaves
 * the text size to the surroundings.
 */
import { Lock } from 'lucide-react'
import { cx } from '../../../../renderer/shared/cx'
import { makeIcon } from '../../../kit/icons/make-icon'
import { Link } from '../../../runtime/navigation/link'
import type { SourceAccessNote } from './source-access-note'

const LockIcon = makeIcon(Lock)

export function SourceAccessNoteLine({
  note: { line, hint, link },
  size = 'body',
}: {
  readonly note: SourceAccessNote
  readonly size?: 'body' | 'caption'
}) {
  return (
    <div data-access-note className={cx('flex items-start gap-1.5 text-muted', size === 'caption' && 'type-caption')}>
      <LockIcon size={size === 'body' ? 16 : 12} className="mt-0.5 shrink-0" />
      <div>
        <p>{line}</p>
        {hint && <p>{hint}</p>}
        {link && (
          <Link href={link.href} className="text-accent hover:underline">
            {link.label}
          </Link>
        )}
      </div>
    </div>
  )
}
