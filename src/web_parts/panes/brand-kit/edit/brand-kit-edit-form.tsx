/*
 * Edits the colors, fonts and deck devices of a brand kit as a controlled form. The draft comes in
 * as a prop and each edit goes out through `onChange` as a whole new draft, so the form itself
 * holds only its saving state and error message. Submitting checks for unfinished rows, awaits
 * `onSave`, and then either shows the message it got or closes. Colors and fonts share one generic
 * list, which looks after keys, patches and focus.
 */
import { type ComponentType, type FormEvent, useRef, useState } from 'react'
import { FormError } from '../../../../renderer/shared/fields/form-error'
import { CortexIcon } from '../../../../renderer/shared/icons/cortex-icon'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { BRAND_KIT_COLORS_HEADING, BRAND_KIT_TYPOGRAPHY_HEADING } from '../brand-kit-copy'
import type { OpenForm } from '../brand-kit-work'
import { Group } from '../views/view-parts'
import { BrandKitEditColorRow, BrandKitEditDeviceRows, BrandKitEditFontRow, type RowProps } from './edit-rows'
import type { ColorDraft, FactsDraft, FontDraft } from './facts-draft'

const FORM_COPY = {
  title: 'Edit the brand kit',
  addColor: 'Add a color',
  addFont: 'Add a font',
  save: 'Save',
  cancel: 'Cancel',
  colorMissing: 'Pick a color for every row, or remove the empty one.',
  typefaceMissing: 'Choose a typeface for every font, or remove the empty one.',
}

type Props = OpenForm & {
  /**
   * Takes the complete next draft, not a patch, so callers inside the form spread the current
   * draft first.
   */
  readonly onChange: (draft: FactsDraft) => void
  /** Resolves to the message of its failure, or null. */
  readonly onSave: () => Promise<string | null>
  /**
   * Called by Cancel and after a save that succeeded.
   */
  readonly onClose: () => void
  /** Not if the person has gone on to something else. */
  readonly takesFocus: boolean
}

export function BrandKitEditForm({ takesFocus, facts, draft, onChange, onSave, onClose }: Props) {
  const [isSaving, setIsSaving] = useState(false)
  const [errorMessage, setErrorMessage] = useState<string | null>(null)
  const { colors, fonts, removedDeviceIds } = draft

  async function save(event: FormEvent) {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault()
    // An empty `hex` marks a new row that has no color yet. The checks stop at the first problem,
    // so a missing color is reported before a missing typeface.
    if (colors.some(({ hex }) => !hex)) return setErrorMessage(FORM_COPY.colorMissing)
    // Only a new row can fail here. One that came from the record has `seeded` and passes even if
    // its name is empty.
    if (fonts.some(({ requested, seeded }) => !requested && !seeded)) return setErrorMessage(FORM_COPY.typefaceMissing)
    // Removes the message of an earlier attempt before the next one runs.
    setErrorMessage(null)
    setIsSaving(true)
    // `onSave` has to resolve on failure too, as the busy state is lifted only after this line.
    const failure = await onSave()
    setIsSaving(false)
    // On failure the form stays open with the draft as it was, ready for another try.
    if (failure) setErrorMessage(failure)
    else onClose()
  }

  // Marks a device for removal or takes the mark off; the facts don't change until the save. With
  // `['a', 'b']`, toggling `a` gives `['b']` and toggling `c` gives `['a', 'b', 'c']`.
  function toggleDevice(id: string) {
    const others = removedDeviceIds.filter((removed) => removed !== id)
    onChange({ ...draft, removedDeviceIds: removedDeviceIds.includes(id) ? others : [...others, id] })
  }

  // While saving, the rows are inert and Cancel is disabled, so no edit can be made that the
  // running save doesn't carry.
  return (
    <form aria-label={FORM_COPY.title} onSubmit={save} className="grid grid-cols-1 gap-4">
      {/* It sticks below the page's crumbs, so that Save is in reach from every row. */}
      <div className="sticky top-11 z-5 -my-2 flex flex-wrap items-center gap-2 bg-page py-2">
        <h2 className="flex-1 type-title">{FORM_COPY.title}</h2>
        <FoundationButton autoFocus={takesFocus} disabled={isSaving} onClick={onClose}>
          {FORM_COPY.cancel}
        </FoundationButton>
        <FoundationButton type="submit" tone="primary" busy={isSaving}>
          {FORM_COPY.save}
        </FoundationButton>
        {errorMessage && (
          <div className="w-full">
            <FormError>{errorMessage}</FormError>
          </div>
        )}
      </div>
      <div inert={isSaving} className="grid grid-cols-1 gap-8 [&_button]:scroll-mt-32">
        <Group id="cortex-brand-kit-edit-colors-heading" heading={BRAND_KIT_COLORS_HEADING}>
          <DraftList<ColorDraft>
            Row={BrandKitEditColorRow}
            rows={colors}
            addLabel={FORM_COPY.addColor}
            newRow={(key) => ({ key, role: 'core', hex: '' })}
            onChange={(rows) => onChange({ ...draft, colors: rows })}
          />
        </Group>
        <Group id="cortex-brand-kit-edit-fonts-heading" heading={BRAND_KIT_TYPOGRAPHY_HEADING}>
          <DraftList<FontDraft>
            Row={BrandKitEditFontRow}
            rows={fonts}
            addLabel={FORM_COPY.addFont}
            newRow={(key) => ({ key, role: 'body', requested: '' })}
            onChange={(rows) => onChange({ ...draft, fonts: rows })}
          />
        </Group>
        <BrandKitEditDeviceRows
          devices={facts.deckDevices ?? []}
          removedIds={removedDeviceIds}
          onToggle={toggleDevice}
        />
      </div>
    </form>
  )
}

type ListProps<Draft> = {
  readonly Row: ComponentType<RowProps<Draft>>
  readonly rows: readonly Draft[]
  readonly addLabel: string
  /**
   * Gets the key that the list has chosen and must put it on the row, or two rows could share one.
   */
  readonly newRow: (key: number) => Draft
  readonly onChange: (rows: readonly Draft[]) => void
}

/**
 * Holds no rows of its own: adding, patching and removing each pass a new array to `onChange`.
 */
function DraftList<Draft extends { readonly key: number }>({
  Row,
  rows,
  addLabel,
  newRow,
  onChange,
}: ListProps<Draft>) {
  const addRef = useRef<HTMLButtonElement>(null)
  // One above the highest key in use: keys 0 and 2 give 3. The leading 0 covers an empty list,
  // where `Math.max` would otherwise return `-Infinity`.
  const nextKey = Math.max(0, ...rows.map(({ key }) => key + 1))

  function remove(index: number) {
    addRef.current?.focus() // The focused button goes with its row.
    // `toSpliced` copies, as the rows are read-only props.
    onChange(rows.toSpliced(index, 1))
  }

  // Rows are patched by index but keyed by `key`. After a removal the indexes shift, while each
  // remaining row keeps its own state, such as an open popover.
  return (
    <>
      <ul className="mb-3 grid grid-cols-1 gap-x-8 gap-y-2 @2xl:grid-cols-2">
        {rows.map((row, index) => (
          <Row
            key={row.key}
            draft={row}
            onChange={(patch) => onChange(rows.with(index, { ...row, ...patch }))}
            onRemove={() => remove(index)}
          />
        ))}
      </ul>
      <FoundationButton ref={addRef} size="sm" onClick={() => onChange([...rows, newRow(nextKey)])}>
        <CortexIcon name="plus" size={14} />
        {addLabel}
      </FoundationButton>
    </>
  )
}
