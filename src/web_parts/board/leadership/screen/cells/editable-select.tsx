import { type KeyboardEvent, type Ref, useImperativeHandle, useRef } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { controlClass, type Option } from './cell-look'
import { goesToOwnPrompt } from './find-cells'
import { useDraft } from './use-draft'
import { useKeyWalk } from './use-key-walk'

type EditableSelectProps = {
  readonly value: string
  readonly label: string
  readonly options: readonly Option[]
  readonly changed?: boolean
  /** Shows while there is no value. It can't be picked. */
  readonly placeholder?: string
  readonly className?: string
  readonly selectRef?: Ref<HTMLSelectElement>
  readonly onBegin?: () => void
  readonly onCancel?: () => void
  readonly onCommit: (value: string) => void
  readonly onBlur?: () => void
  /** Escape was pressed, and there was no draft to drop. */
  readonly onEscape?: () => void
  readonly resetKey?: number
  /** The cell's id, which its conflict prompt carries too. */
  readonly promptId?: string
}

/** A pick is saved at once. What the keys walk to is saved by Enter, or by leaving the select. */
export function EditableSelect(props: EditableSelectProps) {
  const { value, label, options, changed = false, placeholder, onBegin, onCancel, onCommit, resetKey } = props
  const ref = useRef<HTMLSelectElement>(null)
  useImperativeHandle(props.selectRef, () => ref.current as HTMLSelectElement, []) // It is there once this has mounted.
  const { draft, draftRef, set, discard, escapedBy } = useDraft({ control: ref, onCancel, resetKey })
  const walk = useKeyWalk()
  const shown = draft ?? value
  const isListed = options.some((option) => option.value === shown)

  function commitDraft() {
    const walkedTo = draftRef.current
    if (walkedTo === null) return
    if (walkedTo === value) return discard()
    set(null)
    onCommit(walkedTo)
  }
  function onChange(picked: string) {
    if (walk.isWalk()) {
      if (draftRef.current === null) onBegin?.()
      return set(picked)
    }
    set(null)
    onCommit(picked)
  }
  function onKeyDown(event: KeyboardEvent) {
    walk.noteKey(event.key)
    const hasDraft = draftRef.current !== null
    if (event.key === 'Enter' && hasDraft) {
      event.preventDefault()
      commitDraft()
    }
    if (event.key !== 'Escape') return
    if (hasDraft) {
      event.preventDefault()
      discard()
    } else if (!escapedBy(event.nativeEvent)) props.onEscape?.()
  }

  return (
    <select
      ref={ref}
      aria-label={label}
      value={shown}
      onChange={(event) => onChange(event.target.value)}
      onPointerDown={walk.clear}
      onKeyDown={onKeyDown}
      onBlurCapture={(event) => !goesToOwnPrompt(event.relatedTarget, props.promptId) && commitDraft()}
      onBlur={props.onBlur}
      className={cx(
        controlClass({ changed }),
        'truncate pr-6! bg-position-[right_0.25rem_center] not-focus:not-hover:not-group-hover/row:bg-none!',
        props.className,
      )}
    >
      {placeholder !== undefined && (
        <option value="" disabled>
          {placeholder}
        </option>
      )}
      {/* Otherwise the browser would show the first option, as if it were the value. */}
      {!isListed && !(placeholder !== undefined && shown === '') && (
        <option value={shown} hidden disabled>
          {shown}
        </option>
      )}
      {options.map((option) => (
        <option key={option.value} value={option.value}>
          {option.label}
        </option>
      ))}
    </select>
  )
}
