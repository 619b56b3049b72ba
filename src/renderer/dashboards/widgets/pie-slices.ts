const FULL_TURN = 2 * Math.PI
/** A gap that nobody can see. The two ends of an arc beside a smaller one would be the same point, and it would vanish. */
const LEAST_GAP_PX = 0.1

export type Slice = { readonly path: string; readonly share: number }

/** The slices clockwise from twelve o'clock. One without a share has no path; an inner radius makes a ring. */
export function pieSlices(values: readonly number[], centre: number, outer: number, inner: number): readonly Slice[] {
  const sizes = values.map((value) => Math.max(0, value))
  const total = sizes.reduce((sum, size) => sum + size, 0)
  let angle = 0
  return sizes.map((size) => {
    const share = total > 0 ? size / total : 0
    const from = angle
    angle += share * FULL_TURN
    if (share === 0) return { path: '', share }
    const isWhole = (1 - share) * FULL_TURN * outer < LEAST_GAP_PX
    // One arc can't close a circle.
    const arcs = isWhole ? [0, Math.PI, FULL_TURN] : [from, angle]
    const path = arcs.slice(1).map((to, index) => segment(arcs[index] ?? 0, to, centre, outer, inner))
    return { path: path.join(''), share }
  })
}

function segment(from: number, to: number, centre: number, outer: number, inner: number): string {
  const at = (angle: number, radius: number) =>
    `${(centre + radius * Math.sin(angle)).toFixed(2)} ${(centre - radius * Math.cos(angle)).toFixed(2)}`
  const isLarge = to - from > Math.PI ? 1 : 0
  const arc = `M${at(from, outer)}A${outer} ${outer} 0 ${isLarge} 1 ${at(to, outer)}`
  if (inner === 0) return `${arc}L${centre} ${centre}Z`
  return `${arc}L${at(to, inner)}A${inner} ${inner} 0 ${isLarge} 0 ${at(from, inner)}Z`
}
