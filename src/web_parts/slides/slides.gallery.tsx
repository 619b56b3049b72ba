/*
 * Shows the filmstrip and the stage with five made-up slides, one for each way a picture can
 * stand: resolved with and without a token, loading, failed, and never asked for. One selected
 * index drives both strips and both stages, so a click in either strip moves everything together.
 * The pictures are drawn here as SVG data addresses, so nothing is fetched.
 */
import { useState } from 'react'
import { Specimen } from '../../renderer/shared/gallery/specimen'
import { SlideFilmstrip } from './slide-filmstrip'
import type { SlidePreview } from './slide-preview'
import { SlideStage } from './slide-stage'

export const TITLE = 'Filmstrip and stage'

const SLIDE_PREVIEWS: readonly SlidePreview[] = [
  { slideId: 'a', tokens: [], status: 'resolved', thumbnailUrl: slidePicture('Spring report') },
  { slideId: 'b', tokens: ['revenue'], status: 'resolved', thumbnailUrl: slidePicture('Revenue') },
  { slideId: 'c', tokens: [], status: 'loading' },
  { slideId: 'd', tokens: ['hours_billed', 'margin', 'clients'], status: 'failed' },
  { slideId: 'e', tokens: [] },
]
/**
 * Keys are slide indexes from zero, so the second slide has one spot and the fourth has two.
 */
const ATTENTION = new Map([
  [1, 1],
  [3, 2],
])

export function Section() {
  const [selectedIndex, onSelect] = useState(1)
  const strip = { slidePreviews: SLIDE_PREVIEWS, attentionBySlide: ATTENTION, selectedIndex, onSelect }
  const preview = SLIDE_PREVIEWS[selectedIndex]
  if (!preview) return null
  // With a 16 px root, the zoomed stage is 256 by 192 and its slide 256 by 144. At factor 2 a
  // focus of 0.2 can't reach the middle without baring an edge, so the slide stays pinned to its
  // top left corner.
  return (
    <div className="grid gap-6">
      <Specimen title="Review: the strip, a stage with something laid over its slide, and a zoomed one">
        <SlideFilmstrip {...strip} />
        <div className="h-64 w-96">
          <SlideStage preview={preview} fitBox>
            <span className="absolute top-[15%] left-[5%] h-1/5 w-1/2 rounded-tick border-2 border-accent" />
          </SlideStage>
        </div>
        <div className="h-48 w-64">
          <SlideStage preview={preview} fitBox zoom={{ factor: 2, x: 0.2, y: 0.2 }} />
        </div>
      </Specimen>
      <Specimen title="Review, horizontal">
        <SlideFilmstrip {...strip} orientation="horizontal" />
      </Specimen>
    </div>
  )
}

function slidePicture(title: string): string {
  // The title goes in as markup, so it must be free of characters such as & and <.
  const content = `<rect width="320" height="180" fill="white"/><text x="24" y="52" font-family="sans-serif" font-size="22">${title}</text><path d="M24 156v-40h48v40m24 0V96h48v60m24 0V76h48v80" fill="seagreen"/>`
  return `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 180">${content}</svg>`)}`
}
