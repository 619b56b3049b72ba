/*
 * Checks the slide code from its arithmetic up to what the page shows. The pure functions for
 * fitting, zooming, image state and held pictures are called directly, while the filmstrip and the
 * stage are rendered. No real picture loads in these tests, so load and error events are fired by
 * hand, and those events are what move the components on.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { SlideFilmstrip } from './slide-filmstrip'
import { axisOffset, containSlideBox } from './slide-fit'
import { SlideStage, slideStageImageState } from './slide-stage'
import { heldThumbnailUrl, thumbnailHasPainted } from './thumbnail-hold'

// In the first row 1000 / (16 / 9) is 562.5, more than the 400 available, so the height decides
// and the width is 711.1 rounded down. NaN fails the `ratio > 0` check and gives an empty box.
test.each([
  [1000, 400, 16 / 9, 711, 400],
  [300, 300, 1.5, 300, 200],
  [0, 300, 1.5, 0, 0],
  [300, 300, Number.NaN, 0, 0],
])('%i × %i at ratio %d fits a slide of %i × %i', (availW, availH, ratio, width, height) => {
  expect(containSlideBox(availW, availH, ratio)).toEqual({ width, height })
})

test('a zoomed slide centres its focus, but always covers the viewport', () => {
  // The slide is 400 wide when scaled and rests at 50, so the offset may run from -250 to -50.
  // Focus 0 wants 50 and stops at -50, 0.5 gets its -150, and 1 wants -350 and stops at -250. A
  // focus of 2 counts as 1.
  expect([0, 0.5, 1, 2].map((focus) => axisOffset(focus, 100, 200, 4))).toEqual([-50, -150, -250, -250])
  expect(axisOffset(0.9, 100, 200, 1)).toBe(0)
})

test('the stage loads until its picture has painted, and gives up on a failed address', () => {
  const preview = { status: 'resolved', thumbnailUrl: 'a' } as const
  expect(slideStageImageState(preview)).toBe('loading')
  expect(slideStageImageState(preview, undefined, false, true)).toBe('image')
  // A failed address wins even over a picture that has painted.
  expect(slideStageImageState(preview, new Set(['a']), false, true)).toBe('fallback')
})

test('a thumbnail that fails becomes a placeholder, until it gets a new address', () => {
  const onThumbnailError = vi.fn()
  const strip = (thumbnailUrl: string) => (
    <SlideFilmstrip
      slidePreviews={[{ slideId: 's', tokens: ['net-new.subs', '__', 'three'], thumbnailUrl }]}
      selectedIndex={0}
      onSelect={() => {}}
      attentionBySlide={new Map([[0, 2]])}
      onThumbnailError={onThumbnailError}
    />
  )
  const { rerender } = render(strip('a'))
  const tile = screen.getByRole('button', { name: 'Slide 1 — 2 need attention' })
  fireEvent.error(tile.querySelector('img') ?? tile)
  expect(onThumbnailError.mock.calls).toEqual([['a']])
  // Separators within a token read as spaces, but a token made only of underscores is shown as it
  // is.
  expect(tile.textContent).toContain('1Net new subs__Slide')
  rerender(strip('b'))
  expect(tile.querySelector('img')?.getAttribute('src')).toBe('b')
})

test('a picture is held for its own slide first, and then for whichever comes next', () => {
  const registry = new Map([['one', 'old']])
  // The slide's own old picture is held even though the image counts as painted, because its
  // address differs from the new one.
  expect(heldThumbnailUrl(registry, 'last', 'one', 'new', true)).toBe('old')
  expect(heldThumbnailUrl(registry, 'last', 'two', 'new', false)).toBe('last')
  expect(heldThumbnailUrl(registry, 'last', 'one', 'old', true)).toBeNull()
  expect(heldThumbnailUrl(registry, null, undefined, 'new', false)).toBeNull()
  // With an id, only the slide's presence in the registry counts, so an address that was never
  // painted still gives true.
  expect(thumbnailHasPainted(registry, 'one', 'new')).toBe(true)
  expect(thumbnailHasPainted(registry, undefined, 'old')).toBe(true)
  expect(thumbnailHasPainted(registry, undefined, undefined)).toBe(false)
})

test('the stage keeps the last picture until the next has painted, but never in place of a slide without one', () => {
  const stage = (slideId: string, thumbnailUrl?: string, status: 'resolved' | 'loading' = 'resolved') => (
    <SlideStage preview={{ slideId, tokens: [], status, thumbnailUrl }}>
      <button type="button">A spot</button>
    </SlideStage>
  )
  const shown = () => [...document.querySelectorAll('img')].map((image) => image.getAttribute('src'))
  const { rerender } = render(stage('one', 'a'))
  const first = screen.getByRole('img', { name: 'Current slide' })
  // The load event puts the address in the registry, and without it there would be nothing to hold
  // for the next slide.
  fireEvent.load(first)
  rerender(stage('two', undefined, 'loading'))
  expect(shown()).toEqual(['a'])
  rerender(stage('two', 'b'))
  expect(shown()).toEqual(['a', 'b'])
  expect(document.querySelector('img')).toBe(first) // A new element would have to be decoded again.
  fireEvent.load(screen.getByRole('img', { name: 'Current slide' }))
  expect(shown()).toEqual(['b'])
  rerender(stage('three'))
  expect(shown()).toEqual([])
  screen.getByText('No picture of this slide')
  // The slide without a picture emptied the registry and the last address, so the earlier pictures
  // can't come back while this one loads.
  rerender(stage('four', undefined, 'loading'))
  expect(shown()).toEqual([])
})
