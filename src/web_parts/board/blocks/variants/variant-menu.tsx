import { ChevronDown } from 'lucide-react'
import { useRef, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import type { A2uiVariantComponent } from '../../spec/planning/draw-plan'
import type { A2uiVariantOffer } from '../../spec/planning/honest-variants'
import { A2UI_VARIANT_COPY, A2UI_VARIANT_LABELS } from './variant-copy'

type A2uiVariantMenuProps = {
  readonly title: string
  readonly offer: A2uiVariantOffer
  /** A choice is kept with the board. */
  readonly persists: boolean
  readonly wide: boolean
  readonly onChoose: (component: A2uiVariantComponent) => void
}

/** Switches a card to another drawing that its data allows. */
export function A2uiVariantMenu({ title, offer, persists, wide, onChoose }: A2uiVariantMenuProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  const { options, dataEvaluated } = offer
  const isOffered = dataEvaluated && options.length > 1
  if (isOpen && !isOffered) setOpen(false)
  if (!isOffered) return null
  const current = options.find((option) => option.current)
  const label = current ? A2UI_VARIANT_LABELS[current.component] : A2UI_VARIANT_COPY.fallbackTrigger
  const name = `How ${title} is shown: ${label}`
  return (
    <div
      className={cx(
        'grid content-start justify-items-start gap-1',
        wide ? 'mt-2 border-divider border-t pt-1' : 'mt-1',
      )}
    >
      <FoundationButton
        ref={trigger}
        size="sm"
        aria-label={name}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        {label}
        <ChevronDown aria-hidden size={12} strokeWidth={1.5} />
      </FoundationButton>
      {!persists && <p className="text-muted type-caption">{A2UI_VARIANT_COPY.viewOnly}</p>}
      <Menu
        open={isOpen}
        anchorRef={trigger}
        align="start"
        ariaLabel={name}
        touchTargets
        onClose={() => setOpen(false)}
      >
        {options.map((option) => (
          <MenuItem
            key={option.component}
            role="menuitemradio"
            checked={option.current}
            showLeadingCheck
            trailing={
              option.recommended && (
                <span className="rounded-full px-2 py-0.5 tone-green type-caption">
                  {A2UI_VARIANT_COPY.recommended}
                </span>
              )
            }
            onSelect={() => onChoose(option.component)}
          >
            <span className="grid whitespace-normal">
              {A2UI_VARIANT_LABELS[option.component]}
              {[option.surfaceNote, option.oneWayNote].map(
                (note) =>
                  note && (
                    <span key={note} className="text-muted type-caption">
                      {note}
                    </span>
                  ),
              )}
            </span>
          </MenuItem>
        ))}
      </Menu>
    </div>
  )
}
