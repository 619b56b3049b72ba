/*
 * Checks when a change of the banner's height holds back clicks on the page. A stub observer hands
 * its callback to the test, which sets heights by hand and counts the calls of the page's
 * `animate`.
 */
import { render } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { fakeBridge } from '../../../../tests/fake-bridge'
import { RecorderBanner } from './recorder-banner'

test('the page takes no clicks while the banner moves it, but at once when somebody comes back to it', () => {
  fakeBridge()
  let onResize = () => {}
  class Observer {
    constructor(callback: () => void) {
      onResize = callback
    }
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal('ResizeObserver', Observer)
  const [heading, closing] = [{ current: null }, { closed: false }]
  const { container: page } = render(
    <RecorderBanner recorder={{ status: 'idle' }} {...{ heading, closing }} openLiveRef={null} onOpenLive={() => {}} />,
  )
  const animate = vi.fn()
  page.animate = animate
  // The heights must be in place before `onResize`, because the callback reads them at once.
  const layOut = (pageHeight: number, bannerHeight: number) => {
    Object.defineProperty(page, 'offsetHeight', { value: pageHeight, configurable: true })
    Object.defineProperty(page.firstChild, 'offsetHeight', { value: bannerHeight, configurable: true })
    onResize()
  }
  layOut(600, 60)
  // A page height of 0 means covered. Coming back compares with null, not with 60, so nothing is
  // held.
  layOut(0, 0)
  layOut(600, 60)
  expect(animate).not.toHaveBeenCalled()
  layOut(600, 0)
  expect(animate).toHaveBeenCalledOnce()
})
