/*
 * Draws placeholders in the shape of the call page while the call loads. It borrows the class
 * names and the pane hook of the real layout, so that content should shift little when it arrives.
 * The back control is passed in and stays real, so the user can leave before loading ends.
 */
import type { ReactNode } from 'react'
import { cx } from '../../shared/cx'
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { RECORDING_CARD_CLASS } from '../recording/recording-card'
import { CALL_PAGE_COPY } from './call-page-copy'
import { CallTopBar, CONTROLS_CLASS, TITLE_BLOCK_CLASS } from './call-top-bar'
import { PANE_ROW_CLASS, useCallPanes } from './panes/use-call-panes'

/**
 * The widths in each of these lists also serve as React keys, so a list must not repeat a width.
 */
const TAB_WIDTHS = ['w-16', 'w-14', 'w-20']
const SUMMARY_LINES = ['w-full', 'w-4/5', 'w-11/12', 'w-3/5']
const TRANSCRIPT_LINES = ['w-4/5', 'w-11/12', 'w-3/5', 'w-10/12', 'w-2/3']

/** The call page's loading skeleton. */
export function CallSkeleton({ back }: { back: ReactNode }) {
  // Takes the left pane's style from the same hook as `CallBody`, so both use one source for the
  // split. There is nothing to drag here, so an empty spacer takes the divider's place, from the
  // same container width upwards.
  const { attachRow, leftPaneStyle } = useCallPanes()
  // The visible title is just a grey bar, so a hidden heading gives screen readers a name for the
  // page.
  return (
    <>
      <CallTopBar>
        {back}
        <h1 className="sr-only">{CALL_PAGE_COPY.page}</h1>
        <div className={TITLE_BLOCK_CLASS}>
          <div className="flex h-7 items-center">
            <Bone className="h-4 w-64 max-w-full" />
          </div>
          <TextBone className="w-80 max-w-full" />
        </div>
        <div className={CONTROLS_CLASS}>
          <Bone radius="full" className="h-6 w-20" />
          <Bone className="size-6" />
        </div>
      </CallTopBar>
      <SkeletonStatus>{CALL_PAGE_COPY.loading}</SkeletonStatus>
      <div ref={attachRow} className={cx(PANE_ROW_CLASS, 'overflow-hidden')}>
        <div style={leftPaneStyle} className="grid shrink-0 content-start gap-4 pt-2 pb-4">
          <div className="flex h-9 items-center gap-5 border-border border-b">
            {TAB_WIDTHS.map((width) => (
              <Bone key={width} className={cx('h-3.5', width)} />
            ))}
          </div>
          <div className="measure leading-relaxed">
            {SUMMARY_LINES.map((width) => (
              <TextBone key={width} className={width} />
            ))}
          </div>
        </div>
        <div className="hidden w-6 shrink-0 @3xl/call-page:block" />
        <div className={cx(RECORDING_CARD_CLASS, 'min-w-0 flex-1 overflow-hidden')}>
          <HeadingBone className="w-18" />
          <Bone className="aspect-video w-full" />
          <div className="mt-1 grid gap-2">
            <HeadingBone className="w-20" />
            {TRANSCRIPT_LINES.map((width) => (
              <TranscriptLineShape key={width} width={width} />
            ))}
          </div>
        </div>
      </div>
    </>
  )
}

/** A heading placeholder, as tall as the real row with its buttons. */
function HeadingBone({ className }: { className: string }) {
  // The row is 2rem tall whatever the bar inside measures, so the bar can change without moving
  // what follows.
  return (
    <div className="flex h-8 items-center">
      <Bone className={cx('h-3.5', className)} />
    </div>
  )
}

/** A text placeholder, one line tall. */
function TextBone({ className }: { className: string }) {
  // `1lh` is the line height inherited from the parent, so the summary bars inside
  // `leading-relaxed` are spaced like text set there.
  return (
    <div className="flex h-[1lh] items-center">
      <Bone className={cx('h-3', className)} />
    </div>
  )
}

/**
 * Imitates one transcript entry: a round picture, a short bar a third of the width, and a text bar
 * whose width the caller varies.
 */
function TranscriptLineShape({ width }: { width: string }) {
  return (
    <div className="flex gap-3 py-2">
      <Bone radius="full" className="size-6" />
      <div className="min-w-0 flex-1">
        <TextBone className="w-1/3" />
        <TextBone className={width} />
      </div>
    </div>
  )
}
