/*
 * Supplies the markup that the steps of the add dialog share. Nothing here keeps state: values,
 * errors and busy flags come in as props, and what the person does goes out through callbacks. The
 * folder form is itself built from the shared error line and footer, so it shows errors and locks
 * its way back as the other steps do.
 */
import type { FormEvent, ReactNode } from 'react'
import { CORTEX_FOLDER_NAME_MAX_LENGTH } from '../../../bridge/cortex/cortex-limits'
import { Button } from '../../shared/controls/button'
import { IconButton } from '../../shared/controls/icon-button'
import { FormError } from '../../shared/fields/form-error'
import { TextField } from '../../shared/fields/text-field'
import { CallIcon } from '../../shared/icons/call-icon'
import type { CortexIconName } from '../../shared/icons/cortex-icon'
import { CORTEX_COPY } from '../cortex-copy'
import { IconTile } from '../library/page-head'

type AddHeadProps = { titleId: string; title: string; busy: boolean; onClose: () => void }

/**
 * The id lands on the heading, where an aria-labelledby can point to it. While busy, the close
 * button is disabled.
 */
export function AddHead({ titleId, title, busy, onClose }: AddHeadProps) {
  return (
    <div className="-mt-1 -mr-2 flex items-center gap-2">
      <h2 id={titleId} data-tip-cut className="flex-1 truncate type-title">
        {title}
      </h2>
      <IconButton label={CORTEX_COPY.close} disabled={busy} onClick={onClose}>
        <CallIcon name="x" className="size-4" />
      </IconButton>
    </div>
  )
}

/**
 * Null renders nothing, so callers can leave this in place and pass their error state straight in.
 */
export function AddError({ message }: { message: string | null }) {
  return message && <FormError>{message}</FormError>
}

/**
 * Without children the back button stands alone at the start of the line; a child is pushed to the
 * other end. The busy flag locks only the back button, so a child needs its own.
 */
export function AddFoot({ busy, onBack, children }: { busy: boolean; onBack: () => void; children?: ReactNode }) {
  return (
    <div className="flex justify-between gap-2">
      <Button variant="secondary" size="bar" disabled={busy} onClick={onBack}>
        {CORTEX_COPY.back}
      </Button>
      {children}
    </div>
  )
}

type AddOptionProps = { icon: CortexIconName; label: string; autoFocus: boolean; onChoose: () => void }

/**
 * A false autoFocus becomes undefined for data-autofocus, so React leaves the attribute out. A
 * plain false would be written as text, and a selector for the attribute would still match.
 */
export function AddOption({ icon, label, autoFocus, onChoose }: AddOptionProps) {
  return (
    <button
      type="button"
      // biome-ignore lint/a11y/noAutofocus: coming back to the menu, the focus would otherwise be lost.
      autoFocus={autoFocus}
      data-autofocus={autoFocus || undefined}
      onClick={onChoose}
      className="flex w-full items-center gap-3 rounded-card border border-border p-3 text-start transition-colors duration-80 type-strong hover:bg-hover"
    >
      <IconTile name={icon} />
      <span className="flex-1">{label}</span>
      <CallIcon name="chevronRight" className="size-4 text-secondary" />
    </button>
  )
}

/**
 * The parent owns the name and its error. It already has each edit through onName, so onSubmit
 * carries nothing.
 */
type NewFolderFormProps = {
  name: string
  error: string | null
  busy: boolean
  onName: (name: string) => void
  onBack: () => void
  onSubmit: () => void
}

export function NewFolderForm({ name, error, busy, onName, onBack, onSubmit }: NewFolderFormProps) {
  function submit(event: FormEvent) {
    // Otherwise the browser would submit the form itself and load the page anew.
    event.preventDefault()
    // The field is only read-only while busy, so Enter can still get here.
    if (!busy) onSubmit()
  }
  return (
    <form onSubmit={submit} className="flex flex-col gap-4">
      <AddError message={error} />
      <TextField
        autoFocus
        label={CORTEX_COPY.folderName}
        placeholder={CORTEX_COPY.folderNamePlaceholder}
        autoComplete="off"
        maxLength={CORTEX_FOLDER_NAME_MAX_LENGTH}
        readOnly={busy}
        value={name}
        onChange={({ target }) => onName(target.value)}
      />
      <AddFoot busy={busy} onBack={onBack}>
        <Button type="submit" size="bar" busy={busy}>
          {busy ? CORTEX_COPY.creating : CORTEX_COPY.createFolder}
        </Button>
      </AddFoot>
    </form>
  )
}
