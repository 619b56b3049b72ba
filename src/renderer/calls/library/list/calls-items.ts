import type { CallListItem } from '../../../../bridge/calls/call-list'
import type { CallGroup } from './call-groups'

type InGroup = {
  /** A stable key: it doesn't change when more calls load. */
  readonly key: string
  readonly group: CallGroup
  readonly groupIndex: number
}
type WithCalls = InGroup & {
  /** The indexes of the group's heading and column heads, which are rendered whenever any of its calls is. */
  readonly renderWith: readonly number[]
}

/** The list's items from top to bottom. A group is its heading, the table's column heads, and its calls. */
export type CallsItem =
  | (InGroup & { readonly kind: 'heading' | 'head' })
  | (WithCalls & { readonly kind: 'cards'; readonly items: readonly CallListItem[]; readonly firstIndex: number })
  | (WithCalls & { readonly kind: 'row'; readonly item: CallListItem; readonly index: number })
  | { readonly kind: 'end'; readonly key: 'end' }

const END: CallsItem = { kind: 'end', key: 'end' }

type GridOptions = { readonly headings: boolean; readonly end: boolean }

export function gridItems(
  groups: readonly CallGroup[],
  columns: number,
  { headings, end }: GridOptions,
): readonly CallsItem[] {
  const cardsPerRow = Math.max(1, Math.floor(columns))
  const items: CallsItem[] = []
  for (const [groupIndex, group] of groups.entries()) {
    const renderWith = headings ? [items.length] : []
    if (headings) items.push({ kind: 'heading', key: `heading:${group.key}`, group, groupIndex })
    for (let firstIndex = 0; firstIndex < group.items.length; firstIndex += cardsPerRow) {
      const cards = group.items.slice(firstIndex, firstIndex + cardsPerRow)
      const key = `cards:${group.key}:${firstIndex}`
      items.push({ kind: 'cards', key, group, groupIndex, renderWith, items: cards, firstIndex })
    }
  }
  return end ? [...items, END] : items
}

export function tableItems(groups: readonly CallGroup[], { end }: Pick<GridOptions, 'end'>): readonly CallsItem[] {
  const items: CallsItem[] = []
  for (const [groupIndex, group] of groups.entries()) {
    const renderWith = [items.length, items.length + 1]
    items.push({ kind: 'heading', key: `heading:${group.key}`, group, groupIndex })
    items.push({ kind: 'head', key: `head:${group.key}`, group, groupIndex })
    for (const [index, item] of group.items.entries()) {
      items.push({ kind: 'row', key: `row:${item.id}`, group, groupIndex, renderWith, item, index })
    }
  }
  return end ? [...items, END] : items
}

/** The set size for screen readers; -1 while it is unknown. */
export function groupSetSize(group: CallGroup, groupIndex: number, groupCount: number, hasMore: boolean): number {
  return group.count ?? (hasMore && groupIndex === groupCount - 1 ? -1 : group.items.length)
}
