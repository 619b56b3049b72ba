/*
 * Holds the messages that views of this area share: a notice in place of content, a failure with a
 * retry, and a link to the web app. They wrap shared components, so wording and layout stay alike
 * wherever they are used.
 */
import type { ReactNode } from 'react'
import { Button } from '../shared/controls/button'
import { buttonClass } from '../shared/controls/button-class'
import { HeaderLabel } from '../shared/controls/screen-header'
import { cx } from '../shared/cx'
import { passFocusOn } from '../shared/focus/pass-focus-on'
import { FailedState, PageMessage } from '../shared/states/failed-state'
import { ExternalIcon } from './dashboard-icons'
import { DASHBOARDS_COPY } from './dashboards-copy'

type BoardMessageProps = { title: string; text?: string; alert?: boolean; children?: ReactNode }

/** Says why there is no content. The children are a link or a button. */
export const BoardMessage = (props: BoardMessageProps) => <PageMessage {...props} />

export const BoardFailed = ({ title, onRetry }: { title: string; onRetry: () => void }) => (
  <div ref={passFocusOn}>
    <FailedState onRetry={onRetry}>{title}</FailedState>
  </div>
)

type OpenOnWebLinkProps = { href: string | null; label?: string; variant?: 'secondary' | 'quiet' }

export function OpenOnWebLink({ href, label = DASHBOARDS_COPY.openOnWeb, variant = 'secondary' }: OpenOnWebLinkProps) {
  const content = (
    <>
      <ExternalIcon />
      <HeaderLabel>{label}</HeaderLabel>
    </>
  )
  // Without an address this becomes a button that carries the reason. An anchor without an href
  // can't be reached by keyboard, so it could not explain itself. Both branches use the same
  // content, variant and size, so the two look alike.
  return href ? (
    <a href={href} target="_blank" rel="noopener noreferrer" className={cx('relative', buttonClass(variant, 'bar'))}>
      {content}
    </a>
  ) : (
    <Button variant={variant} size="bar" className="relative" disabledReason={DASHBOARDS_COPY.noWebAddress}>
      {content}
    </Button>
  )
}
