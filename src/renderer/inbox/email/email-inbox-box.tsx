/*
 * Shows the list of e-mail drafts and the draft that is open, side by side in a wide box and one
 * in place of the other in a narrow one. The state of the list feeds the state of the pane, and
 * both go down to the views. A measured width picks the layout, and goes into the pane's state as
 * well.
 */
import { type ReactNode, useCallback, useState } from 'react'
import { cx } from '../../shared/cx'
import { OutOfSight } from '../../shared/overlays/out-of-sight'
import { InboxWorkspaceNote } from '../../shared/workspace/inbox-workspace-choice'
import type { WorkspaceSwitch } from '../../shared/workspace/use-workspace-switch'
import type { KnownScope } from '../data/use-inbox'
import { useEmailList } from './data/use-email-list'
import { useEmailPane } from './data/use-email-pane'
import { EmailDetail } from './detail/email-detail'
import { EmailView } from './list/email-view'

/** From this width of the box, a draft opens beside the list. */
const BESIDE_FROM_PX = 880

type Props = {
  readonly scope: KnownScope
  /** It stays mounted behind the other boxes, and keeps its list. */
  readonly shown: boolean
  readonly change: WorkspaceSwitch
  readonly heading: ReactNode
  readonly headingId: string
}

/** The e-mail box. Both layouts are one tree, so that a resize keeps the reply's text and the focus. */
export function EmailInboxBox({ scope, shown, change, heading, headingId }: Props) {
  const [beside, setBeside] = useState(false)
  const email = useEmailList(scope, shown)
  const pane = useEmailPane(email, shown, beside)
  // A callback ref that returns its own cleanup: React calls it when the section goes away, which
  // also happens when `shown` turns false. The empty dependency list keeps the function the same
  // between renders, so the observer isn't set up again each time. A client width of 880 px gives
  // true, 879 px gives false.
  const measure = useCallback((box: HTMLElement) => {
    const observer = new ResizeObserver(() => setBeside(box.clientWidth >= BESIDE_FROM_PX))
    observer.observe(box)
    return () => observer.disconnect()
  }, [])
  // This return has to stay below the hooks, which must run in the same order on each render. What
  // they hold outlasts the section.
  if (!shown) return null

  const { open } = pane
  // The list is then hidden, not unmounted, so a tab chosen in it is still chosen when the draft
  // closes. The heading moves over to the draft's side, so that `headingId` is in the page once.
  const replacesList = open !== null && !beside
  return (
    <section ref={measure} aria-labelledby={headingId} className="flex min-w-0 flex-1">
      <div
        hidden={replacesList}
        className={cx('relative overflow-y-auto pt-1 pb-8 pl-8', open ? 'w-98 shrink-0 pr-4' : 'min-w-0 flex-1 pr-8')}
      >
        <div className="grid grid-cols-1 gap-3">
          {!replacesList && heading}
          <InboxWorkspaceNote change={change} />
          <OutOfSight value={replacesList}>
            <EmailView {...{ email, pane, change }} />
          </OutOfSight>
        </div>
      </div>
      {open && (
        <div
          key={open.id}
          className={cx(
            'relative min-w-0 flex-1 scroll-pb-20 overflow-y-auto px-8 pt-1',
            beside && 'border-divider border-l',
          )}
        >
          {replacesList && heading}
          <EmailDetail draft={open} pane={pane} replacesList={replacesList} />
        </div>
      )}
    </section>
  )
}
