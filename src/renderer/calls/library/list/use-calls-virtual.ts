import { useDeferredValue, useEffect, useEffectEvent } from 'react'
import { useVirtualItems } from '../../../shared/layout/use-virtual-items'
import type { CallsMore } from '../reads/use-calls-more'
import type { CallsItem } from './calls-items'
import { useListPlace } from './use-list-place'

/** Paging state and callbacks. */
export type LoadOn = {
  readonly more: Pick<CallsMore, 'items' | 'hasMore' | 'status' | 'loadMore'>
  /** The list is hidden, or its first page is loading. */
  readonly paused: boolean
  /** Identifies the list: a different one starts at the top. */
  readonly resetKey: string
}

const OVERSCAN = 8

/** In pixels: the tabs and a group's heading, which stay while the calls scroll below them. */
const HEADS_HEIGHT = 88

type Options = {
  readonly items: readonly CallsItem[]
  /** Identifies the layout. */
  readonly shape: string
  readonly sizeOf: (item: CallsItem) => number
  readonly heldKey?: string | null
  readonly batch?: number
  readonly loadOn: LoadOn
}

/** Virtualises a long list of calls, and loads the next page near its end. */
export function useCallsVirtual({ items, shape, sizeOf, heldKey, batch, loadOn }: Options) {
  const virtual = useVirtualItems({
    items,
    sizeOf,
    heldKey,
    batch,
    renderWith,
    overscan: useDeferredValue(OVERSCAN, 0), // The first frame renders without overscan, so that it paints sooner.
    coveredTop: HEADS_HEIGHT,
  })
  const { more, paused, resetKey } = loadOn
  useListPlace(resetKey, shape, items, virtual)

  const { box } = virtual
  const last = virtual.rendered.at(-1)
  const isEndNear = last?.item.kind === 'end' && last.gap === 0 // With the focus in it, it is also rendered far away.
  const canLoadOn = !paused && more.status === 'idle'
  const onNearEnd = useEffectEvent(() => more.loadMore())
  // biome-ignore lint/correctness/useExhaustiveDependencies: after each page the end may still be near.
  useEffect(() => {
    if (canLoadOn && isEndNear && box && box.scrollHeight > box.clientHeight) onNearEnd()
  }, [canLoadOn, isEndNear, items.length, box])

  return virtual
}

const renderWith = (item: CallsItem) => ('renderWith' in item ? item.renderWith : [])
