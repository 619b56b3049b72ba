/** Twelve triangles. */
export const RAYS =
  'M2.3 19.6L7.7 1 4.7 .4zM3.6 20.1L15.9 3.1 13.4 1.5zM4.5 20.9L23.2 6.5 21.2 4.2zM5.1 21.7L29.1 10.9 27.7 8.2z' +
  'M5.4 22.4L33.2 16.2 32.4 13.3zM5.5 23.1L35.1 22 34.9 19zM5.5 23.9L34.9 28 35.1 25zM5.4 24.6L32.4 33.7 33.2 30.8z' +
  'M5.1 25.3L27.7 38.8 29.1 36.1zM4.5 26.1L21.2 42.8 23.2 40.5zM3.6 26.9L13.4 45.5 15.9 43.9zM2.3 27.4L4.7 46.6 7.7 46z'

/**
 * `VemraLogo` takes its accepted sizes from these keys, so a new entry is at once a valid `size`.
 */
const HEIGHTS = { xs: 'h-4', sm: 'h-5', md: 'h-7' }

/** The mark and the product name, in the current text colour. */
export function VemraLogo({ size }: { size: keyof typeof HEIGHTS }) {
  // Only the height is set, and the width follows from the view box: at `h-7`, 28 px with the
  // usual root font size, it is 28 × 159 / 47, about 95 px. The rays end near x = 35 and the
  // letters start at 45. The first letter can share the rays' path because it begins with an
  // absolute `M`.
  return (
    <svg viewBox="0 0 159 47" role="img" aria-label="Vemra" className={`w-auto shrink-0 ${HEIGHTS[size]}`}>
      <path fill="currentColor" d={`${RAYS}M45 9.5h4.1l7.3 21.3 7.3-21.3h4.1l-9.6 28h-4.1z`} />
      <g fill="none" stroke="currentColor" strokeWidth={3.7}>
        <path d="M68.7 27.3h17.6a8.8 8.8 0 1 0-2.2 5.8" />
        <path d="M94.5 17v20.5m0-11.7a6.2 7.2 0 0 1 12.4 0v11.7m0-11.7a6.2 7.2 0 0 1 12.4 0v11.7" />
        <path d="M128 17v20.5M128 26c0-5 2.6-7.4 7.2-7.4" />
        <path d="M157 17v20.5m0-10.2a8.8 8.8 0 1 1-17.6 0 8.8 8.8 0 1 1 17.6 0" />
      </g>
    </svg>
  )
}

/** The mark alone, for use next to text that already says the name. */
export function VemraMark({ small = false }: { small?: boolean }) {
  // The box is 36 wide because the rays reach x = 35.1.
  return (
    <svg
      viewBox="0 0 36 47"
      aria-hidden="true"
      focusable="false"
      data-vemra-mark=""
      className={`w-auto shrink-0 ${small ? 'h-3.5' : 'h-6'}`}
    >
      <path fill="currentColor" d={RAYS} />
    </svg>
  )
}
