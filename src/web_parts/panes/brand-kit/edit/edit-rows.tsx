/*
 * Provides the rows of the edit form, for colors, fonts and deck devices, and the select and
 * remove button that they use. Rows are controlled: the draft comes in, and a partial change, a
 * removal or a toggled id goes out to the parent. What they keep themselves is only whether a
 * popover or menu is open. The font row also works out which typefaces to offer and whether to say
 * that decks use another one.
 */
import { useMemo, useRef, useState } from 'react'
import { Button } from '../../../../renderer/shared/controls/button'
import { cx } from '../../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../../renderer/shared/fields/field-class'
import { CallIcon } from '../../../../renderer/shared/icons/call-icon'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { Popover } from '../../../kit/overlays/anchored-popover'
import { Menu, MenuItem } from '../../../kit/overlays/menu'
import { BRAND_KIT_COLOR_ROLE_LABEL, BRAND_KIT_DEVICES_HEADING, BRAND_KIT_FONT_ROLE_LABEL } from '../brand-kit-copy'
import { BRAND_KIT_COLOR_ROLES, type DeckDevice } from '../record/brand-kit-facts'
import { resolveGoogleFont } from '../record/resolve-google-font'
import { ActionRow, Group, keyed, ROWS_CLASS } from '../views/view-parts'
import { ColorPicker } from './color-picker'
import type { ColorDraft, FontDraft } from './facts-draft'

const BRAND_KIT_EDIT_ROLE_LABEL = 'Role'
const BRAND_KIT_EDIT_FONT_NAME_LABEL = 'Typeface'
const BRAND_KIT_EDIT_TYPEFACE_PLACEHOLDER = 'Choose a typeface'
const BRAND_KIT_EDIT_REMOVE_COLOR_LABEL = 'Remove color'
const BRAND_KIT_EDIT_REMOVE_FONT_LABEL = 'Remove font'
const BRAND_KIT_EDIT_DEVICE_REMOVED = 'Removed when you save'
const BRAND_KIT_EDIT_REMOVE_DEVICE_LABEL = 'Remove'
const BRAND_KIT_EDIT_UNDO_REMOVE_DEVICE_LABEL = 'Undo'
/**
 * A new row has an empty `hex`, which is read out as "none yet".
 */
const brandKitEditSwatchLabel = (role: string, hex: string) => `${role} colour: ${hex || 'none yet'}`
const brandKitEditPickerLabel = (role: string) => `Pick the ${role.toLowerCase()} colour`
const brandKitEditRemoveDeviceLabel = (sentence: string) => `Remove: ${sentence}`
const brandKitEditUndoRemoveDeviceLabel = (sentence: string) => `Undo removing: ${sentence}`
const brandKitFontWillBeDrawnIn = (family: string) => `Decks will be drawn in ${family}.`

// biome-ignore format: a list
const BRAND_KIT_EDIT_TYPEFACES = [
  'Inter', 'Roboto', 'Open Sans', 'Lato', 'Montserrat', 'DM Sans', 'Arial', 'Calibri', 'Lora', 'Playfair Display', 'Georgia',
]
const COLOR_ROLE_OPTIONS = BRAND_KIT_COLOR_ROLES.map((value) => ({ value, label: BRAND_KIT_COLOR_ROLE_LABEL[value] }))
const FONT_ROLE_OPTIONS = (['display', 'body'] as const).map((value) => ({
  value,
  label: BRAND_KIT_FONT_ROLE_LABEL[value],
}))

/**
 * `onChange` takes only the fields that changed; the list merges them into the row, so its key and
 * seeded value stay.
 */
export type RowProps<Draft> = {
  readonly draft: Draft
  readonly onChange: (patch: Partial<Draft>) => void
  readonly onRemove: () => void
}

/**
 * Each pick goes straight into the draft, so closing the popover has nothing to confirm or revert.
 * Opening and closing it without a pick leaves an empty `hex` empty, whatever color the picker
 * shows at the start.
 */
