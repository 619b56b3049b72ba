export const clampSlide = (index: number, total: number) => Math.max(0, Math.min(index, total - 1))

/** The positions of the `count` slides nearest to one, beginning with it. The next comes before the previous. */
export function slidesNear(index: number, total: number, count: number): number[] {
  return Array.from({ length: total }, (_, position) => position)
    .sort((one, other) => Math.abs(one - index) - Math.abs(other - index) || other - one)
    .slice(0, count)
}
