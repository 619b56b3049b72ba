/*
 * Lays out the sample deck's texts by arithmetic alone, so that pictures and figure boxes agree
 * without measuring a font. A text is first brought up to date with edits and markers, then split
 * at its figures and line breaks into runs with a place and a width. The boxes and the SVG picture
 * are both built from these runs. Layout is reckoned in units of SLIDE_SIZE, and rectangles leave
 * here as shares of the slide.
 */
import { ownEntry } from '../../../board/contract/surface-spec'
import { templateMarker } from '../../review/overlay/template-marker'
import type { SlideRect } from '../../slide-rect'
import { type DeckFigure, type DeckSlide, type DeckText, SLIDE_SIZE } from './sample-deck'

/** What the deck says now, where that differs from the record. */
export interface DeckChanges {
  /** The fields that stand in the deck's text, by figure. */
  readonly registrations: ReadonlyMap<string, string>
  /** Edited texts, by element. */
  readonly edits: Readonly<Record<string, { readonly after: string }>>
}

export interface LocatedFigure {
  readonly figure: DeckFigure
  readonly element: DeckText
  readonly rect: SlideRect
}

interface TextRun {
  readonly text: string
  readonly x: number
  /** The top of its line. */
  readonly y: number
  readonly width: number
  readonly figure?: DeckFigure
}

/**
 * Stands in where a text must be split by its printed figures alone, whatever is registered.
 */
const NO_REGISTRATIONS: DeckChanges['registrations'] = new Map()
const LINE_HEIGHT = 1.3
/**
 * Added on both the left and the right of a figure, in layout units.
 */
const FIGURE_PADDING = 4
/**
 * These classes set the width of a letter in widthOf. Without the g flag, test keeps no position
 * between calls, so the patterns can be reused.
 */
