/*
 * Wraps its children in a figure captioned as sample data.
 */
import type { ReactNode } from 'react'

export const SAMPLE_DATA_MARK_TEXT = 'Sample data'

/** Frames what isn't drawn from the workspace's own figures. */
export function SampleDataMark({ children }: { readonly children: ReactNode }) {
  // The column's minimum of zero lets wide content shrink with the figure instead of stretching
  // it.
  return (
    <figure data-origin="sample" className="flex h-full min-w-0 flex-col gap-1.5">
      <figcaption>
        <span className="tone-amber rounded-tick px-1.5 py-0.5 type-caption">{SAMPLE_DATA_MARK_TEXT}</span>
      </figcaption>
      <div className="grid min-w-0 grow grid-cols-[minmax(0,1fr)]">{children}</div>
    </figure>
  )
}
