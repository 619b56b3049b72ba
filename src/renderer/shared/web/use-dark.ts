import { useMediaQuery } from './use-media-query'

/** Whether the dark theme shows. For what CSS can't reach, such as a frame or a canvas: the tokens follow by themselves. */
export function useDark(): boolean {
  return useMediaQuery('(prefers-color-scheme: dark)')
}
