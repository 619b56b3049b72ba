import { type Dispatch, type SetStateAction, useCallback, useMemo, useRef, useState } from 'react'
import { type CellField, type FieldOption, readFieldOptions } from '../../../bridge/tasks/field-config'
import { validateFieldValue } from '../../../bridge/tasks/field-value-rules'
import { readStringArrayValue } from '../../../bridge/tasks/field-values'
import { useLatest } from '../../../renderer/shared/use-latest'
import { log } from '../custom/cell-edit'
import { addOptionFromLabel, matchOption } from '../option-values'

const LABEL_SELECT_FAILED_COPY = 'Couldn’t add the tag to the task. Try again.'

/** The values of the selected tags, or null for none. */
export type Selection = readonly string[] | null

/** The reader looks at the type alone. */
const LABELS = { type: 'labels', config: {} }

/** The same record for as long as the stored value is the same. */
export const useStoredSelection = (raw: unknown) => useMemo(() => readStringArrayValue(LABELS, raw), [raw])

type LabelWriteOptions = {
  readonly field: CellField
  readonly stored: Selection
  /** Answers nothing, or a promise of whether the selection was saved. */
  readonly onChange: (next: Selection) => unknown
  /** In place of `onChange`. `base` is what the next selection was built from. */
  readonly onCommitSelection?: (next: Selection, base: Selection) => unknown
  readonly onPendingChange?: (pending: boolean) => void
  /** Settles when the host's own writes of this value have ended. */
  readonly waitForHost?: () => Promise<unknown>
  /** The host's newest selection. Undefined when it has none of its own. */
  readonly readStored?: () => Selection | undefined
  readonly onCommitted?: (selection: Selection) => void
}

export type LabelWriteState = {
  readonly latestStored: () => Selection
  readonly awaitHost: () => Promise<unknown>
  readonly createdOptions: readonly FieldOption[]
  readonly setCreatedOptions: Dispatch<SetStateAction<readonly FieldOption[]>>
  readonly mergedOptions: readonly FieldOption[]
  readonly mergedField: CellField
  readonly pending: boolean
  readonly createError: string | null
  readonly setCreateError: (error: string | null) => void
  /** Answers whether the selection was saved. */
  readonly commit: (next: Selection, base: Selection) => Promise<boolean>
  readonly runExclusive: <Result>(operation: () => Promise<Result>) => Promise<Result>
}

/**
 * What every editor of a labels field shares: its writes run one at a time, each on the result of the one before, and
 * a tag that was just created counts as one of the field's before the field is read again.
 */
export function useLabelWriteState(options: LabelWriteOptions): LabelWriteState {
  const { field } = options
  const latest = useLatest(options)
  const [createdOptions, setCreatedOptions] = useState<readonly FieldOption[]>([])
  const [createError, setCreateError] = useState<string | null>(null)
  const [pending, setPending] = useState(false)

  const fieldOptions = useMemo(() => readFieldOptions(field), [field])
  const ownOptions = createdOptions.filter((option) => !has(fieldOptions, option))
  if (ownOptions.length < createdOptions.length) setCreatedOptions(ownOptions)
  const mergedOptions = useMemo(
    () => [...fieldOptions, ...createdOptions.filter((option) => !has(fieldOptions, option))],
    [fieldOptions, createdOptions],
  )
  const mergedField = useMemo(() => withOptions(field, mergedOptions), [field, mergedOptions])

  /** Holds until the host hands in another selection. */
  const committed = useRef<{ readonly selection: Selection; readonly over: Selection } | null>(null)
  const latestStored = useCallback((): Selection => {
    const { stored, readStored } = latest.current
    const fromHost = readStored?.()
    if (fromHost !== undefined) return fromHost
    return committed.current?.over === stored ? committed.current.selection : stored
  }, [latest])

  const commit = useCallback(
    async (next: Selection, base: Selection) => {
      const { onCommitSelection, onChange } = latest.current
      const answer = onCommitSelection ? onCommitSelection(next, base) : onChange(next)
      if (answer instanceof Promise && !(await answer)) return false
      committed.current = { selection: next, over: latest.current.stored }
      latest.current.onCommitted?.(next)
      return true
    },
    [latest],
  )

  const queue = useRef<{ count: number; tail: Promise<unknown> }>({ count: 0, tail: Promise.resolve() })
  const runExclusive = useCallback(
    async <Result>(operation: () => Promise<Result>): Promise<Result> => {
      const { current } = queue
      const report = (isPending: boolean) => {
        setPending(isPending)
        latest.current.onPendingChange?.(isPending)
      }
      current.count += 1
      if (current.count === 1) report(true)
      // The first one starts at once: a single save isn't held up.
      const result = current.count === 1 ? operation() : current.tail.then(operation)
      current.tail = result.catch(() => {})
      try {
        return await result
      } finally {
        current.count -= 1
        if (current.count === 0) report(false)
      }
    },
    [latest],
  )
  const awaitHost = useCallback(async () => latest.current.waitForHost?.(), [latest])

  return {
    ...{ latestStored, awaitHost, createdOptions, setCreatedOptions, mergedOptions, mergedField },
    ...{ pending, createError, setCreateError, commit, runExclusive },
  }
}

