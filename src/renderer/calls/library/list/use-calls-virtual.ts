import { useDeferredValue, useEffect, useEffectEvent } from 'react'
import { useVirtualItems } from '../../../shared/controls/use-virtual-items'
import type { CallsMore } from '../reads/use-calls-more'
import type { CallsItem } from './calls-items'
import { useListPlace } from './use-list-place'

/** How the list goes on. */
export type LoadOn = {
  readonly more: Pick<CallsMore, 'hasMore' | 'status' | 'loadMore'>
  /** The list is out of sight, or its first page is being read. */
  readonly paused: boolean
  /** Names the list: another one begins at its top. */
  readonly resetKey: string
}

const OVERSCAN = 8

/** In pixels: the tabs and a group's heading, which stay while the calls scroll below them. */
const HEADS_HEIGHT = 88

type Options = {
  readonly items: readonly CallsItem[]
  /** Names how the calls are arranged. */
  readonly shape: string
  readonly sizeOf: (item: CallsItem) => number
  readonly heldKey?: string | null
  readonly loadOn: LoadOn
}

/** The drawn part of a long list of calls, which reads on as its end comes near. */
export function useCallsVirtual({ items, shape, sizeOf, heldKey, loadOn }: Options) {
  const virtual = useVirtualItems({
    items,
    sizeOf,
    heldKey,
    drawnWith,
    overscan: useDeferredValue(OVERSCAN, 0), // The first frame comes sooner with what is seen alone.
    coveredTop: HEADS_HEIGHT,
  })
  const { more, paused, resetKey } = loadOn
  useListPlace(resetKey, shape, items, virtual)

  const { box } = virtual
  const isEndNear = virtual.drawn.at(-1)?.item.kind === 'end'
  const canLoadOn = !paused && more.status === 'idle'
  const loadMore = useEffectEvent(() => more.loadMore())
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each page the end may still be near.
  useEffect(() => {
    if (canLoadOn && isEndNear && box && box.scrollHeight > box.clientHeight) loadMore()
  }, [canLoadOn, isEndNear, items.length, box])

  return virtual
}

const drawnWith = (item: CallsItem) => ('drawnWith' in item ? item.drawnWith : [])
