import type { ReactNode } from 'react'
import { Bone, SkeletonStatus } from '../../shared/controls/skeleton'
import { cx } from '../../shared/cx'
import { CALL_PAGE_COPY } from './call-page-copy'
import { CallTopBar } from './call-top-bar'
import { PANE_ROW_CLASS, useCallPanes } from './panes/use-call-panes'

const SUMMARY_LINES = ['w-4/5', 'w-full', 'w-11/12', 'w-3/5', 'w-10/12', 'w-2/5']
const TRANSCRIPT_LINES = ['w-4/5', 'w-11/12', 'w-3/5', 'w-10/12', 'w-2/3']

/** The page in outline, while the call is read. */
export function CallSkeleton({ back }: { back: ReactNode }) {
  const { attachRow, leftPaneStyle } = useCallPanes()
  return (
    <>
      <CallTopBar>
        {back}
        <h1 className="sr-only">{CALL_PAGE_COPY.page}</h1>
        <div className="flex-1">
          <div className="flex h-7 items-center">
            <Bone className="h-5 w-64 max-w-full" />
          </div>
          <div className="flex h-[1lh] items-center">
            <Bone className="h-3 w-40 max-w-full" />
          </div>
        </div>
        <Bone className="h-7 w-24" />
        <Bone className="size-7" />
      </CallTopBar>
      <SkeletonStatus>{CALL_PAGE_COPY.loading}</SkeletonStatus>
      <div ref={attachRow} className={cx(PANE_ROW_CLASS, 'overflow-hidden')}>
        <div style={leftPaneStyle} className="grid shrink-0 content-start gap-4">
          <div className="flex gap-4 border-border border-b pb-3">
            <Bone className="h-4 w-16" />
            <Bone className="h-4 w-14" />
            <Bone className="h-4 w-12" />
          </div>
          {SUMMARY_LINES.map((width) => (
            <Bone key={width} className={cx('h-3.5', width)} />
          ))}
        </div>
        <div className="hidden w-6 shrink-0 @3xl/call-page:block" />
        <div className="grid flex-1 content-start gap-5 rounded-card border border-border bg-surface p-4">
          <Bone className="aspect-video w-full" />
          {TRANSCRIPT_LINES.map((width) => (
            <TranscriptLineShape key={width} width={width} />
          ))}
        </div>
      </div>
    </>
  )
}

function TranscriptLineShape({ width }: { width: string }) {
  return (
    <div className="flex gap-3">
      <Bone radius="full" className="size-6" />
      <div className="grid flex-1 gap-2">
        <Bone className="h-3 w-1/3" />
        <Bone className={cx('h-3', width)} />
      </div>
    </div>
  )
}
