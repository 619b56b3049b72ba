/*
 * Gives native inputs, selects and text areas the app's field look, and adapts the shared search
 * field to the kit's props. The three native fields differ only in their tag: each passes its
 * attributes on and builds its classes from `field`.
 */
import type { ComponentProps } from 'react'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { UNPADDED_FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { SearchField } from '../../../renderer/shared/fields/search-field'
import { PREVIEW_ONLY } from './foundation-button'

export interface FieldStyle {
  /** Classes for height and width. */
  readonly size?: string
  readonly padding?: string
  /** Drops the native look of a select box. */
  readonly appearanceNone?: boolean
  readonly className?: string
  /** These four tell fields apart in the web app. Here every field has the app's one fill, placeholder and focus. */
  readonly chrome?: 'surface' | 'page'
  readonly surfaceBg?: boolean
  readonly mutedPlaceholder?: boolean
  readonly focus?: 'accent' | 'dark' | 'dark-ring'
}

/**
 * A given `padding` replaces the default instead of adding to it, so it must name both axes.
 * `className` comes last in the list.
 */
function foundationFieldClassName({ size, padding = 'px-3 py-1', appearanceNone, className }: FieldStyle): string {
  return cx(UNPADDED_FIELD_CLASS, size, padding, appearanceNone && 'appearance-none bg-none!', className)
}

/** Further classes go into `field`. */
type FieldProps<Tag extends 'input' | 'select' | 'textarea'> = Omit<ComponentProps<Tag>, 'className'> & {
  readonly field: FieldStyle
}

export function FoundationTextInput({ field, ...rest }: FieldProps<'input'>) {
  return <input {...rest} className={foundationFieldClassName(field)} />
}

export function FoundationSelect({ field, ...rest }: FieldProps<'select'>) {
  return <select {...rest} className={foundationFieldClassName(field)} />
}

export function FoundationTextarea({ field, ...rest }: FieldProps<'textarea'>) {
  return <textarea {...rest} className={foundationFieldClassName(field)} />
}

type FoundationSearchFieldProps = Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'size' | 'height'> & {
  readonly label: string
  readonly value?: string
  /** Without it the field is disabled. */
  readonly onChange?: (text: string) => void
  readonly disabledReason?: string
  readonly size?: 'default' | 'compact'
}

export function FoundationSearchField(props: FoundationSearchFieldProps) {
  const { label, value = '', onChange, disabledReason, size = 'default', ...rest } = props
  // An empty reason counts as none. Null means the field is usable; any text makes it read-only
  // and goes to `heldBack`.
  const reason = disabledReason || (onChange ? null : PREVIEW_ONLY)
  // Each run of other characters becomes one hyphen, so cutting a single one at either end is
  // enough: "Q&A notes!" gives `q-a-notes`. A label without Latin letters or digits gives an empty
  // name.
  const name = label
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
  // The order of the spreads matters: the caller's attributes come first and can't replace the
  // derived name, and what `heldBack` returns has the last word.
  return (
    <SearchField
      {...rest}
      {...{ label, name, value }}
      height={size === 'compact' ? 'form' : 'page'}
      readOnly={reason !== null}
      onChange={(text) => onChange?.(text)}
      {...heldBack(reason)}
    />
  )
}
