/*
 * Shows the emoji picker for one space and saves the choice. The picker is loaded when it is first
 * needed; if it can't be loaded or breaks, the boundary closes it and reports that through the
 * same onChanged that carries the outcome of a save.
 */
import { useEffectEvent, useMemo } from 'react'
import { errorName } from '../../../bridge/error-name'
import type { TreeSpace } from '../../../bridge/tasks/space-tree'
import { ICON_PICKER_COPY } from '../../../web_parts/kit/icons/icon-picker-copy'
import { ErrorBoundary } from '../../shared/layout/error-boundary'
import { lazyComponent } from '../../shared/layout/lazy-component'
import { beginUndoableChange } from '../../shared/undo-offers'
import { showsEmoji } from '../structure/place-marks'
import { structureDone } from '../structure/structure-copy'
import { structureFailure, structureThrew } from '../structure/use-structure-run'

const WebSpaceIcon = lazyComponent(
  async () => (await import('../../../web_parts/tasks/icons/web-space-icon')).WebSpaceIcon,
)

type SpaceIconProps = {
  readonly space: TreeSpace
  /** Its row. */
  readonly anchor: HTMLElement | null
  /** Gets the note of what was done, or of what failed. */
  readonly onChanged: (note: string) => void
  readonly onClose: () => void
}

/** Picks an emoji for a space, or gives it back its letter. */
export function SpaceIcon({ space: { id, letter }, anchor, onChanged, onClose }: SpaceIconProps) {
  // The picker takes a ref, and the memo keeps it the same object until the anchor changes.
  const anchorRef = useMemo(() => ({ current: anchor }), [anchor])
  // The letter field holds either an emoji or a plain letter, so this tells which of the two the
  // space has now.
  const hasEmoji = showsEmoji(letter)
  const fail = useEffectEvent(() => {
    onClose()
    onChanged(ICON_PICKER_COPY.loadFailed)
  })

  async function choose(icon: string | null) {
    // Closes at once instead of waiting for the server. The note follows later, when this
    // component may already be gone.
    onClose()
    // Choosing what is already there sends nothing: the same emoji again, or null for a space that
    // shows a plain letter.
    if (icon === (hasEmoji ? letter : null)) return
    onChanged(await saveSpaceIcon(id, icon))
  }
  return (
    <ErrorBoundary
      fallback={() => null}
      onError={(error) => {
        console.error('tasks.space_icon_picker_failed', { error: errorName(error) })
        fail()
      }}
    >
      <WebSpaceIcon
        anchorRef={anchorRef}
        hasEmoji={hasEmoji}
        onChoose={(icon) => void choose(icon)}
        onClose={onClose}
      />
    </ErrorBoundary>
  )
}

/** Answers the note to show. */
async function saveSpaceIcon(spaceId: string, icon: string | null): Promise<string> {
  beginUndoableChange()
  // The catch turns a rejected call into an answer that structureFailure can word, so a failure
  // also ends in a note.
  const answer = await vemra.tasks.setSpaceIcon(spaceId, icon).catch(structureThrew('tasks.space_icon_failed'))
  return answer?.status === 'ok' ? structureDone.icon(icon !== null) : structureFailure(answer, 'Space', 'icon')
}
