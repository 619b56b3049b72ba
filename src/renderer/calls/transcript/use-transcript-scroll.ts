import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import type { ScrollPlace } from '../../shared/layout/use-virtual-items'
import { clampedByLayout, SAME_PLACE_PX } from './clamped-by-layout'

/** What the panel remembers of its scrolling, also while the list is closed. */
export type Following = {
  isOn: boolean
  resumeKey: number
  reportedMs: number | null
  /** Where a jump sent the recording, until it reports from there. */
  jumpTarget: number | null
  /** The last mark that was brought into view. */
  shownMark: object | null
}
export const newFollowing = (): Following => ({
  isOn: true,
  resumeKey: 0,
  reportedMs: null,
  jumpTarget: null,
  shownMark: null,
})

type VirtualList = {
  readonly box: HTMLElement | null
  readonly ownScroll: RefObject<ScrollPlace | null>
  readonly scrollToItem: (place: number, options: { align: 'center' }) => void
}
type Options = {
  readonly following: Following
  readonly region: RefObject<HTMLElement | null>
  readonly list: VirtualList
  /** The list indexes of the playing line and of the line to show, or -1. */
  readonly current: number
  readonly marked: number
  readonly mark: object | null
  readonly jumpSeeks: boolean
  readonly playbackMs: number | null
  readonly followResumeKey: number
}

/** Keeps the playing line in the middle of the list, until the person scrolls away. */
export function useTranscriptScroll(options: Options) {
  const { following, region, list, current, marked, mark, jumpSeeks, playbackMs, followResumeKey } = options
  const [, setOwnPane] = useState(false)
  const isReady = list.box !== null

  function bringIntoView(place: number, why: 'jump' | 'follow') {
    // When the whole page scrolls, only an explicit jump may move it.
    if (place >= 0 && (why === 'jump' || scrollsByItself(region.current))) list.scrollToItem(place, { align: 'center' })
  }
  function follow() {
    if (following.isOn) bringIntoView(following.jumpTarget ?? current, 'follow')
  }
  const followNow = useEffectEvent(follow)
  const showMark = useEffectEvent(() => {
    if (mark === following.shownMark) {
      if (!following.isOn) bringIntoView(marked, 'follow')
      return
    }
    following.shownMark = mark
    following.jumpTarget = jumpSeeks ? marked : null
    following.isOn = false
    bringIntoView(marked, 'jump')
  })

  // One change can set off several of these: they run in this order.
  useLayoutEffect(() => {
    if (following.resumeKey !== followResumeKey) following.isOn = true
    following.resumeKey = followResumeKey
  }, [following, followResumeKey])
  useLayoutEffect(() => {
    if (following.reportedMs !== playbackMs) following.jumpTarget = null
    following.reportedMs = playbackMs
  }, [following, playbackMs])
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new mark is a new jump, also to the same line.
  useLayoutEffect(() => {
    if (isReady && marked >= 0) showMark()
  }, [isReady, marked, mark, jumpSeeks])
  // biome-ignore lint/correctness/useExhaustiveDependencies: centres on each new line, and on every play or seek.
  useLayoutEffect(() => {
    if (isReady) followNow()
  }, [isReady, current, followResumeKey])

  useEffect(() => {
    const area = region.current
    if (!area) return
    const watcher = new ResizeObserver(() => {
      setOwnPane(scrollsByItself(area)) // The scroll container has changed, so the list must render again.
      followNow()
    })
    for (const part of [area, ...area.children]) watcher.observe(part)
    return () => watcher.disconnect()
  }, [region])

  return {
    onScroll() {
      const own = list.ownScroll.current
      if (!list.box || (own && Math.abs(list.box.scrollTop - own.scrollTop) <= SAME_PLACE_PX)) return
      if (own && clampedByLayout(list.box, own)) requestAnimationFrame(follow)
      else following.isOn = false
    },
  }
}

/** Read from a CSS variable, because only the styles know the page's width. */
export function scrollsByItself(region: HTMLElement | null): boolean {
  return region !== null && getComputedStyle(region).getPropertyValue('--transcript-pane').trim() === 'fixed'
}
