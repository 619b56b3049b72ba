/*
 * Draws grey placeholders for the strip, the column and the page while the app has nothing to show
 * yet. A timer started on mount flips one state, and until then the component renders nothing. The
 * strip's entries, its class and the column's width come from the same sources as the real frame,
 * so a change there carries over to here.
 */
import { useEffect, useState } from 'react'
import { cx } from '../shared/cx'
import { AREAS } from '../shared/navigation/areas'
import { Bone, SkeletonStatus } from '../shared/states/skeleton'
import { storedColumnWidth } from './column/column-width'
import { STRIP_CLASS } from './strip/strip-look'

const SHOWS_AFTER_MS = 150

/**
 * A skeleton of the signed-in layout, so that nothing jumps when the frame mounts. It is delayed because main usually
 * answers sooner, and it shouldn't flash before the sign-in screen.
 */
export function AppSkeleton() {
  const [isLate, setLate] = useState(false)
  // Unmounting clears the timer, so an answer within 150 ms means that the skeleton never appears.
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), SHOWS_AFTER_MS)
    return () => clearTimeout(timer)
  }, [])
  if (!isLate) return null
  // The width is read from storage at render: 272 px if nothing usable is kept, else between 200
  // and 400. It isn't limited by the window's width, as the real column is.
  return (
    <div className="relative flex h-dvh overflow-clip">
      <SkeletonStatus>Loading…</SkeletonStatus>
      <div className={cx(STRIP_CLASS, 'items-center gap-1')}>
        {AREAS.filter(({ inMenu }) => inMenu).map(({ id }) => (
          <div key={id} className="flex flex-col items-center gap-1.5 pt-1.5 pb-2.5">
            <Bone className="size-4.5" />
            <Bone className="h-2 w-9" />
          </div>
        ))}
      </div>
      <div
        style={{ width: storedColumnWidth() }}
        className="flex shrink-0 flex-col justify-between bg-side px-4 pt-3.5 pb-3.25"
      >
        <Bone className="h-4 w-20" />
        <div className="flex items-center gap-2">
          <Bone radius="full" className="size-7" />
          <div className="grid gap-2">
            <Bone className="h-3 w-24" />
            <Bone className="h-2 w-28" />
          </div>
        </div>
      </div>
      <div className="grid min-w-0 flex-1 content-start gap-6 border-border border-l bg-page px-4 py-6 sm:px-8">
        <Bone className="h-6 w-48" />
        <div className="flex gap-4">
          <Bone className="h-4 w-16" />
          <Bone className="h-4 w-16" />
        </div>
        <Bone className="h-14 w-full" />
        <Bone className="h-14 w-full" />
        <Bone className="h-14 w-full" />
      </div>
    </div>
  )
}
