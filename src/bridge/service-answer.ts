import type { Workspace } from './account/workspace-choice'

/** The failure statuses that all services share. */
export type Refusal =
  | { readonly status: 'signed-out' | 'workspace-archived' | 'not-provisioned' | 'forbidden' }
  | { readonly status: 'not-found' | 'not-available' | 'not-configured' }
  /** `mayBeDone`: nobody knows whether the change was made. Without it, nothing was changed. */
  | { readonly status: 'unavailable'; readonly retryAfterMs: number | null; readonly mayBeDone?: true }
  | { readonly status: 'needs-workspace'; readonly workspaces: readonly Workspace[] }

export type ServiceAnswer<Payload> = ({ readonly status: 'ok' } & Payload) | Refusal
