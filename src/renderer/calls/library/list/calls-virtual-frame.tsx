import { Fragment, type ReactNode } from 'react'
import type { CallGroup } from './call-groups'
import type { CallsItem } from './calls-items'
import { CallsMoreRow } from './calls-more-row'
import type { LoadOn, useCallsVirtual } from './use-calls-virtual'

type Virtual = ReturnType<typeof useCallsVirtual>
export type DrawnEntry = Virtual['drawn'][number]
type Run = { readonly group: CallGroup | null; readonly groupIndex: number; readonly entries: readonly DrawnEntry[] }
/** Drawn entries of one group that follow each other; of no group, the end of the list. */
export type GroupRun = Run & { readonly group: CallGroup }

type CallsVirtualFrameProps = {
  virtual: Virtual
  more: LoadOn['more']
  renderGroup: (run: GroupRun) => ReactNode
}

/** What is drawn of the list, in its place among what isn't. */
export function CallsVirtualFrame({ virtual, more, renderGroup }: CallsVirtualFrameProps) {
  const { listProps, measure, drawn, before, after } = virtual
  return (
    <div {...listProps} className="[overflow-anchor:none]">
      <VirtualGap height={before} />
      {runsOf(drawn).map(({ group, groupIndex, entries }) => (
        <Fragment key={group?.key ?? 'end'}>
          <VirtualGap height={entries[0]?.gap ?? 0} />
          {group ? (
            renderGroup({ group, groupIndex, entries })
          ) : (
            <div ref={measure} {...itemAttributes(entries[0])}>
              <CallsMoreRow status={more.status} onLoadMore={more.loadMore} />
            </div>
          )}
        </Fragment>
      ))}
      <VirtualGap height={after} />
    </div>
  )
}

/** Stands for what isn't drawn. */
export function VirtualGap({ height }: { height: number }) {
  return height > 0 && <div aria-hidden="true" style={{ height }} />
}

/** By which the list finds an item again: to measure it, and to keep the one with the focus. */
export function itemAttributes(entry: DrawnEntry | undefined) {
  return { 'data-index': entry?.index, 'data-item-key': entry?.item.key }
}

function runsOf(drawn: readonly DrawnEntry[]): readonly Run[] {
  const runs: { group: CallGroup | null; groupIndex: number; entries: DrawnEntry[] }[] = []
  for (const entry of drawn) {
    const { group, groupIndex } = placeOf(entry.item)
    const last = runs.at(-1)
    if (last?.groupIndex === groupIndex) last.entries.push(entry)
    else runs.push({ group, groupIndex, entries: [entry] })
  }
  return runs
}

const placeOf = (item: CallsItem) => (item.kind === 'end' ? { group: null, groupIndex: -1 } : item)
