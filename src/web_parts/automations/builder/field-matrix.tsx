/*
 * Draws the inputs of a step from a list of field descriptions and the step's parameters. It holds
 * no state: each edit goes up as a key and a text, and the owner hands back new values. Selects
 * take their choices from the field itself and, where it names a source, from the sourced options.
 */
import type { ReactNode } from 'react'
import { FoundationTextInput } from '../../kit/controls/foundation-fields'
import { type CatalogField, visibleFields } from '../catalogue/automation-fields'
import { NOTHING_TO_CHOOSE } from '../recipe/block-reasons'
import type { SourcedOptions, StepParams } from '../recipe/recipe'
import { SubfieldSelect } from './subfield-select'

type FieldMatrixProps = {
  readonly fields: readonly CatalogField[]
  /** One that is no single text stands in the field's background until something is typed. */
  readonly values: StepParams
  readonly onChange: (key: string, text: string) => void
  readonly sourcedOptions: SourcedOptions
}

/** The inputs of one step. */
export function FieldMatrix({ fields, values, onChange, sourcedOptions }: FieldMatrixProps) {
  // The values are passed as well, so what is entered in one field can decide whether another is
  // shown.
  const shown = visibleFields(fields, values)
  if (shown.length === 0) return null
  return (
    <div className="grid grid-cols-1 gap-3 sm:grid-cols-2">
      {shown.map((field) => {
        const { key, label, required = false, control, type = 'text', placeholder } = field
        // The visible caption is hidden from screen readers, so the star has to be in the
        // control's name too.
        const name = required ? `${label} *` : label
        const value = textOf(values[key])
        return (
          <Caption key={key} label={label} required={required}>
            {control === 'select' ? (
              <SubfieldSelect
                ariaLabel={name}
                value={value}
                placeholder={placeholder}
                onChange={(chosen) => onChange(key, chosen)}
                {...choicesOf(field, sourcedOptions)}
              />
            ) : (
              <FoundationTextInput
                field={{ size: 'min-h-9 w-full' }}
                aria-label={name}
                name={key}
                type={type}
                dir={type === 'text' ? 'auto' : undefined}
                autoComplete="off"
                placeholder={listedTexts(values[key]) ?? placeholder}
                value={value}
                onChange={(event) => onChange(key, event.target.value)}
              />
            )}
          </Caption>
        )
      })}
    </div>
  )
}

type CaptionProps = { readonly label: string; readonly required: boolean; readonly children: ReactNode }

/** The control has the same name, which is read with it. */
function Caption({ label, required, children }: CaptionProps) {
  return (
    <div className="grid min-w-0 content-start gap-1">
      <span aria-hidden className="text-secondary type-caption">
        {label}
        {required && <span className="text-destructive"> *</span>}
      </span>
      {children}
    </div>
  )
}

/**
 * The field's own choices come first, then those of its source. An empty or absent source disables
 * the select even when the field has choices of its own: one own choice and no sourced ones gives
 * a disabled select with a reason, while one and three gives four choices.
 */
function choicesOf({ optionsSource, options = [] }: CatalogField, sourced: SourcedOptions) {
  if (!optionsSource) return { options }
  const source = sourced[optionsSource]
  const isEmpty = !source || source.options.length === 0
  return {
    options: [...options, ...(source?.options ?? [])],
    disabled: isEmpty,
    disabledReason: isEmpty ? (source?.unavailableReason ?? NOTHING_TO_CHOOSE) : undefined,
  }
}

const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/**
 * Turns a list into background text: ['Echo', ' Balcony ', ''] becomes "Echo, Balcony". It gives
 * undefined and not an empty string when no text is left, so that the `??` at the input falls
 * through to the field's own placeholder.
 */
function listedTexts(value: unknown): string | undefined {
  const texts = Array.isArray(value) ? value.filter((text) => typeof text === 'string' && text.trim() !== '') : []
  return texts.length > 0 ? texts.map((text) => String(text).trim()).join(', ') : undefined
}
