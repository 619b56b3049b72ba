/*
 * Lists a kit's logo files and lets a person with manage rights change which version of the logo a
 * file is recorded as. A pick in a row's menu goes through `useKeyedWrites`, keyed by the file's
 * `sourceId`, to `onChooseVariant`, and the busy flag and failure text come back into that same
 * row. The version on display is read from the `logos` prop, so a saved choice shows when the
 * parent passes a changed list.
 */
import { useRef, useState } from 'react'
import { FormError } from '../../../../renderer/shared/fields/form-error'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import { BRAND_KIT_DECK_COLOR_DENIED_REASON, BRAND_KIT_PREFERENCES_BUSY_REASON } from '../brand-kit-copy'
import { BRAND_KIT_LOGO_VARIANT_ORDER, type BrandKitLogo } from '../record/brand-kit-facts'
import { useKeyedWrites } from '../use-keyed-writes'
import { ActionRow, Group, ROWS_CLASS } from './view-parts'

const BRAND_KIT_LOGOS_HEADING = 'Logos'
/**
 * Looked up both by a file's own variant and by the entries of `BRAND_KIT_LOGO_VARIANT_ORDER`, so
 * a new variant needs a label here as well as a place in that order.
 */
const BRAND_KIT_LOGO_VARIANT_LABEL = { light: 'Light logo', dark: 'Dark logo', mark: 'Mark', wordmark: 'Wordmark' }
const BRAND_KIT_LOGO_VARIANT_CHANGE_LABEL = 'Change'
const BRAND_KIT_LOGO_VARIANT_MENU_LABEL = 'Logo version'

type Props = {
  readonly logos: readonly BrandKitLogo[]
  readonly canManage: boolean
  readonly onChooseVariant: (sourceId: string, variant: BrandKitLogo['variant']) => Promise<string | null>
}

/** The logo files, and which version of the logo each one holds. */
export function BrandKitLogos({ logos, canManage, onChooseVariant }: Props) {
  // Called before the empty check, because React needs the same hooks to run in every render,
  // whether or not there are logos.
  const writes = useKeyedWrites()
  if (logos.length === 0) return null
  return (
    <Group id="cortex-brand-kit-logos-heading" heading={BRAND_KIT_LOGOS_HEADING}>
      <ul className={ROWS_CLASS}>
        {logos.map((logo) => (
          <BrandKitLogoRow
            key={logo.sourceId}
            {...{ logo, canManage }}
            {...writes.stateOf(logo.sourceId)}
            onChoose={(variant) => writes.run(logo.sourceId, () => onChooseVariant(logo.sourceId, variant))}
          />
        ))}
      </ul>
    </Group>
  )
}

type RowProps = {
  readonly logo: BrandKitLogo
  readonly canManage: boolean
  readonly busy: boolean
  readonly errorMessage: string | null
  readonly onChoose: (variant: BrandKitLogo['variant']) => void
}

function BrandKitLogoRow({ logo, canManage, busy, errorMessage, onChoose }: RowProps) {
  const [isOpen, setIsOpen] = useState(false)
  const buttonRef = useRef<HTMLButtonElement>(null)
  // Yields to a missing right: with `canManage` false the button gives the denied reason even
  // while a write is running.
  const busyReason = busy ? BRAND_KIT_PREFERENCES_BUSY_REASON : null
  // Picking the version the file already has sends no write. For a file recorded as `dark`, the
  // `dark` item does nothing, while the `mark` item calls `onChoose('mark')`.
  const actions = (
    <>
      <span className="me-2 text-secondary">{BRAND_KIT_LOGO_VARIANT_LABEL[logo.variant]}</span>
      <FoundationButton
        ref={buttonRef}
        size="sm"
        aria-label={`${BRAND_KIT_LOGO_VARIANT_CHANGE_LABEL}: ${logo.fileName}`}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        disabledReason={canManage ? busyReason : BRAND_KIT_DECK_COLOR_DENIED_REASON}
        onClick={() => setIsOpen(!isOpen)}
      >
        {BRAND_KIT_LOGO_VARIANT_CHANGE_LABEL}
      </FoundationButton>
      <Menu
        touchTargets
        hugContent="narrow"
        anchorRef={buttonRef}
        open={isOpen}
        ariaLabel={`${BRAND_KIT_LOGO_VARIANT_MENU_LABEL}: ${logo.fileName}`}
        onClose={() => setIsOpen(false)}
      >
        {BRAND_KIT_LOGO_VARIANT_ORDER.map((variant) => (
          <MenuItem
            key={variant}
            role="menuitemradio"
            showLeadingCheck
            checked={variant === logo.variant}
            onSelect={() => variant !== logo.variant && onChoose(variant)}
          >
            {BRAND_KIT_LOGO_VARIANT_LABEL[variant]}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
  return (
    <ActionRow busy={busy} actions={actions}>
      <p data-tip-cut className="truncate">
        {logo.fileName}
      </p>
      {errorMessage && <FormError>{errorMessage}</FormError>}
    </ActionRow>
  )
}
