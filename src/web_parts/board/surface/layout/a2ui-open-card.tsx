/*
 * Lays a button over the corner of a card, which opens the same content in a large dialog. The
 * children are handed to two places, the board and the dialog's body, so each place has its own
 * copy of their React state.
 */
import { type ReactNode, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { SurroundingDialog } from '../../../../renderer/shared/overlays/overlay-layer'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { Modal, ModalBody, ModalHeader } from '../../../kit/overlays/modal'

const A2UI_OPEN_CARD_LABEL = 'Open'

type A2uiOpenCardProps = {
  readonly title: string
  /** The corner has a button for editing, too. */
  readonly editable: boolean
  readonly children: ReactNode
}

/** A card with a button that shows it large. */
export function A2uiOpenCard({ title, editable, children }: A2uiOpenCardProps) {
  const [isOpen, setOpen] = useState(false)
  // Held in state and not in a ref, because the dialog's surroundings need a second render: the
  // element is null in the first, and setting it brings the render that passes it on.
  const [card, setCard] = useState<HTMLElement | null>(null)
  return (
    <div ref={setCard} className="relative grid h-full min-w-0 grid-cols-[minmax(0,1fr)]">
      {children}
      <FoundationButton
        size="sm"
        aria-label={`${A2UI_OPEN_CARD_LABEL} ${title}`}
        aria-haspopup="dialog"
        onClick={() => setOpen(true)}
        className={cx('absolute! top-3 z-10', editable ? 'right-10' : 'right-3')}
      >
        {A2UI_OPEN_CARD_LABEL}
      </FoundationButton>
      {/* Inside the board, whose theme it has. */}
      <SurroundingDialog value={card}>
        <Modal open={isOpen} onClose={() => setOpen(false)} size="lg">
          <ModalHeader title={title} />
          <ModalBody>{children}</ModalBody>
        </Modal>
      </SurroundingDialog>
    </div>
  )
}
