/*
 * Creates the save queue once, on the first render, and returns that same object on every later
 * one. The queue gets small functions in place of the values themselves.
 */
import { useState } from 'react'
import { useLatest } from '../../../../renderer/shared/use-latest'
import { useToast } from '../../../kit/overlays/toasts'
import { useBoardFetch } from '../../contract/board-fetch'
import { useA2uiLeadershipBoardEdits } from '../board-edits-context'
import { createOverrideSaves, type OverrideSaves, type SavesHost } from './create-override-saves'

type Host = Pick<SavesHost, 'store' | 'editing' | 'update' | 'onSave' | 'onStored'>

/** The queue of one board. It outlives the board's screen until its last save has settled. */
export function useOverrideSaves(host: Host): OverrideSaves {
  const { showToast } = useToast()
  const latest = useLatest({ ...host, send: useBoardFetch(), edits: useA2uiLeadershipBoardEdits() })
  // Each function reads `latest.current` when it is called, so a save that settles after several
  // renders still reaches the newest store and callbacks. Passing `host.store` directly would tie
  // the queue to the first render.
  const [saves] = useState(() =>
    createOverrideSaves({
      store: () => latest.current.store(),
      editing: () => latest.current.editing(),
      update: (transition) => latest.current.update(transition),
      send: (address, init) => latest.current.send(address, init),
      edits: () => latest.current.edits,
      now: Date.now,
      showError: (message) => showToast({ message, tone: 'error' }),
      onSave: () => latest.current.onSave(),
      onStored: (month) => latest.current.onStored(month),
    }),
  )
  return saves
}
