/** A box on a slide, in fractions of the slide's width and height, from its top left corner. */
export interface SlideRect {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** Lays an element over the box. In percent, it stays there at every size and zoom of the slide. */
export function slideRectStyle({ x, y, width, height }: SlideRect) {
  return { left: `${x * 100}%`, top: `${y * 100}%`, width: `${width * 100}%`, height: `${height * 100}%` }
}

export function rectArea({ width, height }: SlideRect): number {
  return width * height
}

/** Boxes that only touch don't overlap. */
export function rectIntersection(a: SlideRect, b: SlideRect): SlideRect | null {
  const x = Math.max(a.x, b.x)
  const y = Math.max(a.y, b.y)
  const width = Math.min(a.x + a.width, b.x + b.width) - x
  const height = Math.min(a.y + a.height, b.y + b.height) - y
  return width > 0 && height > 0 ? { x, y, width, height } : null
}
