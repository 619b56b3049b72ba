/*
 * Draws the placeholder for the calls library while it loads: a bar, a heading line and a grid of
 * card shapes. The shapes are hidden from assistive technology, so the SkeletonStatus text sits
 * outside their wrapper, where screen readers can still reach it.
 */
import { Bone, SkeletonStatus } from '../../shared/states/skeleton'
import { CALLS_COPY } from './calls-copy'

/**
 * The strings serve only as React keys; the length of the list sets how many card shapes are
 * drawn.
 */
const CARDS = ['c1', 'c2', 'c3', 'c4', 'c5', 'c6', 'c7', 'c8']

/** The library's loading skeleton. */
export function CallsSkeleton() {
  return (
    <>
      <SkeletonStatus>{CALLS_COPY.loading}</SkeletonStatus>
      <div aria-hidden="true">
        <div className="flex h-12 items-center gap-5 overflow-hidden px-4 inset-shadow-[0_-1px_var(--border)] sm:px-8">
          <Bone className="h-3.5 w-26" />
          <Bone radius="full" className="h-7 w-17" />
          <Bone className="ml-auto h-7 w-21" />
        </div>
        <Bone className="mx-4 mt-7 mb-3.75 h-3.5 w-24 sm:mx-8" />
        <div className="grid gap-4 px-4 sm:px-8 sm:grid-cols-2 lg:grid-cols-3 xl:grid-cols-4">
          {CARDS.map((card) => (
            <CardShape key={card} />
          ))}
        </div>
      </div>
    </>
  )
}

/**
 * Sets no width of its own: the grid decides it, and the 16:9 block derives its height from that.
 */
function CardShape() {
  return (
    <div className="overflow-hidden rounded-card border border-border bg-surface">
      <div className="opacity-50">
        <Bone radius="none" className="aspect-video" />
      </div>
      <div className="px-3 pt-2.5 pb-3">
        <Bone className="my-1 h-3.5 w-3/4" />
        <div className="mt-2.5 flex justify-between">
          <Bone className="h-2.5 w-1/3" />
          <Bone className="h-2.5 w-1/4" />
        </div>
      </div>
    </div>
  )
}
