/*
 * Shows the attribution model of a board's channels in a button and offers the others in a menu. A
 * pick is remembered along with the control that the board was drawn with, then sent to the board
 * through setControl. Until the board comes back with another control, the button names the picked
 * model and shows a spinner.
 */
import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationSpinner } from '../../../kit/controls/foundation-spinner'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import { useA2uiBoard } from '../../contract/board-context'
import type { TripleWhaleAttributionModelId } from '../../contract/control-values'
import type { AttributionModelChoice } from '../../controls/card-choices'
import { TRIPLE_WHALE_ATTRIBUTION_MODELS } from './channel-figures'

const ATTRIBUTION_MODEL_PICKER_COPY = {
  label: 'Model',
  menuLabel: 'Attribution model',
  busy: 'Loading the figures',
} as const

/** The model that was asked for, and the control that the board was drawn with then. */
type PendingPick = { readonly model: TripleWhaleAttributionModelId; readonly drawn: AttributionModelChoice['drawn'] }

/** Reads the channels again under another attribution model. On a board that is only read, a choice changes nothing. */
export function A2uiAttributionModelPicker({ choice }: { readonly choice: AttributionModelChoice }) {
  const { controlKey, shown, drawn } = choice
  const { setControl, requestedAttributionModel } = useA2uiBoard()
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const [pending, setPending] = useState<PendingPick | null>(null)
  // The pick counts as under way while the board still passes the same drawn object and still
  // requests that model. Either one changing ends the busy state, so pending never has to be
  // cleared. If the request never takes the picked value, the button stays on the drawn model.
  const isBusy = pending !== null && pending.drawn === drawn && pending.model === requestedAttributionModel
  // From linear to last_click, the button reads "Last click" while the figures load, then follows
  // the newly drawn control.
  const model = isBusy ? pending.model : drawn.model

  function pick(next: TripleWhaleAttributionModelId) {
    // Compares with the model on show, not the drawn one. During loading, a second pick of the
    // same model is ignored, but going back to the drawn one is still possible.
    if (next === model) return
    // Keeps the drawn object itself, since isBusy compares it by identity.
    setPending({ model: next, drawn })
    setControl(controlKey, { model: next })
  }

  return (
    <>
      <FoundationButton
        ref={trigger}
        size="sm"
        aria-haspopup="menu"
        aria-expanded={isOpen}
        aria-busy={isBusy || undefined}
        onClick={() => setOpen(!isOpen)}
      >
        <span className="text-muted">{ATTRIBUTION_MODEL_PICKER_COPY.label}</span>
        <span className="truncate">{TRIPLE_WHALE_ATTRIBUTION_MODELS[model]?.label ?? shown}</span>
        {isBusy ? (
          <FoundationSpinner size="sm" label={ATTRIBUTION_MODEL_PICKER_COPY.busy} />
        ) : (
          <ChevronDown aria-hidden size={14} strokeWidth={1.5} />
        )}
      </FoundationButton>
      <Menu
        open={isOpen}
        anchorRef={trigger}
        align="end"
        hugContent="default"
        ariaLabel={ATTRIBUTION_MODEL_PICKER_COPY.menuLabel}
        onClose={() => setOpen(false)}
      >
        <p aria-hidden className="px-3 py-1 text-muted type-caption">
          {ATTRIBUTION_MODEL_PICKER_COPY.menuLabel}
        </p>
        {drawn.choices.map((id) => (
          <MenuItem key={id} role="menuitemradio" checked={id === model} showLeadingCheck onSelect={() => pick(id)}>
            {TRIPLE_WHALE_ATTRIBUTION_MODELS[id].label}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}
