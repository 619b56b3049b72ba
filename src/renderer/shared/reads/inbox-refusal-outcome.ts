import type { Refusal } from '../../../bridge/service-answer'

/** What a read of the inbox or of tasks can end in, other than "ok". "thrown" stands for a rejected call. */
export type ReadFailure = Refusal | { readonly status: 'rate-limited' } | 'thrown'

export type RefusalOutcome =
  | { readonly status: 'failed'; readonly reason: 'thrown' | 'unavailable' | 'rate-limited' }
  /** `fallback` is the reason to show when there is no workspace to pick. */
  | { readonly status: 'needs-workspace'; readonly fallback: 'forbidden' | 'thrown' }
  | { readonly status: 'hidden' }

export function inboxRefusalOutcome(result: ReadFailure): RefusalOutcome {
  const status = result === 'thrown' ? result : result.status
  switch (status) {
    case 'unavailable':
    case 'rate-limited':
      return { status: 'failed', reason: status }
    case 'forbidden':
      return { status: 'needs-workspace', fallback: 'forbidden' }
    case 'needs-workspace':
    case 'workspace-archived':
      return { status: 'needs-workspace', fallback: 'thrown' }
    case 'not-configured':
    case 'signed-out':
      return { status: 'hidden' }
    case 'thrown':
    case 'not-provisioned':
    case 'not-found':
    case 'not-available':
      return { status: 'failed', reason: 'thrown' }
  }
}
