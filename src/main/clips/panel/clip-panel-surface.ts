import type { Log } from '../../backend/logger'
import { surfaceChoice } from '../../backend/surface-choice'
import type { PanelSurface } from './create-clip-panel'

type Deps = {
  /** Null without a native notch helper. */
  readonly native: PanelSurface | null
  readonly nativeFailed: () => boolean
  readonly onNativeFailed: (listener: () => void) => void
  readonly window: PanelSurface
  readonly assistiveTech: () => boolean
  readonly onAssistiveTechChanged: (listener: () => void) => void
  readonly log: Log
}

/** The notch while its helper works and no screen reader runs, otherwise the window. A shown panel moves along. */
export function clipPanelSurface(deps: Deps): PanelSurface {
  const { native, nativeFailed, window, assistiveTech, log } = deps
  let showing: { readonly focus: boolean } | null = null

  function reasonOfChoice() {
    if (!native) return 'no-helper'
    if (nativeFailed()) return 'helper-failed'
    return assistiveTech() ? 'assistive-tech' : 'notch'
  }
  const nameOf = (surface: PanelSurface) => (surface === native ? 'native' : 'window')

  const choice = surfaceChoice({
    wanted: () => (native && reasonOfChoice() === 'notch' ? native : window),
    onSwitch(left, next, reason) {
      log.info('clips.panel_switched', { to: nameOf(next), reason, shown: showing !== null })
      if (!showing) return
      left.hide()
      if (reason !== 'show') next.show(showing)
    },
  })
  deps.onNativeFailed(() => choice.lookAgain('failed'))
  deps.onAssistiveTechChanged(() => choice.lookAgain('assistive-tech'))

  return {
    show(asked) {
      const hasMoved = choice.lookAgain('show')
      if (!showing) log.info('clips.panel_shown', { surface: nameOf(choice.current()), reason: reasonOfChoice() })
      showing = { focus: asked.focus || showing?.focus === true }
      choice.current().show(hasMoved ? showing : asked)
    },
    hide() {
      showing = null
      choice.current().hide()
    },
    isShown: () => choice.current().isShown(),
    // Always the window's: its page lives on while the notch has the panel, and won't report that size again.
    resize: window.resize,
  }
}