const has = (options: readonly FieldOption[], { value }: FieldOption) => options.some((one) => one.value === value)

const withOptions = (field: CellField, options: readonly FieldOption[]): CellField => ({
  ...field,
  config: { ...field.config, options },
})

/**
 * The selection with the tag at its end, or without it. Tags whose option was deleted go with the change: the server
 * takes no selection that has one.
 */
export function withTag(
  selection: Selection,
  value: string,
  isOn: boolean,
  options: readonly FieldOption[],
): Selection {
  if (isOn === (selection?.includes(value) ?? false)) return selection
  const isKept = (tag: string) => tag !== value && options.some((option) => option.value === tag)
  const next = [...(selection ?? []).filter(isKept), ...(isOn ? [value] : [])]
  return next.length > 0 ? next : null
}

/** Switches a tag on or off, in the newest selection. Answers whether that was saved. */
export async function toggleTag(writes: LabelWriteState, value: string, isOn: boolean): Promise<boolean> {
  const { mergedField, mergedOptions, latestStored, commit, runExclusive } = writes
  const base = latestStored()
  const next = withTag(base, value, isOn, mergedOptions)
  const drop = (error: string) => {
    log.warn('field_cell.labels_drift_drop', { fieldId: mergedField.id, attempted: next, error })
    return false
  }
  if (next === base) return true
  const refusal = validateFieldValue(mergedField, next)
  if (refusal !== null) return drop(refusal)
  return runExclusive(() => commit(next, base)).catch((error) => drop(String(error)))
}

export type AddedTag =
  | { readonly ok: true }
  /** `unassigned` was created, but isn't on the task. */
  | { readonly ok: false; readonly error?: string; readonly unassigned?: FieldOption }

type AddTagOptions = {
  /** Creates an option of the field. */
  readonly create: (name: string, options: readonly FieldOption[]) => Promise<FieldOption>
  readonly onCreated?: () => void
  readonly assignFailed: (name: string) => string
}

/** Puts the named tag on the task, and creates it when the field has none of that name. Run it through the queue. */
export async function addTag(writes: LabelWriteState, name: string, options: AddTagOptions): Promise<AddedTag> {
  const { latestStored, mergedOptions, mergedField, setCreatedOptions, commit } = writes

  async function select({ value }: FieldOption, options: readonly FieldOption[]): Promise<AddedTag> {
    const base = latestStored()
    const next = withTag(base, value, true, options)
    if (next === base) return { ok: true }
    const refusal = validateFieldValue(withOptions(mergedField, options), next)
    if (refusal !== null) return { ok: false, error: refusal }
    return (await commit(next, base)) ? { ok: true } : { ok: false, error: LABEL_SELECT_FAILED_COPY }
  }
  try {
    const match = matchOption(mergedOptions, name)
    if (match) return await select(match, mergedOptions)

    // Nothing is created that the task couldn't take.
    const preview = addOptionFromLabel(mergedOptions, name)
    const next = withTag(latestStored(), preview.option?.value ?? '', true, preview.options)
    const refusal = validateFieldValue(withOptions(mergedField, preview.options), next)
    if (refusal !== null) return { ok: false, error: refusal }

    const created = await options.create(name, mergedOptions)
    setCreatedOptions((all) => (has(all, created) ? all : [...all, created]))
    options.onCreated?.()
    const added = await select(created, [...mergedOptions, created]).catch(() => null)
    return added?.ok ? added : { ok: false, error: options.assignFailed(created.label), unassigned: created }
  } catch (error) {
    return { ok: false, error: error instanceof Error ? error.message : undefined }
  }
}
