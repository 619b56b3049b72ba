/*
 * Holds a field's tags as draft rows in a dialog and sends them as one list on "Save". The rows
 * and the base list are read from the field once, at mount; typing, colour picks, additions and
 * removals change the rows alone. Saving turns the rows into options with finalize, and
 * patchFieldOptions sends them with the base list, so that a change made by somebody else can come
 * back as a conflict. On success the stored list goes to the parent and the dialog closes. On
 * failure the rows stay, with the message in the dialog and in a toast.
 */
import { Plus, Trash2 } from 'lucide-react'
import { useContext, useRef, useState } from 'react'
import { type CellField, type FieldOption, readFieldOptions } from '../../../bridge/tasks/field-config'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { cx } from '../../../renderer/shared/cx'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { FoundationTextInput } from '../../kit/controls/foundation-fields'
import { Popover } from '../../kit/overlays/anchored-popover'
import { Modal, ModalBody, ModalFooter, ModalHeader } from '../../kit/overlays/modal'
import { useToast } from '../../kit/overlays/toasts'
import { CellError } from '../custom/cell-error'
import { normalizeOptionLabel, optionValueFromLabel, uniqueValue } from '../option-values'
import { FieldOptionsChangedError, FieldOptionsFetch, patchFieldOptions } from './field-option-writes'
import { LabelColorSwatches, nextLabelColor, presetForColorOrFallback } from './label-colors'

const SAVE_FAILED = "Couldn't save the tags."
const MANAGER_COPY = {
  title: (name: string) => `Edit tags — ${name}`,
  empty: 'No tags yet.',
  name: 'Tag name',
  unnamed: 'tag',
  color: (label: string, color: string) => `Color for ${label} (${color})`,
  remove: (label: string) => `Delete ${label}`,
  add: 'Add tag',
  palette: 'Pick a tag color',
  cancel: 'Cancel',
  save: 'Save',
  saving: 'Saving…',
}

type DraftRow = {
  /**
   * The stored value for a tag that was there, "new_0" and so on for an added one. Renaming
   * doesn't change it, so the row keeps its input and the focus.
   */
  readonly key: string
  /** Null for a tag that was added here. */
  readonly value: string | null
  readonly label: string
  readonly color: string
}

type LabelManagerModalProps = {
  readonly open: boolean
  readonly onClose: () => void
  readonly field: CellField
  readonly onSaved: (stored: readonly FieldOption[]) => void
  /** Somebody else changed the field: it must be read again. */
  readonly onStale: () => void
}

/** Edits all tags of a field. Nothing is sent before "Save". Mount it anew to start from the field's present tags. */
export function LabelManagerModal({ open, onClose, field, onSaved, onStale }: LabelManagerModalProps) {
  const fetch = useContext(FieldOptionsFetch)
  const { showToast } = useToast()
  /** The server refuses the save when the field has changed since. */
  const [baseOptions] = useState(() => readFieldOptions(field))
  // A field that changes while the dialog is mounted doesn't replace the edits.
  const [rows, setRows] = useState<readonly DraftRow[]>(() => baseOptions.map(draftOf))
  const [isSaving, setSaving] = useState(false)
  const [error, setError] = useState<string | null>(null)
  // Removals don't lower it, so keys aren't reused. With rows.length instead, adding two rows to
  // an empty list, deleting the first and adding again would give "new_1" twice.
  const addedCount = useRef(0)

  const change = (key: string, patch: Partial<DraftRow>) =>
    setRows((all) => all.map((row) => (row.key === key ? { ...row, ...patch } : row)))
  function add() {
    const key = `new_${addedCount.current++}`
    // The colour is chosen from the draft rows, so it takes account of tags added or recoloured
    // here and not yet saved.
    setRows((all) => [...all, { key, value: null, label: '', color: nextLabelColor(all) }])
  }
  async function save() {
    if (isSaving) return
    setSaving(true)
    setError(null)
    try {
      // The base is the list read at mount, not the edited rows. The parent gets the stored list
      // before it is asked to close the dialog.
      onSaved(await patchFieldOptions(field.id, finalize(rows), baseOptions, SAVE_FAILED, fetch))
      onClose()
    } catch (failure) {
      const message = failure instanceof Error ? failure.message : SAVE_FAILED
      setError(message)
      showToast({ message, tone: 'error' })
      // Has the parent read the field again. The base list here stays the one from mount, so the
      // dialog must be mounted anew to build on the new options.
      if (failure instanceof FieldOptionsChangedError) onStale()
    } finally {
      // Runs after a success too: a parent may keep the dialog mounted with open false, and it
      // would then reopen with its controls disabled.
      setSaving(false)
    }
  }

  return (
    <Modal open={open} onClose={onClose} size="sm" dismissible={!isSaving} testId={`label-manager-${field.id}`}>
      <ModalHeader title={MANAGER_COPY.title(field.name)} />
      <ModalBody className="flex flex-col gap-1">
        {rows.length === 0 && <p className="py-2 text-muted">{MANAGER_COPY.empty}</p>}
        {rows.map((row, index) => (
          <TagRow
            key={row.key}
            row={row}
            // An added row is there to be named.
            autoFocus={row.value === null && index === rows.length - 1}
            readOnly={isSaving}
            onChange={(patch) => change(row.key, patch)}
            onRemove={() => setRows((all) => all.filter(({ key }) => key !== row.key))}
          />
        ))}
        <FoundationButton size="sm" disabled={isSaving} onClick={add} className="mt-1 self-start">
          <StripIcon icon={Plus} size={16} />
          {MANAGER_COPY.add}
        </FoundationButton>
        {error && <CellError message={error} className="whitespace-normal" />}
      </ModalBody>
      <ModalFooter>
        <FoundationButton disabled={isSaving} onClick={onClose}>
          {MANAGER_COPY.cancel}
        </FoundationButton>
        <FoundationButton
          tone="primary"
          disabled={isSaving}
          data-testid={`label-manager-save-${field.id}`}
          onClick={() => void save()}
        >
          {isSaving ? MANAGER_COPY.saving : MANAGER_COPY.save}
        </FoundationButton>
      </ModalFooter>
    </Modal>
  )
}

