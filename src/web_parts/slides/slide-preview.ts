export type SlidePicture = {
  /** Absent while nobody has asked for the picture. */
  readonly status?: 'loading' | 'resolved' | 'failed'
  readonly thumbnailUrl?: string
}

/** One slide, as the filmstrip and the stage see it. */
export type SlidePreview = SlidePicture & {
  readonly slideId: string
  /** The names of the report tokens that are placed on it. */
  readonly tokens: readonly string[]
}

export const EMPTY_FAILED_URLS: ReadonlySet<string> = new Set()

export const CANVAS_COPY = {
  slidesLabel: 'Slides',
  prevSlide: 'Previous slide',
  nextSlide: 'Next slide',
  slide: 'Slide',
  currentSlide: 'Current slide',
  noPicture: 'No picture of this slide',
  bindingActionsLabel: 'Decide about this spot',
}
