/*
 * Validates an extracted deck in two stages: zod checks shapes and size limits, then the
 * refinement checks the references between ids, which no single field can show. It gathers the
 * element ids of the whole deck first, then holds each pairing against its own slide and each
 * candidate against the gathered set. Problems are added as issues rather than thrown, so one
 * parse can report several.
 */
import { z } from 'zod'

// What was read from a deck: its texts, which of them is whose label, and the figures that may be spots.

const id = z.string().min(1).max(512)
const slideIndex = z.int().min(0)

const extractedSlide = z.object({
  slideIndex,
  elements: z.object({ elementId: id }).array().max(2000),
  /** A printed label and its value. */
  pairings: z.object({ labelElementId: id, valueElementId: id }).array().max(2000),
})

export const deckExtractionSchema = z
  .object({
    slides: extractedSlide.array().max(1000),
    candidates: z.object({ candidateId: id, elementId: id }).array().max(5000),
  })
  .superRefine(({ slides, candidates }, context) => {
    const report = (path: (string | number)[], message: string) => context.addIssue({ code: 'custom', path, message })
    const elementIds = new Set<string>()
    // This pass has to finish before the candidates are checked, since a candidate names no slide
    // and may point at any of them.
    for (const slide of slides) {
      for (const { elementId } of slide.elements) {
        if (elementIds.has(elementId)) {
          const message = `duplicate elementId "${elementId}" — element ids must be unique across the deck`
          // The path carries the slide's own slideIndex, not its place in the array: a second
          // entry with index 4 reports under slides.4.
          report(['slides', slide.slideIndex, 'elements'], message)
        }
        elementIds.add(elementId)
      }
    }
    for (const slide of slides) {
      // A pairing may not cross slides, so an id that exists only on another slide is reported
      // too.
      const own = new Set(slide.elements.map(({ elementId }) => elementId))
      for (const pairing of slide.pairings) {
        for (const field of ['labelElementId', 'valueElementId'] as const) {
          if (own.has(pairing[field])) continue
          const message = `pairing references "${pairing[field]}", which is not an element on slide ${slide.slideIndex}`
          report(['slides', slide.slideIndex, 'pairings', field], message)
        }
      }
    }
    const candidateIds = new Set<string>()
    for (const { candidateId, elementId } of candidates) {
      if (candidateIds.has(candidateId)) report(['candidates'], `duplicate candidateId "${candidateId}"`)
      candidateIds.add(candidateId)
      if (!elementIds.has(elementId)) {
        const message = `candidate "${candidateId}" references element "${elementId}", which does not exist on any slide`
        report(['candidates'], message)
      }
    }
  })
