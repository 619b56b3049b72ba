/*
 * Checks that a raised resume key turns following back on after a manual scroll.
 */
import { renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { newFollowing, useTranscriptScroll } from './use-transcript-scroll'

test('pressing play after scrolling away centres the playing line again', () => {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  const box = document.createElement('div')
  // Following moves the list only if this variable reads "fixed".
  box.style.setProperty('--transcript-pane', 'fixed')
  const scrollToItem = vi.fn()
  const playing = {
    following: newFollowing(),
    region: { current: box },
    list: { box, ownScroll: { current: null }, scrollToItem },
    current: 7,
    marked: -1,
    mark: null,
    jumpSeeks: false,
    playbackMs: 60_000,
  }
  const { result, rerender } = renderHook((followResumeKey) => useTranscriptScroll({ ...playing, followResumeKey }), {
    initialProps: 0,
  })
  // With no scroll of the list's own on record, this counts as the person's and ends the
  // following.
  result.current.onScroll()
  // Drops the centring done on mount.
  scrollToItem.mockClear()

  rerender(1)

  expect(scrollToItem).toHaveBeenCalledExactlyOnceWith(7, { align: 'center' })
})
