import { useEffect, useRef } from 'react'
import { withSubject } from '../../../renderer/shared/navigation/late-notes'
import { useKeptPages } from '../../../renderer/shared/reads/kept-pages'
import { useHeldText } from '../../../renderer/shared/unsent/held-texts'
import { useToast } from '../../kit/overlays/toasts'
import type { WrittenRule } from '../builder/use-automation-builder'
import type { AutomationLocation, AutomationRule } from '../recipe/recipe'
import { locationKey } from './destinations'

const KEPT = "The automation that you were writing isn't saved. Open Automate there to go on."

/** A builder whose rule isn't saved, or not as it stands there. */
type UnsavedRule = {
  readonly location: AutomationLocation
  readonly locationName: string
  /** Null for a new one. */
  readonly rule: AutomationRule | null
  readonly written: WrittenRule
}

/**
 * The rule that is being written in each place, until it is saved or discarded. A builder can go without either: the
 * workspace may be changed in another window. Then it opens again with the automations of its place.
 */
export function useUnsavedRules() {
  const store = useKeptPages()?.of(createUnsavedRules)
  useHeldText(store?.holdsText)
  const { showToast } = useToast()
  const open = useRef<UnsavedRule | null>(null)
  useEffect(
    () => () => {
      const left = open.current
      if (left && !left.written.isSaving) showToast({ message: withSubject(KEPT, left.locationName) })
    },
    [showToast],
  )
  return {
    find: (location: AutomationLocation) => store?.find(location),
    keep(unsaved: UnsavedRule) {
      store?.keep(unsaved)
      open.current = store ? unsaved : null
    },
    drop(location: AutomationLocation) {
      store?.drop(location)
      open.current = null
    },
  }
}

function createUnsavedRules() {
  const rules = new Map<string, UnsavedRule>()
  return {
    /** Nothing while it is being saved: it would be offered to be saved a second time. */
    find(location: AutomationLocation) {
      const unsaved = rules.get(locationKey(location))
      return unsaved?.written.isSaving ? undefined : unsaved
    },
    keep: (unsaved: UnsavedRule) => void rules.set(locationKey(unsaved.location), unsaved),
    drop: (location: AutomationLocation) => void rules.delete(locationKey(location)),
    holdsText: () => rules.size > 0,
    /** Nothing is dropped: a place belongs to one workspace, and its rule waits until the person is back there. */
    keepOnly() {},
  }
}
