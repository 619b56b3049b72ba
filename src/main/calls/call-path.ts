/*
 * Builds the path of one call below the calls route.
 */
import { pathSegment } from '../backend/api/path-segment'

export const CALLS_PATH = '/api/desktop/calls'

export function callPath(callId: string): string {
  return `${CALLS_PATH}/${pathSegment(callId)}`
}
