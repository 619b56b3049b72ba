import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { SlideFilmstrip } from './slide-filmstrip'
import { axisOffset, containSlideBox } from './slide-fit'
import { slideStageImageState } from './slide-stage'

test.each([
  [1000, 400, 16 / 9, 711, 400],
  [300, 300, 1.5, 300, 200],
  [0, 300, 1.5, 0, 0],
  [300, 300, Number.NaN, 0, 0],
])('%i × %i at ratio %d fits a slide of %i × %i', (availW, availH, ratio, width, height) => {
  expect(containSlideBox(availW, availH, ratio)).toEqual({ width, height })
})

test('a zoomed slide centres its focus, but always covers the viewport', () => {
  expect([0, 0.5, 1, 2].map((focus) => axisOffset(focus, 100, 200, 4))).toEqual([-50, -150, -250, -250])
  expect(axisOffset(0.9, 100, 200, 1)).toBe(0)
})

test('the stage loads until its picture has painted, and gives up on a failed address', () => {
  const preview = { status: 'resolved', thumbnailUrl: 'a' } as const
  expect(slideStageImageState(preview)).toBe('loading')
  expect(slideStageImageState(preview, undefined, false, true)).toBe('image')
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
  expect(tile.textContent).toContain('1Net new subs__Slide')
  rerender(strip('b'))
  expect(tile.querySelector('img')?.getAttribute('src')).toBe('b')
})
