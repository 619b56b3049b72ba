import type { ReactNode } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { useLinkStatus } from '../../runtime/navigation/link'

/** The label of a link to another view, which fades while that is on its way. */
export function LinkBusyLabel({ truncate = false, children }: { truncate?: boolean; children: ReactNode }) {
  const { pending } = useLinkStatus()
  return <span className={cx(truncate && 'truncate', pending && 'opacity-60')}>{children}</span>
}
