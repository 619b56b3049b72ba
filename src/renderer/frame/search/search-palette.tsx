import { useEffect, useEffectEvent, useId, useRef } from 'react'
import type { AreaId } from '../../shared/navigation/areas'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { PaletteBody } from './palette-body'
import { useSearchPalette } from './search-palette-provider'

/** The dialog for jumping to an area by name. */
export function SearchPalette({ onGoTo }: { onGoTo: (area: AreaId) => void }) {
  const { isOpen, close, dialogRef } = useSearchPalette()
  const titleId = useId()
  const chosen = useRef<AreaId | null>(null)

  const goToChosen = useEffectEvent(() => {
    const area = chosen.current
    chosen.current = null
    if (area) onGoTo(area)
  })
  // Navigate only after the dialog has restored the focus: the leave guard marks the focused control as busy.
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
