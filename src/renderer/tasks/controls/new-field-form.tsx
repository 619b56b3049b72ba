/*
 * Collects the name and type of a new custom field, sends them over the bridge, and turns an
 * answer other than success into a message beside the control it concerns. The name is checked
 * here first, and only one that passes is sent. A single `problem` holds what is wrong, so a new
 * message replaces the last one wherever that stood. The parent gets the field when it was made,
 * null when that is uncertain, and no call after a clear failure. Closing the form is left to the
 * parent.
 */
import { type FormEvent, useId, useRef, useState } from 'react'
import { FIELD_NAME_MAX, type FieldType, type ListField } from '../../../bridge/tasks/task-fields'
import { Button } from '../../shared/controls/button'
import { cx } from '../../shared/cx'
import { FIELD_CLASS } from '../../shared/fields/field-class'
import { FormError } from '../../shared/fields/form-error'
import { TextField } from '../../shared/fields/text-field'
import { useAction } from '../../shared/reads/use-action'
import { beginUndoableChange } from '../../shared/undo-offers'
import { useSayIfGone } from '../common/use-say-if-gone'
import { loggedByName, type NotDone } from '../edits/save-failure'
import { FIELD_COPY } from './view-copy'

/** Dropdowns and labels aren't offered: the form has no place for their options. */
const OFFERED_TYPES: readonly { readonly type: FieldType; readonly label: string }[] = [
  { type: 'text', label: 'Text' },
  { type: 'long_text', label: 'Long text' },
  { type: 'number', label: 'Number' },
  { type: 'money', label: 'Money' },
  { type: 'date', label: 'Date' },
  { type: 'checkbox', label: 'Checkbox' },
  { type: 'person', label: 'Person' },
  { type: 'url', label: 'Link' },
  { type: 'location', label: 'Location' },
  { type: 'files', label: 'Files' },
]

/**
 * `at` picks where the message shows. The form's own check only concerns the name, so 'type' can
 * come only from an 'invalid' answer.
 */
type Problem = { readonly at: 'name' | 'type' | 'form'; readonly message: string }

type NewFieldFormProps = {
  readonly listId: string
  readonly takenNames: readonly string[]
  /** With null when the field may or may not have been made. */
  readonly onAdded: (field: ListField | null) => void
  readonly onCancel: () => void
}

export function NewFieldForm({ listId, takenNames, onAdded, onCancel }: NewFieldFormProps) {
  const typeId = useId()
  const nameRef = useRef<HTMLInputElement>(null)
  const sayIfGone = useSayIfGone()
  const [name, setName] = useState('')
  const [type, setType] = useState<FieldType>('text')
  const [problem, setProblem] = useState<Problem | null>(null)
  const problemAt = (at: Problem['at']) => (problem?.at === at ? problem.message : null)

  function show(next: Problem) {
    setProblem(next)
    if (next.at === 'name') nameRef.current?.focus()
  }

  async function add() {
    const message = fieldNameProblem(name, takenNames)
    if (message) return show({ at: 'name', message })
    // An old failure would otherwise stay on show while the new request runs.
    setProblem(null)
    beginUndoableChange()
    // Trimmed as in the name check, so the text that was compared is the text that is sent.
    const answer = await vemra.tasks
      .addField(listId, { name: name.trim(), type })
      .catch(loggedByName('tasks.field_add_failed'))
    if (answer.status === 'ok') return onAdded(answer.field)
    const failure = addFieldFailure(answer)
    // An 'invalid' answer says which input it is about. The others concern the whole request and
    // show above the buttons.
    show({ at: answer.status === 'invalid' ? answer.field : 'form', message: failure })
    sayIfGone(failure, name.trim())
    if (answer.status === 'unavailable' || answer.status === 'thrown') onAdded(null)
  }
  const { busy, run } = useAction(add, { failed: FIELD_COPY.failed, logName: 'tasks.field_add_failed' })

  function onSubmit(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page again.
    event.preventDefault()
    run()
  }

  return (
    <form
      aria-label={FIELD_COPY.newField}
      noValidate
      onSubmit={onSubmit}
      className="mx-3.5 mb-2 grid grid-cols-[1fr_8rem] items-start gap-3 rounded-card bg-subtle p-3"
    >
      <TextField
        ref={nameRef}
        label={FIELD_COPY.name}
        placeholder={FIELD_COPY.namePlaceholder}
        autoFocus
        autoComplete="off"
        value={name}
        error={problemAt('name')}
        onChange={({ target }) => {
          setName(target.value)
          // Typing clears only a message about the name. One about the whole form stays until the
          // next submit clears or replaces it.
          if (problemAt('name')) setProblem(null)
        }}
      />
      <div className="grid gap-1.5">
        <label htmlFor={typeId} className="type-strong">
          {FIELD_COPY.type}
        </label>
        <select
          id={typeId}
          value={type}
          {...(problemAt('type') && { 'aria-invalid': true, 'aria-describedby': `${typeId}-error` })}
          onChange={({ target }) => {
            // The select gives a plain string. The lookup turns it into a `FieldType` without a
            // cast, and an unknown value keeps the present type.
            setType(OFFERED_TYPES.find((offered) => offered.type === target.value)?.type ?? type)
            if (problemAt('type')) setProblem(null)
          }}
          className={cx(FIELD_CLASS, 'min-h-9 w-full')}
        >
          {OFFERED_TYPES.map((offered) => (
            <option key={offered.type} value={offered.type}>
              {offered.label}
            </option>
          ))}
        </select>
        {problemAt('type') && (
          <p id={`${typeId}-error`} role="alert" className="text-destructive type-caption">
            {problemAt('type')}
          </p>
        )}
      </div>
      <div className="col-span-2 grid gap-3">
        {problemAt('form') && <FormError>{problemAt('form')}</FormError>}
        <div className="flex justify-end gap-2">
          <Button variant="quiet" size="bar" onClick={onCancel}>
            {FIELD_COPY.cancel}
          </Button>
          <Button type="submit" variant="secondary" size="bar" busy={busy}>
            {busy ? FIELD_COPY.creating : FIELD_COPY.create}
          </Button>
        </div>
      </div>
    </form>
  )
}

/**
 * The first rule broken gives the message. Names are compared trimmed and in lower case: with
 * "Cost" taken, " cost " becomes "cost" and is refused. A name of exactly `FIELD_NAME_MAX`
 * characters passes the length rule.
 */
function fieldNameProblem(typed: string, takenNames: readonly string[]): string | null {
  const name = typed.trim()
  if (name === '') return FIELD_COPY.nameMissing
  if (name.length > FIELD_NAME_MAX) return FIELD_COPY.nameTooLong
  return takenNames.some((taken) => taken.trim().toLowerCase() === name.toLowerCase()) ? FIELD_COPY.nameTaken : null
}

function addFieldFailure(answer: NotDone<'addField'>): string {
  switch (answer.status) {
    case 'invalid':
    case 'view-only':
      return answer.message
    case 'not-found':
      return FIELD_COPY.gone
    case 'refused':
      return FIELD_COPY.refused
    case 'not-available':
    case 'not-configured':
      return FIELD_COPY.offNotAvailable
    case 'signed-out':
      return FIELD_COPY.signedOut
    // The field may exist although no answer came, so the text can't say that it failed. `add`
    // passes null to the parent for the same two statuses, and the two places must agree.
    case 'unavailable':
    case 'thrown':
      return FIELD_COPY.maybe
    default:
      return FIELD_COPY.failed
  }
}
