/** Scrolls smoothly, or at once for somebody who asks for reduced motion. */
export function motionSafeScrollIntoView(
  element: Element | null | undefined,
  { block }: Pick<ScrollIntoViewOptions, 'block'>,
): void {
  element?.scrollIntoView({
    block,
    behavior: matchMedia('(prefers-reduced-motion: reduce)').matches ? 'auto' : 'smooth',
  })
}
