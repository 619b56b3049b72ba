import { useEffect, useEffectEvent } from 'react'
import { useVirtualItems } from '../../shared/controls/use-virtual-items'
import type { CallsItem } from './calls-items'
import type { CallsMore } from './use-calls-more'

/** How the list goes on. */
export type LoadOn = {
  readonly more: Pick<CallsMore, 'items' | 'hasMore' | 'status' | 'loadMore'>
  /** The list is out of sight, or its first page is being read. */
  readonly paused: boolean
  /** Names the list: another one begins at its top. */
  readonly resetKey: string
}

const OVERSCAN = 8

/** The list that each scroll box showed last, also after that list has gone. */
const listShownIn = new WeakMap<HTMLElement, string>()

type Options = {
  readonly items: readonly CallsItem[]
  readonly sizeOf: (item: CallsItem) => number
  readonly heldKey?: string | null
  readonly loadOn: LoadOn
}

/** The drawn part of a long list of calls, which reads on as its end comes near. */
export function useCallsVirtual({ items, sizeOf, heldKey, loadOn }: Options) {
  const { box, scrollToTop, ...virtual } = useVirtualItems({
    items,
    sizeOf,
    heldKey,
    drawnWith: headsOf,
    overscan: OVERSCAN,
  })
  const { more, paused, resetKey } = loadOn

  const isEndNear = virtual.drawn.at(-1)?.item.kind === 'end'
  const canLoadOn = !paused && more.status === 'idle'
  const loadMore = useEffectEvent(() => more.loadMore())
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each page the end may still be near.
  useEffect(() => {
    if (canLoadOn && isEndNear && box && box.scrollHeight > box.clientHeight) loadMore()
  }, [canLoadOn, isEndNear, items.length, box])

  const restart = useEffectEvent(scrollToTop)
  useEffect(() => {
    if (!box) return
    const before = listShownIn.get(box)
    listShownIn.set(box, resetKey)
    if (before !== undefined && before !== resetKey) restart()
  }, [box, resetKey])

  return virtual
}

const headsOf = (item: CallsItem) => ('heads' in item ? item.heads : [])
