import { type ReactElement, type ReactNode, useLayoutEffect, useRef } from 'react'
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { restoreFocus } from '../../shared/focus/restore-focus'
import { CortexIcon, type CortexIconName } from '../../shared/icons/cortex-icon'
import { CORTEX_COPY } from '../cortex-copy'
import { CLIENTS_KEY, isClient } from '../tree/tree-nodes'
import type { CortexBrowse, Pin } from './cortex-browse'

/** Crumbs up to this length stay whole. The longer ones give way. */
const SHORT_CRUMB_LENGTH = 12

/** The crumb without `onOpen` is the current page. */
export type CrumbItem = { readonly label: string; readonly onOpen?: () => void }

export const HOME_CRUMB = (browse: CortexBrowse): CrumbItem => ({ label: CORTEX_COPY.title, onOpen: browse.openHome })

/** The way to a client leads through Clients, whichever space holds it. */
export function crumbsTo(browse: CortexBrowse, path: readonly CortexTreeNode[], last?: CrumbItem): CrumbItem[] {
  const clientAt = path.findIndex(isClient)
  const steps = clientAt < 0 ? path : [{ key: CLIENTS_KEY, name: CORTEX_COPY.clients }, ...path.slice(clientAt)]
  const crumbs = steps.map(({ key, name }, index): CrumbItem => {
    const isCurrent = !last && index === steps.length - 1
    return isCurrent ? { label: name } : { label: name, onOpen: () => browse.openKey(key) }
  })
  return [HOME_CRUMB(browse), ...crumbs, ...(last ? [last] : [])]
}

/** The band at the top of every view. It stays while the view scrolls, and the window is dragged by it. */
export function Crumbs({ items }: { items: readonly CrumbItem[] }) {
  return (
    <nav
      aria-label={CORTEX_COPY.breadcrumb}
      data-screen-header
      className="window-drag sticky top-0 z-10 -mx-(--page-margin) flex h-11 shrink-0 items-center bg-page pr-[max(var(--page-margin),var(--window-controls))] pl-(--page-margin)"
    >
      <ol className="-ml-1.5 flex min-w-0 items-center text-muted type-caption">
        {items.map(({ label, onOpen }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a crumb is its depth, and names can repeat.
          <li key={index} className={crumbClass(label)}>
            {index > 0 && <span aria-hidden>/</span>}
            {onOpen ? (
              <button
                type="button"
                dir="auto"
                data-tip-cut
                onClick={onOpen}
                className="min-h-6 truncate rounded-control px-1.5 -outline-offset-2 transition-colors duration-80 hover:bg-hover hover:text-primary any-pointer-coarse:min-h-11"
              >
                {label}
              </button>
            ) : (
              <span aria-current="page" dir="auto" data-tip-cut className="truncate px-1.5 text-secondary">
                {label}
              </span>
            )}
          </li>
        ))}
      </ol>
    </nav>
  )
}

const crumbClass = (label: string) =>
  cx('flex items-center', label.length > SHORT_CRUMB_LENGTH ? 'min-w-0' : 'shrink-0')

type PageHeadProps = { icon: CortexIconName; title: string | ReactElement; pin?: Pin | null; actions?: ReactNode }

export function PageHead({ icon, title, pin, actions }: PageHeadProps) {
  return (
    <div className="mt-1 mb-6 flex shrink-0 flex-wrap items-center gap-2">
      <IconTile name={icon} />
      {typeof title === 'string' ? <PageTitle>{title}</PageTitle> : title}
      {pin && (
        <Button
          variant="secondary"
          size="bar"
          aria-pressed={pin.pinned}
          data-tip={pin.pinned ? CORTEX_COPY.pinTitle : undefined}
          onClick={pin.onToggle}
        >
          <CortexIcon name={pin.pinned ? 'unpin' : 'pin'} />
          {pin.pinned ? CORTEX_COPY.unpin : CORTEX_COPY.pin}
        </Button>
      )}
      {actions}
    </div>
  )
}

export function PageTitle({ children }: { children: string }) {
  const headingRef = useRef<HTMLHeadingElement>(null)
  // The card or crumb that opened this view has gone with the last one, and taken the focus along. A folder's list may
  // start further down.
  useLayoutEffect(() => restoreFocus(() => headingRef.current, { preventScroll: true }), [])
  return (
    <h1
      ref={headingRef}
      tabIndex={-1}
      dir="auto"
      data-tip-cut
      className="ml-1 line-clamp-2 min-w-24 flex-1 wrap-anywhere text-left outline-hidden type-page"
    >
      {children}
    </h1>
  )
}

export function IconTile({ name }: { name: CortexIconName }) {
  return (
    <span className="grid size-8 shrink-0 place-items-center rounded-control border border-border bg-subtle text-secondary">
      <CortexIcon name={name} />
    </span>
  )
}
