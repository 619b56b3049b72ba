import type { Refusal } from '../../../bridge/service-answer'

/** What a whole area shows in place of its content when the platform refuses to list it. */
export type RefusedArea =
  | { readonly status: 'not-available'; readonly webLink: string | null }
  | { readonly status: 'needs-workspace' | 'failed' }
  | { readonly status: 'blocked'; readonly reason: BlockedReason }
export type BlockedReason = 'not-configured' | 'not-provisioned' | 'signed-out' | 'no-access'

/** `webLink` leads to the area in the web app, which a server without the area's routes still has. */
export function refusedArea(refusal: Refusal & { readonly webLink?: string | null }): RefusedArea {
  switch (refusal.status) {
    case 'not-available':
      return { status: 'not-available', webLink: refusal.webLink ?? null }
    case 'needs-workspace':
      return { status: 'needs-workspace' }
    case 'not-configured':
    case 'not-provisioned':
    case 'signed-out':
      return { status: 'blocked', reason: refusal.status }
    case 'forbidden':
    case 'workspace-archived':
      return { status: 'blocked', reason: 'no-access' }
    case 'unavailable':
    case 'not-found':
      return { status: 'failed' }
  }
}
