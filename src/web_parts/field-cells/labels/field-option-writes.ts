// The two writes that change a field's options. In the app they are refused: fields are changed in Vemra on the web.
import { createContext } from 'react'
import { type FieldOption, isFieldOption, readStoredFieldOptions } from '../../../bridge/tasks/field-config'
import { describeWriteOutcome } from '../../runtime/failures/describe-write-outcome'
import { codeFrom, RequestFailure } from '../../runtime/failures/request-failure'
import { webFetch } from '../../runtime/relay/web-fetch'
import { normalizeOptionLabel } from '../option-values'

export const FIELD_CHANGED_SENTENCE = 'Someone else changed this field in the meantime. Reopen this to see its options.'

const OPTIONS_COPY = {
  failed: "Couldn't save your changes.",
  maybeSaved:
    "We couldn't reach Vemra, so your changes may or may not have been saved. Reopen this to check before trying again.",
  unconfirmed: "Your changes were probably saved, but we couldn't confirm it. Reopen this to check.",
}
const ADD_COPY = {
  failed: "Couldn't add that option.",
  maybeAdded:
    "We couldn't reach Vemra, so the option may or may not have been added. Check the list before trying again.",
  unconfirmed: "The option was probably added, but we couldn't confirm it. Reopen this list to check.",
}

type Fetch = (path: string, init: RequestInit) => Promise<Response>

/** What the editors of a field's options send their writes through. */
export const FieldOptionsFetch = createContext<Fetch>(webFetch)

/** The field's options are no longer those that the change was built from. Its message is the sentence to show. */
export class FieldOptionsChangedError extends Error {
  override readonly name = 'FieldOptionsChangedError'
}

/** Saves the whole list and answers what the server stored. The message of what it throws is the sentence to show. */
export async function patchFieldOptions(
  fieldId: string,
  options: readonly FieldOption[],
  baseOptions: readonly FieldOption[],
  failed: string = OPTIONS_COPY.failed,
  fetch: Fetch = webFetch,
): Promise<FieldOption[]> {
  try {
    const { status, body } = await patchField(fetch, fieldId, { config: { options }, baseOptions })
    const stored = storedOptionsIn(body)
    if (!stored) throw new RequestFailure(status, null)
    return stored
  } catch (error) {
    const sentence = describeWriteOutcome(failed, OPTIONS_COPY.maybeSaved, OPTIONS_COPY.unconfirmed, error, {
      context: 'fields.save_options',
      byCode: { conflict: FIELD_CHANGED_SENTENCE },
    })
    const isConflict = error instanceof RequestFailure && error.status === 409 && codeFrom(error.body) === 'conflict'
    throw isConflict ? new FieldOptionsChangedError(sentence) : new Error(sentence)
  }
}

/** Undefined when the answer holds no list. */
function storedOptionsIn(body: unknown): FieldOption[] | undefined {
  const options = memberOf(memberOf(memberOf(body, 'field'), 'config'), 'options')
  return Array.isArray(options) ? readStoredFieldOptions(options) : undefined
}

/** The message of what it throws is the sentence to show. */
export async function createFieldOption(
  fieldId: string,
  rawLabel: string,
  color?: string,
  fetch: Fetch = webFetch,
): Promise<FieldOption> {
  try {
    const addOption = { label: normalizeOptionLabel(rawLabel), ...(color && { color }) }
    const { status, body } = await patchField(fetch, fieldId, { addOption })
    const option = memberOf(body, 'option')
    if (!isFieldOption(option)) throw new RequestFailure(status, null)
    return option
  } catch (error) {
    const context = 'fields.add_option'
    throw new Error(
      describeWriteOutcome(ADD_COPY.failed, ADD_COPY.maybeAdded, ADD_COPY.unconfirmed, error, { context }),
    )
  }
}

async function patchField(fetch: Fetch, fieldId: string, change: object) {
  const response = await fetch(`/api/fields/${encodeURIComponent(fieldId)}`, {
    method: 'PATCH',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(change),
  })
  if (!response.ok) throw await RequestFailure.fromResponse(response)
  const body: unknown = await response.json().catch(() => null)
  return { status: response.status, body }
}

function memberOf(record: unknown, name: string): unknown {
  return typeof record === 'object' && record !== null ? Reflect.get(record, name) : undefined
}
