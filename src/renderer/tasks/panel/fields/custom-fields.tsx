import { useRef, useState } from 'react'
import type { TaskPerson } from '../../../../bridge/tasks/task'
import type { FieldWrite, PanelField } from '../../../../bridge/tasks/task-fields'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { FIELD_ICONS } from '../../common/field-icons'
import { fieldAfterSave } from '../../values/panel-field-values'
import { FieldError, Row } from '../panel-parts'
import { FieldEditor } from './field-editor'

type CustomFieldsProps = {
  /** Null when they couldn't be read. */
  readonly fields: readonly PanelField[] | null
  readonly people: readonly TaskPerson[]
  readonly today: string
  readonly canEdit: boolean
  /** Answers null when it was saved, else the message. */
  readonly onSave: (field: PanelField, value: FieldWrite) => Promise<string | null>
}

/** A row for each custom field. A change shows at once, and falls back with its message when it is refused. */
export function CustomFields({ fields, onSave, ...editor }: CustomFieldsProps) {
  /** The values whose saves are running, oldest first. */
  const [saving, setSaving] = useState<readonly PanelField[]>([])
  const [error, setError] = useState<{ readonly fieldId: string; readonly message: string } | null>(null)
  const lastSave = useRef<Promise<unknown>>(Promise.resolve())

  async function save(field: PanelField, value: FieldWrite) {
    const local = fieldAfterSave(field, value)
    setError(null)
    setSaving((all) => [...all, local])
    // In turn, so that of two quick changes the later one is also the one that stays.
    const saved = lastSave.current.then(() => onSave(field, value)).catch(() => PANEL_COPY.fieldFailed)
    lastSave.current = saved
    const message = await saved
    setSaving((all) => all.filter((one) => one !== local))
    if (message !== null) setError({ fieldId: field.id, message })
  }

  if (fields === null) return <p className="py-1.5 text-muted">{PANEL_COPY.fieldsUnread}</p>
  return fields.map((field) => (
    <Row key={field.id} icon={FIELD_ICONS[field.type]} label={field.name}>
      <FieldEditor
        {...editor}
        field={saving.findLast(({ id }) => id === field.id) ?? field}
        onSave={(value) => void save(field, value)}
      />
      {error?.fieldId === field.id && <FieldError>{error.message}</FieldError>}
    </Row>
  ))
}
