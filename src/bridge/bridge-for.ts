/** Given to a window's page process by whoever opens the window. */
export const CAPTURE_WINDOW_ARGUMENT = '--vemra-clip-capture'
export const BUBBLE_WINDOW_ARGUMENT = '--vemra-clip-bubble'

/** The camera bubble asks main for nothing. */
export function bridgeFor(argv: readonly string[]): 'vemra' | 'vemraCapture' | 'none' {
  if (argv.includes(CAPTURE_WINDOW_ARGUMENT)) return 'vemraCapture'
  return argv.includes(BUBBLE_WINDOW_ARGUMENT) ? 'none' : 'vemra'
}
