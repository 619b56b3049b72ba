import { useRef, useState } from 'react'
import { errorName } from '../../../bridge/error-name'
import { withSubject } from '../../../renderer/shared/navigation/late-notes'
import { beginUndoableChange } from '../../../renderer/shared/undo-offers'
import { beginWork } from '../../../renderer/shared/unsent/begin-work'
import { createTurns } from '../../../renderer/shared/unsent/create-turns'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { useLatest } from '../../../renderer/shared/use-latest'
import { NOT_KNOWN, unanswered } from '../../../renderer/shared/writes/settle'
import { ICON_PICKER_COPY } from '../../kit/icons/icon-picker-copy'
import { useToast } from '../../kit/overlays/toasts'

type ListIconInput = {
  readonly listId: string
  readonly listName: string
  readonly stored: string | null
  /** After each icon that was saved, or may have been. */
  readonly onSaved: () => void
}

/** A list's icon, which shows a choice at once. The choices are saved one after another, in their order. */
export function useListIcon({ listId, listName, stored, onSaved }: ListIconInput) {
  const [picked, setPicked] = useState<{ readonly icon: string | null } | null>(null)
  /** The icon that was saved last. Null when only `stored` tells. */
  const accepted = useRef<{ readonly icon: string | null } | null>(null)
  const newest = useRef(0)
  const [inTurn] = useState(createTurns)
  const latestOnSaved = useLatest(onSaved)
  const isMounted = useIsMounted()
  const { showToast } = useToast()

  /** Resolves with whether it was saved. */
  function saveIcon(icon: string | null, quiet = false): Promise<boolean> {
    beginUndoableChange()
    const begun = beginWork()
    newest.current += 1
    const own = newest.current
    setPicked({ icon })
    return inTurn(listId, async () => {
      if (begun.isOver()) return false
      const answer = await setListIcon(listId, icon, begun.workspaceId)
      if (answer?.status === 'ok') {
        accepted.current = { icon }
        latestOnSaved.current()
        return true
      }
      if (own !== newest.current || begun.isOver()) return false
      const isUnknown = !answer || unanswered(answer)
      if (isUnknown) {
        accepted.current = null
        latestOnSaved.current() // The read that follows shows what became of it.
      }
      setPicked(accepted.current)
      const message = isUnknown ? NOT_KNOWN : ICON_PICKER_COPY.saveFailed
      if (!quiet) showToast({ message: isMounted.current ? message : withSubject(message, listName), tone: 'error' })
      return false
    })
  }
  return { icon: picked ? picked.icon : stored, saveIcon }
}

/** Null for an answer that can't be read. */
function setListIcon(listId: string, icon: string | null, workspaceId: string) {
  return vemra.tasks.setListIcon(listId, icon, workspaceId).catch((error: unknown) => {
    console.error('tasks.list_icon_failed', { error: errorName(error) })
    return null
  })
}
