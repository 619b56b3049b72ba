export const CALLS_PATH = '/api/desktop/calls'

export function callPath(callId: string): string {
  return `${CALLS_PATH}/${encodeURIComponent(callId)}`
}
