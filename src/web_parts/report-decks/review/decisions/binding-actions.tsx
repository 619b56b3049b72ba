import { BindAllActions } from './bind-all-actions'
import { SpotActions } from './spot-actions'
import type { BindingActionsProps } from './use-binding-decision'

/** What a person can decide about a find or a spot. The page of the review says the rest through `ReviewContext`. */
export function BindingActions(props: BindingActionsProps) {
  const { spotCount = 1 } = props
  return spotCount >= 2 ? <BindAllActions {...props} spotCount={spotCount} /> : <SpotActions {...props} />
}
