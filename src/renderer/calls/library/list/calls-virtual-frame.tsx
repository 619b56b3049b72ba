import { Fragment, type ReactNode } from 'react'
import type { CallGroup } from './call-groups'
import type { CallsItem } from './calls-items'
import { CallsMoreRow } from './calls-more-row'
import type { LoadOn, useCallsVirtual } from './use-calls-virtual'

type Virtual = ReturnType<typeof useCallsVirtual>
export type RenderedEntry = Virtual['rendered'][number]
type Run = { readonly group: CallGroup | null; readonly groupIndex: number; readonly entries: readonly RenderedEntry[] }
/** Consecutive rendered entries of one group; without a group, the end of the list. */
export type GroupRun = Run & { readonly group: CallGroup }

type CallsVirtualFrameProps = {
  virtual: Virtual
  more: LoadOn['more']
  renderGroup: (run: GroupRun) => ReactNode
}

/** The rendered part of the list, between spacers for the rest. */
export function CallsVirtualFrame({ virtual, more, renderGroup }: CallsVirtualFrameProps) {
  const { listProps, measure, rendered, before, after } = virtual
  return (
    <div {...listProps} className="[overflow-anchor:none]">
      <VirtualGap height={before} />
      {runsOf(rendered).map(({ group, groupIndex, entries }) => (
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

/** A spacer for items that aren't rendered. */
export function VirtualGap({ height }: { height: number }) {
  return height > 0 && <div aria-hidden="true" style={{ height }} />
}

/** Identifies an item in the DOM, to measure it and to keep the focused one mounted. */
export function itemAttributes(entry: RenderedEntry | undefined) {
  return { 'data-index': entry?.index, 'data-item-key': entry?.item.key }
}

function runsOf(drawn: readonly RenderedEntry[]): readonly Run[] {
  const runs: { group: CallGroup | null; groupIndex: number; entries: RenderedEntry[] }[] = []
  for (const entry of drawn) {
    const { group, groupIndex } = placeOf(entry.item)
    const last = runs.at(-1)
    if (last?.groupIndex === groupIndex) last.entries.push(entry)
    else runs.push({ group, groupIndex, entries: [entry] })
  }
  return runs
}

const placeOf = (item: CallsItem) => (item.kind === 'end' ? { group: null, groupIndex: -1 } : item)
