import { useState } from 'react'
import type { TaskPerson } from '../../../../bridge/tasks/task'
import type { FieldWrite, PanelField } from '../../../../bridge/tasks/task-fields'
import { RetryButton } from '../../../shared/controls/retry-button'
import { CopyTextButton } from '../../../shared/kept-text/copy-text-button'
import { withEntry } from '../../../shared/reads/create-snapshot'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { beginUndoableChange } from '../../../shared/undo-offers'
import { type BegunWork, beginWork } from '../../../shared/unsent/begin-work'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { FIELD_ICONS } from '../../common/field-icons'
import { TASKS_COPY } from '../../common/tasks-copy'
import { useInTurn } from '../../common/use-in-turn'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { fieldAfterSave } from '../../values/panel-field-values'
import { FieldError, focusRow, Row } from '../panel-parts'
import { FieldEditor } from './field-editor'

type CustomFieldsProps = {
  /** Null when they couldn't be read. */
  readonly fields: readonly PanelField[] | null
  readonly people: readonly TaskPerson[]
  readonly today: string
  readonly canEdit: boolean
  /** Takes the field as the person saw it. Answers null when it was saved, else the message. */
  readonly onSave: (field: PanelField, value: FieldWrite, begun: BegunWork) => Promise<string | null>
}

/** `field` is as the person saw it when they made the change. */
type FailedWrite = { readonly field: PanelField; readonly value: FieldWrite; readonly message: string }

/** A row for each custom field. A change shows at once, and falls back with its message when it is refused. */
export function CustomFields({ fields, onSave, ...editor }: CustomFieldsProps) {
  /** The values whose saves are running, oldest first. */
  const [saving, setSaving] = useState<readonly PanelField[]>([])
  /** By field id. */
  const [failed, setFailed] = useState<ReadonlyMap<string, FailedWrite>>(new Map())
  const sayIfGone = useSayIfGone()
  const inTurn = useInTurn()

  async function save(field: PanelField, value: FieldWrite) {
    beginUndoableChange()
    const local = fieldAfterSave(field, value)
    setFailed((now) => withEntry(now, field.id, undefined))
    setSaving((all) => [...all, local])
    const begun = beginWork()
    const message = await inTurn(() => onSave(field, value, begun)).catch(() => PANEL_COPY.fieldFailed)
    setSaving((all) => all.filter((one) => one !== local))
    if (message === null) {
      // An earlier value that failed must not be offered over this one. Of labels and files, each change counts.
      if (!Array.isArray(value)) setFailed((now) => withEntry(now, field.id, undefined))
      return
    }
    setFailed((now) => withEntry(now, field.id, { field, value, message }))
    sayIfGone(message, field.name)
  }

  if (fields === null) return <p className="py-1.5 text-muted">{PANEL_COPY.fieldsUnread}</p>
  return fields.map((field) => {
    const shown = saving.findLast(({ id }) => id === field.id) ?? field
    const error = failed.get(field.id)
    return (
      <Row key={field.id} icon={FIELD_ICONS[field.type]} label={field.name}>
        <FieldEditor {...editor} field={shown} onSave={(value) => void save(shown, value)} />
        {error && <FieldError>{error.message}</FieldError>}
        {/* The field has fallen back, so without these a long text would have to be typed again. */}
        {error && [TASKS_COPY.saveFailed, NOT_KNOWN].includes(error.message) && (
          <RetryButton
            size="small"
            onClick={(event) => {
              focusRow(event)
              void save(error.field, error.value)
            }}
          />
        )}
        {error?.field.type === 'long_text' && typeof error.value === 'string' && <CopyTextButton text={error.value} />}
      </Row>
    )
  })
}
