import { useEffect, useEffectEvent, useId, useRef } from 'react'
import type { AreaId } from '../../shared/navigation/areas'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { PaletteBody } from './palette-body'
import { useSearchPalette } from './search-palette-provider'

/** A few letters, and the person is where they want to be. */
export function SearchPalette({ onGoTo }: { onGoTo: (area: AreaId) => void }) {
  const { isOpen, close, dialogRef } = useSearchPalette()
  const titleId = useId()
  const chosen = useRef<AreaId | null>(null)

  const goToChosen = useEffectEvent(() => {
    const area = chosen.current
    chosen.current = null
    if (area) onGoTo(area)
  })
  // Only once the dialog has closed and given the focus back: the move may hold on to the pressed control.
  useEffect(() => {
    if (!isOpen) goToChosen()
  }, [isOpen])

  return (
    <ModalDialog
      dialogRef={dialogRef}
      open={isOpen}
      labelledBy={titleId}
      placement="top"
      closeOnBackdrop
      onRequestClose={close}
    >
      <PaletteBody
        titleId={titleId}
        onClose={close}
        onChoose={(area) => {
          chosen.current = area
          close()
        }}
      />
    </ModalDialog>
  )
}
