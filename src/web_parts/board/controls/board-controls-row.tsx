import type { A2uiControlValue, A2uiControlValues } from '../contract/control-values'
import type { DeclaredControls } from '../contract/declared-controls'
import type { ResolvedControls } from '../contract/resolved-controls'
import type { A2uiSurfaceSpec } from '../contract/surface-spec'

export type BoardControls = {
  readonly declared: DeclaredControls
  readonly resolved: ResolvedControls | undefined
  readonly values: A2uiControlValues
  readonly canEdit: boolean
  readonly disabledReason: string
  /** The changes of the controls. `null` shows none. */
  readonly history: null
  readonly onChange: (key: string, value: A2uiControlValue) => void
  readonly showsStoreScope: boolean
}

/** A board's pickers, with what it was drawn for. */
// Not built yet.
export function A2uiBoardControlsRow(_props: { readonly controls: BoardControls }) {
  return null
}

/** Whether the controls say which store a board shows. */
// Not built yet.
export function a2uiBoardShowsStoreScope(_spec: A2uiSurfaceSpec): boolean {
  return false
}
