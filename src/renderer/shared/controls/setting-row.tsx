/*
 * Lays out one line of a settings list: an optional leading part, a label with a line of text
 * below it, and controls at the end. The switch variant builds on the general row and ties label,
 * text and switch together through generated ids.
 */
import { type ReactNode, useId } from 'react'
import { Switch } from '../fields/switch'

type SettingRowProps = {
  label: ReactNode
  /** The id of the control that the label names. */
  labelFor?: string
  labelAs?: 'h3'
  line?: ReactNode
  lineId?: string
  /** Announces each change of the line. */
  lineIsStatus?: boolean
  leading?: ReactNode
  controls?: ReactNode
  title?: string
}

/**
 * `labelFor` wins over `labelAs`; with neither, the label is a plain paragraph. `title` becomes
 * the tooltip of the whole row.
 */
export function SettingRow(props: SettingRowProps) {
  const { label, labelFor, labelAs, line, lineId, lineIsStatus, leading, controls, title } = props
  const labelProps = { 'data-row-label': true, className: 'type-strong' }
  // Only null and undefined leave the line out, so a line of 0 is still shown.
  const hasLine = line !== null && line !== undefined
  // False counts as none here, so a caller can pass `condition && control` without getting an
  // empty wrapper.
  const hasControls = controls !== null && controls !== undefined && controls !== false
  return (
    <div
      data-setting-row
      data-tip={title}
      className="flex min-h-12 flex-wrap items-center gap-x-4 gap-y-2 border-divider px-4 py-3 not-first:border-t"
    >
      {leading}
      <div className="min-w-40 flex-1">
        {labelFor ? (
          <label htmlFor={labelFor} {...labelProps}>
            {label}
          </label>
        ) : labelAs === 'h3' ? (
          <h3 {...labelProps}>{label}</h3>
        ) : (
          <p {...labelProps}>{label}</p>
        )}
        {hasLine && (
          <p
            data-row-line
            id={lineId}
            role={lineIsStatus ? 'status' : undefined}
            className="type-caption text-muted wrap-anywhere"
          >
            {line}
          </p>
        )}
      </div>
      {hasControls && (
        <div data-row-controls className="flex items-center gap-2">
          {controls}
        </div>
      )}
    </div>
  )
}

type SwitchRowProps = {
  label: ReactNode
  line?: ReactNode
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
  /** Rendered before the switch. */
  before?: ReactNode
}

/**
 * The caller owns `checked`; the row keeps no state and passes each change on through `onChange`.
 */
export function SwitchRow({ label, line, checked, onChange, disabled, before }: SwitchRowProps) {
  const id = useId()
  // Without a line there is no id, so the switch isn't described by an element that doesn't exist.
  const lineId = line ? `${id}-line` : undefined
  return (
    <SettingRow
      label={label}
      labelFor={id}
      line={line}
      lineId={lineId}
      controls={
        <>
          {before}
          <Switch id={id} checked={checked} onChange={onChange} disabled={disabled} describedBy={lineId} />
        </>
      }
    />
  )
}