export function BrandKitEditColorRow({ draft: { role, hex }, onChange, onRemove }: RowProps<ColorDraft>) {
  const [isOpen, setIsOpen] = useState(false)
  const swatchRef = useRef<HTMLButtonElement>(null)
  // Lets the popover put the focus on the square when it is ready, so that the arrow keys work at
  // once.
  const squareRef = useRef<HTMLDivElement>(null)
  const roleLabel = BRAND_KIT_COLOR_ROLE_LABEL[role]
  return (
    <li className="flex items-center gap-2">
      <button
        ref={swatchRef}
        type="button"
        aria-label={brandKitEditSwatchLabel(roleLabel, hex)}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        style={{ backgroundColor: hex }}
        className={cx(
          'size-7 shrink-0 rounded-control border border-edge any-pointer-coarse:size-11',
          !hex && 'border-dashed',
        )}
      />
      <Popover
        anchorRef={swatchRef}
        open={isOpen}
        ariaLabel={brandKitEditPickerLabel(roleLabel)}
        onReady={() => squareRef.current?.focus()}
        onClose={() => setIsOpen(false)}
        className="w-56"
      >
        <ColorPicker value={hex} squareRef={squareRef} onChange={(picked) => onChange({ hex: picked })} />
      </Popover>
      <span className="w-18 shrink-0 text-secondary tabular-nums">{hex}</span>
      <BrandKitEditSelect
        name={BRAND_KIT_EDIT_ROLE_LABEL}
        value={role}
        options={COLOR_ROLE_OPTIONS}
        onChange={(chosen) => onChange({ role: chosen })}
        className="flex-1"
      />
      <RemoveRowButton label={`${BRAND_KIT_EDIT_REMOVE_COLOR_LABEL}: ${roleLabel} ${hex}`} onRemove={onRemove} />
    </li>
  )
}

export function BrandKitEditFontRow({ draft: { role, requested, seeded }, onChange, onRemove }: RowProps<FontDraft>) {
  // A blank name isn't resolved, so a new row has no font and shows no note. The memo saves
  // resolving again when only the role changes.
  const picked = useMemo(() => (requested.trim() ? resolveGoogleFont(requested) : null), [requested])
  // While the name is the one from the record, the recorded result is used rather than a fresh
  // one. Going to another typeface and back therefore restores the original note.
  const font = seeded?.requested === requested ? seeded : picked
  const options = typefaceOptions(requested, seeded?.requested)
  // The select compares values exactly, so the name is first mapped to the spelling in the list:
  // `inter` selects `Inter`. With no match the empty value leaves the placeholder showing.
  const selectedTypeface =
    options.find(({ value }) => foldTypefaceName(value) === foldTypefaceName(requested))?.value ?? ''
  // The note appears only when `isGoogleFont` is exactly `false`. Neither a missing font nor an
  // undefined flag brings it up.
  return (
    <li>
      <div className="flex items-center gap-2">
        <BrandKitEditSelect
          name={BRAND_KIT_EDIT_ROLE_LABEL}
          value={role}
          options={FONT_ROLE_OPTIONS}
          onChange={(chosen) => onChange({ role: chosen })}
          className="w-28"
        />
        <BrandKitEditSelect
          name={BRAND_KIT_EDIT_FONT_NAME_LABEL}
          placeholder={BRAND_KIT_EDIT_TYPEFACE_PLACEHOLDER}
          value={selectedTypeface}
          options={options}
          onChange={(chosen) => onChange({ requested: chosen })}
          className="flex-1"
        />
        <RemoveRowButton label={`${BRAND_KIT_EDIT_REMOVE_FONT_LABEL}: ${requested}`} onRemove={onRemove} />
      </div>
      {font?.isGoogleFont === false && (
        <p className="mt-1 text-muted type-caption">{brandKitFontWillBeDrawnIn(font.resolved)}</p>
      )}
    </li>
  )
}

/**
 * Used on both sides of each comparison, so that case and outer spaces don't make two typefaces
 * out of one.
 */
const foldTypefaceName = (name: string) => name.trim().toLowerCase()

/** A typeface that the brand's files named stays choosable, also when the list lacks it. */
function typefaceOptions(current: string, seeded = '') {
  // A copy, because the pushes below would otherwise add to the shared list for all rows.
  const names = [...BRAND_KIT_EDIT_TYPEFACES]
  for (const name of [seeded, current]) {
    // Checked against the names gathered so far, so a current name equal to the seeded one isn't
    // added twice. With `Foo Sans` seeded and `Inter` current, only `Foo Sans` is appended. Empty
    // names are skipped.
    if (name && !names.map(foldTypefaceName).includes(foldTypefaceName(name))) names.push(name)
  }
  return names.map((name) => ({ value: name, label: name }))
}