const NARROW = /[\s.,:;'’!|()iIjlt1]/
const WIDE = /[mwMW%@—{}©]/

/** The element's text as the deck holds it: a field shows as its marker. */
export function liveTextOf(element: DeckText, { edits, registrations }: DeckChanges): string {
  // An edit replaces the whole text, so no markers are put into it here: it shows those it already
  // contains.
  const edited = ownEntry(edits, element.id)
  if (edited) return edited.after
  // The recorded text holds printed figures and no markers, hence the split without registrations.
  // Each registered figure is then swapped for its marker.
  return splitByFigures(element.text, element.figures, NO_REGISTRATIONS)
    .map(({ text, figure }) => markerOf(figure, registrations) ?? text)
    .join('')
}

export function hasMarker(element: DeckText, changes: DeckChanges): boolean {
  const text = liveTextOf(element, changes)
  // For a figure without a registration the search falls back to '{{', so any such opening in the
  // text counts as a marker. A text without figures gives false.
  return element.figures.some((figure) => text.includes(markerOf(figure, changes.registrations) ?? '{{'))
}

/** The figures that are still on the slide. An edit may have removed some. */
export function figuresOn(slide: DeckSlide, changes: DeckChanges): readonly LocatedFigure[] {
  return slide.texts.flatMap((element) =>
    runsOf(element, changes).flatMap(({ figure, x, y, width }) => {
      // A run at x 100 with width 50 and size 20 gets a box at x 96 that is 58 wide and 26 high.
      const box = { x: x - FIGURE_PADDING, y, width: width + 2 * FIGURE_PADDING, height: element.size * LINE_HEIGHT }
      return figure ? [{ figure, element, rect: slideRectOf(box) }] : []
    }),
  )
}

/**
 * Covers all lines of the text. An empty text has no runs, so the element's own corner steps in,
 * and the box is one line high and as wide as the padding.
 */
export function textRectOf(element: DeckText, changes: DeckChanges): SlideRect {
  const runs = runsOf(element, changes)
  const right = Math.max(element.x, ...runs.map(({ x, width }) => x + width))
  const bottom = Math.max(element.y, ...runs.map(({ y }) => y)) + element.size * LINE_HEIGHT
  const { x, y } = element
  return slideRectOf({ x: x - FIGURE_PADDING, y, width: right - x + 2 * FIGURE_PADDING, height: bottom - y })
}

/**
 * Divides by the slide's size, so that half the width becomes 0.5. Padding can push a box at the
 * very edge slightly below 0.
 */
export function slideRectOf({ x, y, width, height }: SlideRect): SlideRect {
  return {
    x: x / SLIDE_SIZE.width,
    y: y / SLIDE_SIZE.height,
    width: width / SLIDE_SIZE.width,
    height: height / SLIDE_SIZE.height,
  }
}

/** A picture in which every run has exactly the width that the boxes count on, whatever the font. */
export function slidePicture(slide: DeckSlide, changes: DeckChanges): string {
  const ink = slide.isDark ? '#f4f5f4' : '#122219'
  const texts = slide.texts.flatMap((element) =>
    runsOf(element, changes).map(({ text, x, y, width }) => {
      // A run's y is the top of its line, but SVG places text by the baseline, so the font size is
      // added. The textLength makes the browser stretch or squeeze the run to the computed width.
      const place = `x="${x}" y="${y + element.size}" textLength="${width}" lengthAdjust="spacingAndGlyphs"`
      const weight = element.isStrong ? 600 : 400
      return `<text ${place} font-size="${element.size}" font-weight="${weight}" xml:space="preserve">${escaped(text)}</text>`
    }),
  )
  const images = slide.images.flatMap(({ place, recourse }) => {
    if (!place) return []
    const { x, y, width, height } = place
    const frame = `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${recourse === 'linked-chart' ? '#f5f6f5' : '#b7c9e2'}"/>`
    if (recourse !== 'linked-chart') return [frame]
    // Bars grow from the bottom of the frame: in a frame 200 high, a share of 0.4 starts 120 down
    // and is 80 high.
    const bars = [0.4, 0.55, 0.5, 0.7, 0.85].map(
      (share, index) =>
        `<rect x="${x + 24 + index * 70}" y="${y + height * (1 - share)}" width="40" height="${height * share}" fill="#5d9f95"/>`,
    )
    return [frame, ...bars]
  })
  const ground = `<rect width="${SLIDE_SIZE.width}" height="${SLIDE_SIZE.height}" fill="${slide.isDark ? '#122219' : 'white'}"/>`
  // Later SVG elements cover earlier ones, so the ground comes first and the texts last. The
  // encoding below is needed because a bare # from a colour would end the data URL.
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${SLIDE_SIZE.width}" height="${SLIDE_SIZE.height}" viewBox="0 0 ${SLIDE_SIZE.width} ${SLIDE_SIZE.height}" font-family="sans-serif" fill="${ink}">${ground}${images.join('')}${texts.join('')}</svg>`
  return `data:image/svg+xml,${encodeURIComponent(svg)}`
}

function markerOf(figure: DeckFigure | undefined, registrations: DeckChanges['registrations']): string | undefined {
  const token = figure && registrations.get(figure.id)
  return token === undefined ? undefined : templateMarker(token)
}

/**
 * The position carries over from one part to the next, so a figure starts where the words before
 * it end. Only a line break starts a new line; long text isn't wrapped.
 */
function runsOf(element: DeckText, changes: DeckChanges): readonly TextRun[] {
  const runs: TextRun[] = []
  let { x, y } = element
  for (const { text, figure } of splitByFigures(liveTextOf(element, changes), element.figures, changes.registrations)) {
    for (const [index, part] of text.split('\n').entries()) {
      if (index > 0) {
        x = element.x
        y += element.size * LINE_HEIGHT
      }
      const width = widthOf(part) * element.size
      // An empty part draws nothing, yet its line break has already moved y, so blank lines keep
      // their height.
      if (part) runs.push({ text: part, x, y, width, figure })
      x += width
    }
  }
  return runs
}

/** A figure is where its marker stands, or else its printed text. */
function splitByFigures(text: string, figures: readonly DeckFigure[], registrations: DeckChanges['registrations']) {
  const parts: { readonly text: string; readonly figure?: DeckFigure }[] = []
  // The search moves on past each figure found, so figures must be listed in the order they stand.
  // In "12 of 12", two figures that both print "12" are found at 0 and 6.
  let from = 0
  for (const figure of figures) {
    const marker = markerOf(figure, registrations)
    const shown = marker && text.includes(marker, from) ? marker : figure.find
    const start = text.indexOf(shown, from)
    // A figure that an edit has removed is passed over without moving the search, so those after
    // it are still found.
    if (start < 0) continue
    parts.push({ text: text.slice(from, start) }, { text: shown, figure })
    from = start + shown.length
  }
  return [...parts, { text: text.slice(from), figure: undefined }]
}

function widthOf(text: string): number {
  // Widths are shares of the font size: "Wi" gives 0.84 + 0.34 = 1.18, which is 23.6 units at size
  // 20.
  return [...text].reduce((width, letter) => width + (NARROW.test(letter) ? 0.34 : WIDE.test(letter) ? 0.84 : 0.57), 0)
}

/**
 * All signs are replaced in one pass, so the & of an inserted code isn't escaped again.
 */
function escaped(text: string): string {
  return text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`)
}
