/*
 * Draws one node as a list row, either as a link or as a button. A node that opens outside the
 * library and has an address becomes a real link, which the browser follows without `onOpen`. The
 * others become buttons, and an outside node without an address is held back with the reason. The
 * same title serves as tooltip, as hidden text for screen readers and as that reason.
 */
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { heldBack } from '../../shared/controls/held-back'
import { nodeIcon } from '../../shared/cortex/cortex-icons'
import { CortexIcon } from '../../shared/icons/cortex-icon'
import { CORTEX_COPY } from '../cortex-copy'
import { relativeAge } from './relative-age'

/**
 * In pixels, for the virtual list's layout. It goes with `min-h-10` in the row's class, so change
 * the two together.
 */
export const DOCUMENT_ROW_HEIGHT = 40

/**
 * Shared by the link and the button, so both look alike. The scroll margin keeps a row clear of
 * the sticky crumbs when it is scrolled into view.
 */
const ROW_CLASS =
  'list-row flex min-h-10 w-full scroll-mt-12 items-center gap-3 rounded-control px-3 py-1.5 text-start -outline-offset-2 unusable:cursor-not-allowed unusable:text-muted any-pointer-coarse:min-h-11'

type LibraryDocumentRowProps = {
  node: CortexTreeNode
  /** Where it stands, in lists that mix places. */
  trail?: string
  now: number
  onOpen: (node: CortexTreeNode) => void
}

export function LibraryDocumentRow({ node, trail, now, onOpen }: LibraryDocumentRowProps) {
  const title = elsewhereTitle(node)
  const isOutside = node.opens === 'link' || node.opens === 'web'
  // The address counts only for nodes that open outside. A document that has one still opens
  // through `onOpen`.
  const href = isOutside ? node.webLink : null
  const age = node.opens === 'document' ? relativeAge(node.updatedAt, now) : null
  const content = (
    <>
      <span className="text-secondary">
        <CortexIcon name={nodeIcon(node)} />
      </span>
      <span className="grid min-w-0 flex-1">
        <span dir="auto" data-tip-cut className="truncate text-left">
          {node.name}
        </span>
        {href && <span className="sr-only">, {title}</span>}
        {trail && (
          <span data-tip-cut className="truncate text-muted type-caption">
            {trail}
          </span>
        )}
      </span>
      <span className="shrink-0 text-muted tabular-nums type-caption">
        {href && <CortexIcon name="external" size={14} />}
        {age && CORTEX_COPY.edited(age)}
      </span>
    </>
  )
  if (href) {
    return (
      <a href={href} target="_blank" rel="noopener noreferrer" data-tip={title} className={ROW_CLASS}>
        {content}
      </a>
    )
  }
  // An outside node gets here only without an address, so its title is then the reason it can't
  // open. A row for calls has a title too, but passes null and stays usable.
  return (
    <button
      type="button"
      data-tip={title}
      onClick={() => onOpen(node)}
      className={ROW_CLASS}
      {...heldBack(isOutside ? title : null)}
    >
      {content}
    </button>
  )
}

/** The tooltip of a row that opens outside the library. */
function elsewhereTitle({ opens, webLink }: CortexTreeNode): string | undefined {
  if (opens === 'link') return webLink ? CORTEX_COPY.opensInBrowser : CORTEX_COPY.cantOpen
  if (opens === 'web') return webLink ? CORTEX_COPY.opensOnWeb : CORTEX_COPY.noWebAddress
  return opens === 'calls' ? CORTEX_COPY.opensInCalls : undefined
}
