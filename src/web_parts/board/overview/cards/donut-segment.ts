/** A whole circle would have its end where it starts, and no outline. */
const MAX_SWEEP = 2 * Math.PI - 0.001

/** One segment of a ring as an SVG path. Angles are in radians and grow clockwise. */
export function donutSegment(
  cx: number,
  cy: number,
  outer: number,
  inner: number,
  start: number,
  sweepAngle: number,
): string {
  const sweep = Math.min(sweepAngle, MAX_SWEEP)
  const end = start + sweep
  const at = (radius: number, angle: number) => `${cx + radius * Math.cos(angle)} ${cy + radius * Math.sin(angle)}`
  const isLarge = sweep > Math.PI ? 1 : 0
  return [
    `M ${at(outer, start)}`,
    `A ${outer} ${outer} 0 ${isLarge} 1 ${at(outer, end)}`,
    `L ${at(inner, end)}`,
    `A ${inner} ${inner} 0 ${isLarge} 0 ${at(inner, start)}`,
    'Z',
  ].join(' ')
}
