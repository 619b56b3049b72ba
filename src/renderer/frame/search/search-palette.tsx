import { useEffect, useEffectEvent, useId, useRef } from 'react'
import type { ChatThreadRow } from '../../../bridge/chat/chat-thread'
import { typeAhead } from '../../shared/focus/type-ahead'
import type { AreaId } from '../../shared/navigation/areas'
import { ModalDialog } from '../../shared/overlays/modal-dialog'
import { isTypingTarget } from '../../shared/undo-key'
import { PaletteBody } from './palette-body'
import { useSearchPalette } from './search-palette-provider'
import type { SearchResult } from './search-results'

type Props = { readonly onGoTo: (area: AreaId) => void; readonly onOpenChat: (thread: ChatThreadRow) => void }

/** The dialog for jumping to an area or a chat by name. */
export function SearchPalette({ onGoTo, onOpenChat }: Props) {
  const { isOpen, close, dialogRef } = useSearchPalette()
  const titleId = useId()
  const chosen = useRef<SearchResult | null>(null)

  const goToChosen = useEffectEvent(() => {
    const row = chosen.current
    chosen.current = null
    const focused = document.activeElement
    // What is typed from now on is meant for the chosen chat, which may have to wait for a save.
    if (row?.kind === 'chat' && focused instanceof HTMLElement && isTypingTarget(focused)) focused.blur()
    if (row?.kind === 'area') onGoTo(row.area)
    if (row?.kind === 'chat') {
      typeAhead()
      onOpenChat(row.thread)
    }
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
        onChoose={(row) => {
          chosen.current = row
          close()
        }}
      />
    </ModalDialog>
  )
}
