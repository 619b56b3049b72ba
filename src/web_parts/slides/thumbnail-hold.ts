/** The picture that each slide last showed, by its id. */
export type PaintedThumbnails = ReadonlyMap<string, string>

/** Whether the slide has shown a picture before. Without a slide's id, whether any slide has shown this one. */
export function thumbnailHasPainted(
  registry: PaintedThumbnails | undefined,
  slideId?: string,
  thumbnailUrl?: string,
): boolean {
  if (!registry) return false
  if (slideId !== undefined) return registry.has(slideId)
  return Boolean(thumbnailUrl) && [...registry.values()].some((painted) => painted === thumbnailUrl)
}

/** The picture that stays until the next one has painted: the slide's own old one, or else the last one shown. */
export function heldThumbnailUrl(
  registry: PaintedThumbnails,
  lastPaintedUrl: string | null,
  slideId: string | undefined,
  thumbnailUrl: string | undefined,
  imagePainted: boolean,
): string | null {
  const own = slideId === undefined ? undefined : registry.get(slideId)
  if (own !== undefined && own !== thumbnailUrl) return own
  return imagePainted ? null : lastPaintedUrl
}
