/*
 * Wraps a notice in a labelled region and, when it is closed, moves the focus to a neighbouring
 * tab stop.
 */
import { type ComponentProps, type ReactNode, useRef } from 'react'
import { tabStopsIn } from '../../shared/focus/restore-focus'
import { CallIcon } from '../../shared/icons/call-icon'
import { Notice } from '../../shared/states/notice'

const NOTICE_FRAME_COPY = { region: 'Call recording' }

type NoticeFrameProps = Pick<ComponentProps<typeof Notice>, 'tone' | 'title' | 'body' | 'actions' | 'onClose'> & {
  readonly icon: ComponentProps<typeof CallIcon>['name']
  readonly lines?: ReactNode
}

/** The frame of every recorder notice. */
export function NoticeFrame({ icon, lines, onClose, ...notice }: NoticeFrameProps) {
  const region = useRef<HTMLElement>(null)
  // The focus moves before `onClose` runs, since the close button may vanish with the notice and
  // drop the focus.
  function close() {
    if (region.current) focusPastNotice(region.current)
    onClose?.()
  }
  return (
    <section ref={region} aria-label={NOTICE_FRAME_COPY.region}>
      <Notice {...notice} titleAs="h2" icon={<CallIcon name={icon} />} onClose={onClose && close}>
        {lines}
      </Notice>
    </section>
  )
}

/** Focuses the first tab stop after the notice, or else the last one before it. */
function focusPastNotice(notice: HTMLElement) {
  // Stops inside the notice don't count. With none after it, the last one left must lie before it;
  // with none at all, the focus stays put.
  const stops = tabStopsIn(document.body).filter((stop) => !notice.contains(stop))
  const next = stops.find((stop) => notice.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING)
  const target = next ?? stops.at(-1)
  target?.focus()
}
