import type { ReactNode } from 'react'
import { cx } from '../../renderer/shared/cx'
import { WebPartRoot } from '../kit/web-part-root'
import { WorkspaceQueryProvider } from '../runtime/query/workspace-query-provider'

type WebPageFrameProps = {
  /** Never empty. Another workspace begins with an empty cache. */
  readonly workspaceId: string
  /** Makes no box of its own, so that the children lie directly in the host's row. */
  readonly inline?: boolean
  readonly children: ReactNode
}

/** What every task page stands in: the theme's markers, toasts, confirmations, and the cache of one workspace. */
export function WebPageFrame({ workspaceId, inline = false, children }: WebPageFrameProps) {
  return (
    <WebPartRoot className={cx(inline && 'contents')}>
      <WorkspaceQueryProvider workspaceId={workspaceId}>{children}</WorkspaceQueryProvider>
    </WebPartRoot>
  )
}
