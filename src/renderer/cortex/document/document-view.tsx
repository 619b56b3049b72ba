import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { FailedState } from '../../shared/controls/failed-state'
import { IconButton } from '../../shared/controls/icon-button'
import { Bone, SkeletonStatus } from '../../shared/controls/skeleton'
import { nodeIcon, viewerIcon } from '../../shared/cortex/cortex-icons'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { CORTEX_COPY } from '../cortex-copy'
import type { CortexBrowse } from '../library/cortex-browse'
import { Message, OpenOnWeb } from '../library/messages'
import { Crumbs, crumbsTo, PageHead } from '../library/page-head'
import type { CortexPins } from '../tree/use-marks'
import { useCortexDocument } from './use-cortex-document'

type DocumentViewProps = {
  browse: CortexBrowse
  slug: string
  /** Down to its row in the tree. Empty for a new document, until the tree has been read again. */
  path: readonly CortexTreeNode[]
  stars: CortexPins
}

/** The page of one document. */
export function DocumentView({ browse, slug, path, stars }: DocumentViewProps) {
  const { state, retry } = useCortexDocument(slug)
  const row = path.at(-1)
  const document = state.status === 'ready' ? state.document : null
  const title = document?.title ?? row?.name ?? CORTEX_COPY.document
  const isStarred = row !== undefined && stars.has(row.key)
  return (
    <>
      <Crumbs items={crumbsTo(browse, path.slice(0, -1), { label: title })} />
      <PageHead
        icon={row ? nodeIcon(row) : viewerIcon(document?.viewerKind ?? '')}
        title={title}
        actions={
          row && (
            <IconButton label={CORTEX_COPY.star} aria-pressed={isStarred} onClick={() => stars.toggle(row.key)}>
              <CortexIcon name="star" filled={isStarred} />
            </IconButton>
          )
        }
      />
      {state.status === 'loading' && (
        <>
          <SkeletonStatus>{CORTEX_COPY.documentLoading}</SkeletonStatus>
          <Bone className="h-40 w-full" />
        </>
      )}
      {state.status === 'failed' && <FailedState onRetry={retry}>{CORTEX_COPY.documentFailed}</FailedState>}
      {state.status === 'not-found' && <Message title={CORTEX_COPY.documentNotFound} alert />}
      {state.status === 'ready' && (
        <Message title={CORTEX_COPY.onWebTitle}>
          <OpenOnWeb href={state.webLink} />
        </Message>
      )}
    </>
  )
}
