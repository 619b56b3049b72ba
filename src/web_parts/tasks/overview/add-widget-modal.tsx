/*
 * Offers the kinds of card in a dialog, a button for each entry of a fixed table, and reports the
 * picked type through `onPick`. It keeps no state: the caller owns `open`, and has to set it to
 * false itself after a pick, since `onClose` isn't called for one.
 */
import { ChartNoAxesColumn, Gauge, List, type LucideIcon } from 'lucide-react'
import type { OverviewCardType } from '../../../bridge/tasks/task-pages'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { Modal, ModalBody, ModalHeader } from '../../kit/overlays/modal'
import { OVERVIEW_COPY } from './overview-copy'

type CardChoice = {
  readonly type: OverviewCardType
  readonly icon: LucideIcon
  readonly label: string
  readonly hint: string
}

/**
 * The order here is the order on screen, and the first entry takes the focus. `type` is also the
 * React key, so a type may stand here once. The compiler doesn't ask for completeness: a type
 * added to `OverviewCardType` can't be picked until it has an entry.
 */
const CARD_CHOICES: readonly CardChoice[] = [
  { type: 'at_a_glance', icon: Gauge, label: OVERVIEW_COPY.glance, hint: 'How many tasks are open, late or done' },
  { type: 'lists', icon: List, label: OVERVIEW_COPY.lists, hint: 'Each List with its progress, dates and owner' },
  { type: 'workload', icon: ChartNoAxesColumn, label: OVERVIEW_COPY.workload, hint: 'A bar for each status' },
]

/** The dialog's content mounts after it has opened. */
const FIRST = { autoFocus: true }

type AddWidgetModalProps = {
  readonly open: boolean
  readonly onClose: () => void
  readonly onPick: (type: OverviewCardType) => void
}

export function AddWidgetModal({ open, onClose, onPick }: AddWidgetModalProps) {
  return (
    <Modal open={open} onClose={onClose} size="sm">
      <ModalHeader title={OVERVIEW_COPY.addCardTitle} />
      <ModalBody className="grid grid-cols-2 gap-3">
        {CARD_CHOICES.map(({ type, icon, label, hint }, index) => (
          <button
            key={type}
            type="button"
            {...(index === 0 && FIRST)}
            onClick={() => onPick(type)}
            className="grid content-start justify-items-start gap-1 rounded-card border border-border p-3 text-left hover:border-edge hover:bg-hover"
          >
            <StripIcon icon={icon} size={16} className="text-secondary" />
            <span className="mt-1 type-strong">{label}</span>
            <span className="text-secondary type-caption">{hint}</span>
          </button>
        ))}
      </ModalBody>
    </Modal>
  )
}
