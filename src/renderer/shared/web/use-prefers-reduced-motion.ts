import { useMediaQuery } from './use-media-query'

/** Whether the person asks for less motion. In CSS it is `motion-safe`. */
export function usePrefersReducedMotion(): boolean {
  return useMediaQuery('(prefers-reduced-motion: reduce)')
}
