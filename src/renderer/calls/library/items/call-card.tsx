import { memo } from 'react'
import { callDisplayTitle } from '../../../../bridge/calls/call-display-title'
import type { CallListItem } from '../../../../bridge/calls/call-list'
import { cx } from '../../../shared/cx'
import { CallShareButton } from '../../sharing/call-share-host'
import { CallCardPicture } from './call-card-picture'
import { CallOutcomeText, CallRecorder, CallWhen, CardCaptureSign, hasRecorder, JustCapturedDot } from './call-signs'

type CallCardProps = {
  item: CallListItem
  /** The team's calls also show the recording's owner. */
  showRecorder: boolean
  onOpen: (callId: string) => void
  /** The picture stands beside the text, for a list of one column. Its row's tools show at the end of the card. */
  sideways?: boolean
}

/** Memoised: a scroll step would otherwise re-render eighty cards. */
export const CallCard = memo(function CallCard({ item, showRecorder, onOpen, sideways }: CallCardProps) {
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the title's button is the keyboard's way in, and its press arrives here.
    <article
      data-call-id={item.id}
      onClick={() => onOpen(item.id)}
      className={cx(
        'group relative h-full rounded-card contain-content border border-border bg-surface outline-offset-2 transition-colors duration-80 hover:border-edge has-focus-visible:outline-2 has-focus-visible:outline-accent',
        sideways && 'grid grid-cols-[min(11rem,40%)_minmax(0,1fr)] items-center',
      )}
    >
      <CallCardPicture item={item} className={sideways ? 'rounded-l-[7px]' : 'rounded-t-[7px]'} />
      {/* Off screen only its height is laid out; otherwise each new row would repaint the text of eighty cards. */}
      <div
        className={cx(
          'grid grid-cols-1 gap-1 px-3 pt-2.5 pb-3 [content-visibility:auto]',
          showRecorder ? '[contain-intrinsic-height:auto_3.9375rem]' : '[contain-intrinsic-height:auto_2.625rem]',
          sideways && 'pr-10',
        )}
      >
        <h3 className="flex type-strong">
          <button
            type="button"
            data-open-call
            dir="auto"
            data-tip-cut
            className="min-w-0 flex-1 scroll-mt-62 scroll-mb-12 truncate text-start outline-hidden" // Scrolls the whole card into view, below the sticky tabs.
          >
            {callDisplayTitle(item)}
          </button>
        </h3>
        <div className={cx('flex items-center gap-x-1.5 gap-y-1 text-muted type-caption', showRecorder && 'flex-wrap')}>
          <JustCapturedDot item={item} />
          <CallWhen startedAtISO={item.startedAtISO} />
          {showRecorder && hasRecorder(item) && (
            <>
              <span aria-hidden="true">·</span>
              <span className="flex min-w-0 flex-1">
                <CallRecorder item={item} />
              </span>
            </>
          )}
          {/* With a name before it, there is no room left in the same line. */}
          <span className={cx('flex min-w-0 items-center gap-2', showRecorder ? 'w-full' : 'ml-auto')}>
            <CardCaptureSign item={item} />
            <CallOutcomeText item={item} />
          </span>
        </div>
      </div>
      {item.viewerOwnsCall && (
        <CallShareButton
          callId={item.id}
          title={callDisplayTitle(item)}
          className={cx(
            'absolute top-2 opacity-0 group-focus-within:opacity-100 group-hover:opacity-100 any-pointer-coarse:size-11 any-pointer-coarse:opacity-100',
            sideways ? 'right-10' : 'right-2',
          )}
        />
      )}
    </article>
  )
})
