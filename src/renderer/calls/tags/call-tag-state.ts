import type { CallTagSummary } from '../../../bridge/calls/call-fields'

/** A call's tag and who set it: "person", or one of the app's own sources. */
export type CallTagState = { readonly tag: CallTagSummary | null; readonly source: string | null }

export const isTaggedByVemra = ({ tag, source }: CallTagState) => tag !== null && source !== null && source !== 'person'

/** Equal for states that look the same. */
export const callTagStateKey = (state: CallTagState) => `${state.tag?.id ?? ''} ${isTaggedByVemra(state)}`
