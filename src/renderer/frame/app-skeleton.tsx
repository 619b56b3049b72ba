import { Bone, SkeletonStatus } from '../shared/controls/skeleton'
import { AREAS } from './areas'
import { storedColumnWidth } from './column-width'

/** The signed-in window in outline, so that nothing jumps when the window itself comes. */
export function AppSkeleton() {
  return (
    <div className="flex h-dvh overflow-hidden">
      <SkeletonStatus>Loading…</SkeletonStatus>
      <div className="flex w-18 shrink-0 flex-col items-center gap-1 bg-side pt-11 in-data-[frame=windows]:pt-4">
        {AREAS.filter(({ inMenu }) => inMenu).map(({ id }) => (
          <div key={id} className="flex flex-col items-center gap-2 py-2">
            <Bone className="size-4.5" />
            <Bone className="h-2 w-9" />
          </div>
        ))}
      </div>
      <div style={{ width: storedColumnWidth() }} className="flex shrink-0 flex-col justify-between bg-side p-3">
        <Bone className="h-5 w-24" />
        <div className="flex items-center gap-2 pb-1">
          <Bone radius="full" className="size-7" />
          <Bone className="h-3.5 w-28" />
        </div>
      </div>
      <div className="grid min-w-0 flex-1 content-start gap-6 border-border border-l bg-page px-8 py-6">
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
