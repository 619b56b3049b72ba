/*
 * Draws a page link as a live link under the page's current name, or as a plain label when there
 * is nothing to open. After a render, the component asks the names store for its target, and it
 * reads the answer through a subscription, so an answer that comes later redraws the chip. Without
 * a target, a store or an answer it shows the generic label.
 */
import { FileText } from 'lucide-react'
import { useEffect, useSyncExternalStore } from 'react'
import { PAGE_LINK_LABEL, type PageLinkTarget } from '../../../bridge/markdown/page-links'
import { cx } from '../../../renderer/shared/cx'
import { Link } from '../../runtime/navigation/link'
import { ChipIcon } from '../dialect/chip-icon'
import {
  INACTIVE_CHIP_CLASS,
  PAGE_LINK_CLASS_NAME,
  PAGE_LINK_ID_ATTRIBUTE,
  PAGE_LINK_KIND_ATTRIBUTE,
} from '../dialect/chip-look'
import { type PageLinkNamesStore, pageLinkKey } from '../names/page-link-names-store'

const PAGE_LINK_UNAVAILABLE_LABEL = "Page you can't open"
const PAGE_LINK_DELETED_LABEL = 'Deleted page'

type Props = { readonly target: PageLinkTarget | null; readonly names: PageLinkNamesStore | null }

/** A link to a page under its current name, in the editor and in read-only text. */
export function PageLinkChip({ target, names }: Props) {
  const answer = useAnswer(target, names)
  if (!target || !answer) return <span className={PAGE_LINK_CLASS_NAME}>{PAGE_LINK_LABEL}</span>
  if (answer.state !== 'ok') {
    const label = answer.state === 'deleted' ? PAGE_LINK_DELETED_LABEL : PAGE_LINK_UNAVAILABLE_LABEL
    return <span className={INACTIVE_CHIP_CLASS}>{label}</span>
  }
  return (
    <Link
      href={answer.href}
      // A drag of the link would carry the page's name and address.
      draggable={false}
      {...pageLinkDataAttributes(target)}
      className={cx(PAGE_LINK_CLASS_NAME, 'cursor-pointer no-underline hover:underline')}
    >
      <ChipIcon icon={FileText} />
      {answer.name}
    </Link>
  )
}

export function pageLinkDataAttributes({ kind, id }: { readonly kind?: string | null; readonly id?: string | null }) {
  return { [PAGE_LINK_KIND_ATTRIBUTE]: kind ?? '', [PAGE_LINK_ID_ATTRIBUTE]: id ?? '' }
}

/**
 * Returns a falsy value without a target or a store, which the chip draws as its generic label.
 */
function useAnswer(target: PageLinkTarget | null, names: PageLinkNamesStore | null) {
  useEffect(() => {
    if (target) names?.want(target)
  }, [target, names])
  // React compares snapshots by identity, so `nameOf` must return the same object until the answer
  // changes.
  return useSyncExternalStore(
    names?.subscribe ?? subscribeToNothing,
    () => target && names?.nameOf(pageLinkKey(target)),
  )
}

/**
 * Defined once outside the hook, because a new function on each render would make React subscribe
 * again.
 */
const subscribeToNothing = () => () => {}