function draftOf({ value, label, color }: FieldOption): DraftRow {
  // A missing colour becomes the fallback's, so saving writes one for that tag. A colour that is
  // there is kept, even if it isn't a preset's.
  return { key: value, value, label, color: color ?? presetForColorOrFallback(color).color }
}

/** The tags as they are saved. One without a name is left out. */
export function finalize(rows: readonly DraftRow[]): FieldOption[] {
  // Values given out so far. Rows are handled in order and added ones come last, so the tags that
  // were there claim their values before an added one derives its own.
  const taken = new Set<string>()
  return rows.flatMap((row) => {
    const label = normalizeOptionLabel(row.label)
    // Returns before taken is touched, so a row without a name doesn't hold its value back from a
    // later one.
    if (label === '') return []
    // Tasks store the value of a tag that was there before: it stays as it is.
    const isFree = row.value !== null && !taken.has(row.value)
    // Of two rows with the value "a", the first keeps it, and the second finds it in taken and
    // goes to uniqueValue. An added row goes there too, with a value derived from its label.
    const value = isFree ? row.value : uniqueValue(row.value ?? optionValueFromLabel(label), taken)
    taken.add(value)
    return { value, label, color: row.color }
  })
}

type TagRowProps = {
  readonly row: DraftRow
  readonly autoFocus: boolean
  readonly readOnly: boolean
  readonly onChange: (patch: Partial<DraftRow>) => void
  readonly onRemove: () => void
}

function TagRow({ row: { label, color }, autoFocus, readOnly, onChange, onRemove }: TagRowProps) {
  const colorRef = useRef<HTMLButtonElement>(null)
  const [isPaletteOpen, setPaletteOpen] = useState(false)
  // Gives the colour and delete buttons a name to be read out while the label is empty.
  const name = label || MANAGER_COPY.unnamed
  const preset = presetForColorOrFallback(color)
  return (
    <div className="flex items-center gap-2">
      <button
        ref={colorRef}
        type="button"
        aria-haspopup="dialog"
        aria-expanded={isPaletteOpen}
        aria-label={MANAGER_COPY.color(name, preset.name)}
        disabled={readOnly}
        onClick={() => setPaletteOpen(!isPaletteOpen)}
        className="grid size-8 shrink-0 place-items-center rounded-control usable:hover:bg-hover any-pointer-coarse:size-11"
      >
        <span className={cx('size-5 rounded-tick', preset.swatchClassName)} />
      </button>
      <FoundationTextInput
        autoFocus={autoFocus}
        dir="auto"
        autoComplete="off"
        aria-label={MANAGER_COPY.name}
        placeholder={MANAGER_COPY.name}
        readOnly={readOnly}
        value={label}
        onChange={({ target }) => onChange({ label: target.value })}
        field={{ size: 'h-8 w-0 grow' }}
      />
      <IconButton label={MANAGER_COPY.remove(name)} disabled={readOnly} onClick={onRemove}>
        <StripIcon icon={Trash2} size={16} />
      </IconButton>
      <Popover
        anchorRef={colorRef}
        open={isPaletteOpen}
        onClose={() => setPaletteOpen(false)}
        align="start"
        ariaLabel={MANAGER_COPY.palette}
        className="grid grid-cols-6"
      >
        <LabelColorSwatches
          selectedColor={color}
          onPick={(picked) => {
            // Changes the draft row alone. Closing the palette takes away the swatch that was
            // pressed, so the focus goes back to the button that opened it.
            onChange({ color: picked })
            setPaletteOpen(false)
            colorRef.current?.focus()
          }}
        />
      </Popover>
    </div>
  )
}
