/*
 * Checks which page counts as current while `goTo` scrolls and after its timer ends. A fake
 * `IntersectionObserver` hands its callbacks to the test, which reports intersections by hand.
 */
import { act, renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { useVisiblePages } from './use-visible-pages'

test('passing pages are ignored during a button’s scroll, but a scroll elsewhere is followed after it', () => {
  const observers: ((entries: readonly object[]) => void)[] = []
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      constructor(report: (typeof observers)[number]) {
        observers.push(report)
      }
      observe() {}
      disconnect() {}
    },
  )
  onTestFinished(() => void vi.useRealTimers().unstubAllGlobals())
  const pages = [1, 2, 3].map(() => Object.assign(document.createElement('div'), { scrollIntoView() {} }))
  const { result } = renderHook(() => {
    const visible = useVisiblePages(pages.length)
    // Registered during render, because the hook's effect reads the elements when it creates its
    // observers.
    for (const [index, page] of pages.entries()) visible.registerRef(index + 1, page)
    return visible
  })

  act(() => result.current.goTo(2))
  act(() => {
    for (const report of observers) report([{ target: pages[2], isIntersecting: true, intersectionRatio: 1 }])
  })
  expect(result.current.currentPage).toBe(2)

  // Page 2 was wanted but never came into sight, so the timer falls back to page 3, the one
  // reported.
  act(() => vi.runAllTimers())
  expect(result.current.currentPage).toBe(3)
})