type DeviceRowsProps = {
  readonly devices: readonly DeckDevice[]
  readonly removedIds: readonly string[]
  readonly onToggle: (id: string) => void
}

/**
 * Lists all devices of the facts, including those marked for removal, so that each mark can be
 * undone until the save.
 */
export function BrandKitEditDeviceRows({ devices, removedIds, onToggle }: DeviceRowsProps) {
  // Leaves out the heading as well when there are no devices.
  if (devices.length === 0) return null
  return (
    <Group id="cortex-brand-kit-edit-devices-heading" heading={BRAND_KIT_DEVICES_HEADING}>
      <ul data-testid="cortex-brand-kit-edit-devices" className={ROWS_CLASS}>
        {keyed(devices).map(({ key, item: { id, sentence } }) => {
          // The mark goes by `id`, so devices that shared one would be struck through together.
          const isRemoved = removedIds.includes(id)
          // The visible button text is the same in each row, so the label adds the sentence to
          // tell the buttons apart.
          const label = isRemoved
            ? brandKitEditUndoRemoveDeviceLabel(sentence)
            : brandKitEditRemoveDeviceLabel(sentence)
          const toggle = (
            <FoundationButton size="sm" aria-label={label} onClick={() => onToggle(id)}>
              {isRemoved ? BRAND_KIT_EDIT_UNDO_REMOVE_DEVICE_LABEL : BRAND_KIT_EDIT_REMOVE_DEVICE_LABEL}
            </FoundationButton>
          )
          return (
            <ActionRow key={key} actions={toggle}>
              <p className={cx(isRemoved && 'text-muted line-through')}>{sentence}</p>
              {isRemoved && <p className="text-muted type-caption">{BRAND_KIT_EDIT_DEVICE_REMOVED}</p>}
            </ActionRow>
          )
        })}
      </ul>
    </Group>
  )
}

type SelectProps<Value> = {
  readonly name: string
  /**
   * May match none of the options, as the empty string does for a font that isn't chosen yet.
   */
  readonly value: Value
  readonly options: readonly { readonly value: Value; readonly label: string }[]
  readonly placeholder?: string
  readonly onChange: (value: Value) => void
  readonly className?: string
}

/**
 * A button with a menu in place of a native select. `Value` is inferred from the options, so a
 * role select hands back a role and not just a string.
 */
function BrandKitEditSelect<Value extends string>({
  name,
  value,
  options,
  placeholder = '',
  onChange,
  className,
}: SelectProps<Value>) {
  const [isOpen, setIsOpen] = useState(false)
  const buttonRef = useRef<HTMLButtonElement>(null)
  // Undefined if no option has this value; the placeholder then stands in, muted, and is also read
  // out in the button's label.
  const label = options.find((option) => option.value === value)?.label
  // Choosing an item only reports its value. The open state changes through the menu's `onClose`
  // or another click on the button.
  return (
    <>
      <button
        ref={buttonRef}
        type="button"
        aria-label={`${name}: ${label ?? placeholder}`}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className={cx(FIELD_CLASS, 'flex h-8 min-w-0 items-center justify-between gap-2', className)}
      >
        <span className={cx('truncate', !label && 'text-muted')}>{label ?? placeholder}</span>
        <CallIcon name="chevronDown" className="size-4 shrink-0 text-muted" />
      </button>
      <Menu hugContent="narrow" anchorRef={buttonRef} open={isOpen} ariaLabel={name} onClose={() => setIsOpen(false)}>
        {options.map((option) => (
          <MenuItem
            key={option.value}
            role="menuitemradio"
            showLeadingCheck
            checkSide="end"
            checked={option.value === value}
            onSelect={() => onChange(option.value)}
          >
            {option.label}
          </MenuItem>
        ))}
      </Menu>
    </>
  )
}

/**
 * Trimmed because the label may end in an empty value: a new font row passes `Remove font: ` with
 * nothing after the space.
 */
function RemoveRowButton({ label, onRemove }: { readonly label: string; readonly onRemove: () => void }) {
  return (
    <Button variant="quiet" size="icon-small" aria-label={label.trim()} onClick={onRemove}>
      <CallIcon name="x" className="size-4" />
    </Button>
  )
}
