import { useMediaQuery } from './use-media-query'

/** Whether the person points with a finger. In CSS it is `pointer-coarse`. */
export function useCoarsePointer(): boolean {
  return useMediaQuery('(pointer: coarse)')
}
