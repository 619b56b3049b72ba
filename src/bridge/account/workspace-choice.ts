import { z } from 'zod'

export const Workspace = z.object({ id: z.string(), name: z.string() })
export type Workspace = Readonly<z.infer<typeof Workspace>>

/** What the backend offered last, in its order, and which of them the person chose. */
export type WorkspaceChoice = {
  readonly chosen: Workspace | null
  readonly options: readonly Workspace[]
  /** The one they had chosen, after it was closed to them. Until they choose again, nothing goes to another one. */
  readonly lost?: Workspace | undefined
}

/** As pages read it. */
export type WorkspaceState = { readonly status: 'ready' } & WorkspaceChoice
