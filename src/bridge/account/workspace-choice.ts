import { z } from 'zod'

export const Workspace = z.object({ id: z.string(), name: z.string() })
export type Workspace = Readonly<z.infer<typeof Workspace>>

/** What the backend offered last, in its order, and which of them the person chose. */
export type WorkspaceChoice = { readonly chosen: Workspace | null; readonly options: readonly Workspace[] }

/** As pages read it. */
export type WorkspaceState = { readonly status: 'ready' } & WorkspaceChoice
