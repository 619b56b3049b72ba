/*
 * Covers the keys of targets, the choice of targets for a drawn region, and the marquee layer
 * lying over the bind layer. Both layers are rendered before each test, with fixed answers for the
 * marquee's size, pointer capture and hit testing. `drag` then plays pointer events on the
 * marquee, and the two mocks tell whether a gesture ended as a region or as a click.
 */
import { fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { resolveDrawnRegion } from './drawn-region'
import { HighlightBindLayer } from './highlight-bind-layer'
import { HighlightMarqueeLayer } from './highlight-marquee-layer'
import { type HighlightTarget, highlightTargetKey } from './highlight-target'

/**
 * Boxes are fractions of the slide, so 0.1 is a tenth of its width or height.
 */
const rect = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
function target(objectId: string, boundingBox: HighlightTarget['boundingBox'], more: Partial<HighlightTarget> = {}) {
  return { objectId, boundingBox, slideIndex: 0, text: objectId, defaultDisposition: 'bind', ...more }
}
const SMALL = target('small', rect(0.1, 0.1, 0.1, 0.1))
/**
 * Its area is 0.0105 against 0.01 for `SMALL`, near enough that a region over both has to offer a
 * choice.
 */
const TWIN = target('twin', rect(0.3, 0.1, 0.1, 0.105))
const LARGE = target('large', rect(0, 0, 0.9, 0.5))
const PICTURE = { slideIndex: 0, boundingBox: rect(0.5, 0.6, 0.4, 0.4) }

test('a target’s key tells cells, lines and figures of one element apart', () => {
  // Without a `figureIndex` the key falls back to figure 0, hence "F0". The last expectation shows
  // that a cell's location wins over a `subRun`.
  const subRun = { kind: 'figure', lineIndex: 2 }
  expect(highlightTargetKey({ ...SMALL, subRun })).toBe('small#L2F0')
  expect(highlightTargetKey({ ...SMALL, subRun: { kind: 'line', lineIndex: 2 } })).toBe('small#L2')
  expect(highlightTargetKey({ ...SMALL, subRun, cellLocation: { rowIndex: 1, columnIndex: 3 } })).toBe('1:3:small')
})

// In the first row the region runs from 0.08 to 0.22 both ways: it holds all of `SMALL`, but only
// 0.0196 of the 0.45 that `LARGE` covers, about 4%.
test.each([
  ['a small target wholly, a large one slightly', rect(0.08, 0.08, 0.14, 0.14), [LARGE, SMALL], 'small'],
  ['two of one size', rect(0.05, 0.05, 0.4, 0.2), [LARGE, TWIN, SMALL], 'small, twin'],
  ['one that is listed twice', rect(0.05, 0.05, 0.2, 0.2), [SMALL, { ...SMALL }], 'small'],
  ['the edge of a large one', rect(0.85, 0.45, 0.02, 0.02), [LARGE, SMALL], 'large'],
  ['a part of a picture', rect(0.6, 0.7, 0.1, 0.1), [SMALL], 'image_refusal'],
  ['nothing', rect(0.1, 0.7, 0.1, 0.1), [SMALL, { ...LARGE, slideIndex: 1 }], 'dismiss'],
  ['no area', rect(0.1, 0.1, 0.1, 0), [SMALL], 'dismiss'],
])('a region over %s', (_name, region, targets, expected) => {
  const outcome = resolveDrawnRegion({ rect: region, slideIndex: 0, targets, imageRegions: [PICTURE] })
  // Brings the outcomes to one form: a capture becomes a list of one, choices stay a list, and the
  // rest compare by their `kind`.
  const found = 'target' in outcome ? [outcome.target] : 'targets' in outcome ? outcome.targets : null
  expect(found?.map(({ objectId }) => objectId).join(', ') ?? outcome.kind).toBe(expected)
})

const onCapture = vi.fn()
const onSelect = vi.fn()
let marquee: HTMLElement

beforeEach(() => {
  vi.clearAllMocks()
  render(
    <>
      <HighlightBindLayer targets={[SMALL]} onSelect={onSelect} activation="offer-spot" />
      <HighlightMarqueeLayer
        targets={[SMALL]}
        slideIndex={0}
        onCapture={onCapture}
        onChoices={() => {}}
        onImageRefusal={() => {}}
      />
    </>,
  )
  marquee = screen.getByRole('region', { name: 'Draw a region on the slide to mark a missed spot' })
  // The slide is zoomed: twice as large as its styles say.
  marquee.getBoundingClientRect = () => new DOMRect(100, 100, 1000, 500)
  // Capture and release both throw here, so each gesture has to work without them. The layer
  // swallows only a `DOMException`; another kind of error would surface.
  marquee.setPointerCapture = () => {
    throw new DOMException('The pointer is gone')
  }
  marquee.releasePointerCapture = marquee.setPointerCapture
  const below = [marquee, screen.getByRole('button', { name: 'Make this a spot: small' })]
  // The point is ignored. The marquee drops out of the list only while its inline style lets
  // pointers through, as during a forwarded click.
  document.elementsFromPoint = () => below.filter((element) => element.style.pointerEvents !== 'none')
})

/**
 * Presses at the first point, moves over those in between and releases at the last. With two
 * points there is no move at all.
 */
function drag(...points: readonly (readonly [number, number])[]) {
  const [first = [0, 0], ...others] = points
  const at = ([clientX, clientY]: readonly [number, number]) => ({ clientX, clientY, pointerId: 1, button: 0 })
  fireEvent.pointerDown(marquee, at(first))
  for (const point of others.slice(0, -1)) fireEvent.pointerMove(marquee, at(point))
  fireEvent.pointerUp(marquee, at(others.at(-1) ?? first))
}

test('a drag is a region of the slide, even without a move in between', () => {
  // On a layer at (100, 100) of 1000 by 500, this gives x from 0.08 to 0.21 and y from 0.08 to
  // 0.22, which holds `SMALL` whole.
  drag([180, 140], [310, 210])
  expect(onCapture.mock.calls).toEqual([[SMALL]])
  drag([180, 140], [310, 210], [180, 140]) // Back where it began: a drag, but of nothing.
  // Button 2 starts no gesture, so the release that follows finds nothing to finish.
  fireEvent.pointerDown(marquee, { clientX: 180, clientY: 140, pointerId: 1, button: 2 })
  fireEvent.pointerUp(marquee, { clientX: 310, clientY: 210, pointerId: 1 })
  expect(onCapture).toHaveBeenCalledOnce()
  expect(onSelect).not.toHaveBeenCalled()
})

test('a press goes through to the button below', () => {
  // The pointer travels about 2.2 pixels, below the threshold of 6, so the press counts as a
  // click.
  drag([220, 160], [222, 161])
  expect(onSelect.mock.calls).toEqual([[SMALL]])
  // The inline style must be restored, or the marquee would let later presses through as well.
  expect(marquee.style.pointerEvents).toBe('')
  expect(onCapture).not.toHaveBeenCalled()
})
