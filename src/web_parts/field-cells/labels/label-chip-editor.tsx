/*
 * Edits one tag of a field in a popover: its name, its colour, and whether this task carries it. A
 * new name or colour enters a queue in persist, which runs one save after another, and a save
 * sends the field's whole list through patchFieldOptions. The stored list that comes back becomes
 * the base of the next save and goes to the parent. The name box holds its own draft and hands it
 * over on Enter, blur or removal, unless Escape has set the ref that stops it. A failure is shown
 * in the popover while it is open, and otherwise as a late note.
 */
import { Pencil, Trash2 } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useContext, useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { FieldOption } from '../../../bridge/tasks/field-config'
import { heldBack } from '../../../renderer/shared/controls/held-back'
import { cx } from '../../../renderer/shared/cx'
import { isEnter } from '../../../renderer/shared/fields/typing-keys'
import { StripIcon } from '../../../renderer/shared/icons/strip-icon'
import { lateNoteFromHere, withSubject } from '../../../renderer/shared/navigation/late-notes'
import { useLatest } from '../../../renderer/shared/use-latest'
import { Popover } from '../../kit/overlays/anchored-popover'
import type { ElementRef } from '../../kit/overlays/place-anchored-panel'
import { CellError } from '../custom/cell-error'
import { normalizeOptionLabel } from '../option-values'
import { FieldOptionsChangedError, FieldOptionsFetch, patchFieldOptions } from './field-option-writes'
import { LabelColorSwatches, presetForColorOrFallback } from './label-colors'

const SAVE_FAILED = "Couldn't save the tag."
const LABEL_COLOR_HEADING = 'Color'
const LABEL_RENAME_COPY = 'Rename'
const LABEL_REMOVE_FROM_TASK_COPY = 'Remove from task'
const EDITOR_COPY = { edit: (label: string) => `Edit tag ${label}`, name: 'Tag name' }

type LabelChipEditorProps = {
  readonly open: boolean
  readonly onClose: () => void
  readonly anchorRef: ElementRef
  readonly fieldId: string
  readonly option: FieldOption
  /** All options of the field. */
  readonly options: readonly FieldOption[]
  readonly onOptionsPatched: (stored: readonly FieldOption[]) => void
  readonly onRemoveFromTask: () => void
  readonly busy?: boolean
  readonly busyReason?: string
  /**
   * Called with true when a change enters an empty queue and with false when the queue has run
   * dry, not once per save.
   */
  readonly onPendingChange?: (pending: boolean) => void
  /** Somebody else changed the field: it must be read again. */
  readonly onStale: () => void
}

/** Renames and colours a tag, for every task at once, or takes it off this one. */
export function LabelChipEditor(props: LabelChipEditorProps) {
  const { open, onClose, anchorRef, fieldId, option, onRemoveFromTask, busy = false, busyReason } = props
  const nameRef = useRef<HTMLInputElement>(null)
  // A ref, because commit reads it during the blur or removal that Escape brings about, before
  // another render could pass a new value down.
  const isDismissed = useRef(false)
  const { error, persist } = useTagSaves(props)
  const held = busy ? heldBack(busyReason) : null

  return (
    <Popover
      anchorRef={anchorRef}
      open={open}
      onClose={onClose}
      onEscape={() => {
        // Has to be set before the focus moves: focusing the anchor blurs the name box, and its
        // commit would otherwise save the draft that Escape is meant to drop.
        isDismissed.current = true
        anchorRef.current?.focus()
        onClose()
      }}
      onReady={() => {
        // The ref outlives a closed popover, so a true left by an earlier Escape would make commit
        // drop the next name too.
        isDismissed.current = false
        nameRef.current?.focus()
      }}
      align="start"
      ariaLabel={EDITOR_COPY.edit(option.label)}
      testId={`label-chip-editor-${fieldId}`}
      className="flex w-72 flex-col gap-1"
    >
      <div className="flex items-center gap-2 rounded-control border border-border px-2">
        <span
          aria-hidden
          className={cx('size-4 shrink-0 rounded-tick', presetForColorOrFallback(option.color).chipClassName)}
        />
        <TagNameBox
          nameRef={nameRef}
          label={option.label}
          busy={busy}
          busyReason={busyReason}
          isDismissed={isDismissed}
          onRename={(label) => persist({ label })}
        />
      </div>
      <p className="px-1 pt-1 text-muted type-label">{LABEL_COLOR_HEADING}</p>
      <div className="grid grid-cols-6">
        <LabelColorSwatches
          variant="chip"
          selectedColor={option.color}
          onPick={(color) => persist({ color })}
          disabled={busy}
          disabledReason={busyReason}
        />
      </div>
      <hr className="border-border" />
      <EditorAction icon={Pencil} held={held} onClick={() => nameRef.current?.focus()}>
        {LABEL_RENAME_COPY}
      </EditorAction>
      <EditorAction
        icon={Trash2}
        held={held}
        danger
        onClick={() => {
          // isDismissed stays false here, so a name typed before this press is still saved for the
          // field.
          onRemoveFromTask()
          onClose()
        }}
      >
        {LABEL_REMOVE_FROM_TASK_COPY}
      </EditorAction>
      {error && <CellError message={error} className="whitespace-normal px-1" />}
    </Popover>
  )
}

type EditorActionProps = {
  readonly icon: typeof Pencil
  readonly held: ReturnType<typeof heldBack>
  readonly danger?: boolean
  readonly onClick: () => void
  readonly children: ReactNode
}

function EditorAction({ icon, held, danger = false, onClick, children }: EditorActionProps) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={cx(
        'flex min-h-8 items-center gap-2 rounded-control px-2 -outline-offset-2 unusable:cursor-not-allowed unusable:opacity-50 usable:hover:bg-hover any-pointer-coarse:min-h-11',
        danger ? 'text-destructive' : 'text-secondary',
      )}
      {...held}
    >
      <StripIcon icon={icon} size={16} />
      {children}
    </button>
  )
}

type TagNameBoxProps = {
  readonly nameRef: React.RefObject<HTMLInputElement | null>
  readonly label: string
  readonly busy: boolean
  readonly busyReason: string | undefined
  /** Set by Escape, which drops what was typed. */
  readonly isDismissed: { readonly current: boolean }
  readonly onRename: (label: string) => void
}

/** Saves the typed name when it loses the focus or is removed, whichever comes first. */
function TagNameBox({ nameRef, label, busy, busyReason, isDismissed, onRename }: TagNameBoxProps) {
  // Takes the label at mount. A label that changes later doesn't overwrite what is being typed,
  // though commit compares with the new one.
  const [draft, setDraft] = useState(label)
  /** Not sent again by a removal that follows a blur. */
  const asked = useRef(label)

  // With the label "Bug" and a draft that normalizes to "Bugs", a blur puts "Bugs" in asked and
  // sends it. If the box is then removed, the second call finds the same name in asked and stops.
  function commit() {
    if (busy || isDismissed.current) return
    const name = normalizeOptionLabel(draft)
    if (name === '' || name === label) return setDraft(label)
    if (name === asked.current) return
    // Marked before the answer is known, so a save that fails isn't sent again by the next blur.
    asked.current = name
    onRename(name)
  }
  // A press outside the popover removes the box before it loses the focus.
  const latestCommit = useLatest(commit)
  // Going through the ref gives the cleanup the draft of the last render. The commit of the first
  // render would still see the label that the box began with.
  useEffect(() => () => latestCommit.current(), [latestCommit])

  function onKeyDown(event: KeyboardEvent) {
    if (!isEnter(event)) return
    event.preventDefault()
    asked.current = label // Enter tries again what has failed.
    commit()
  }
  return (
    <input
      ref={nameRef}
      type="text"
      dir="auto"
      autoComplete="off"
      aria-label={EDITOR_COPY.name}
      data-tip={busy ? busyReason : undefined}
      readOnly={busy}
      value={draft}
      onChange={({ target }) => setDraft(target.value)}
      onKeyDown={onKeyDown}
      onBlur={commit}
      className="min-h-8 w-0 grow bg-transparent text-primary outline-hidden read-only:cursor-not-allowed read-only:text-secondary any-pointer-coarse:min-h-11"
    />
  )
}

/**
 * Spread over the tag in save, so changing one member keeps the other as the newest list has it.
 */
type TagChange = { readonly label: string } | { readonly color: string }

/** Saves one change after the other, each built on the list that the one before it left. */
function useTagSaves(props: LabelChipEditorProps) {
  const { open, fieldId, option, options, busy = false } = props
  const fetch = useContext(FieldOptionsFetch)
  const latest = useLatest(props)
  const [error, setError] = useState<string | null>(null)
  // What the next save is built on. A finished save writes it directly, so a queued one needn't
  // wait for the parent to pass the new list down.
  const newest = useRef({ option, options })
  useLayoutEffect(() => {
    newest.current = { option, options }
  }, [option, options])
  // The count covers the waiting and the running saves; tail settles when the last of them has.
  const saves = useRef<{ count: number; tail: Promise<unknown> }>({ count: 0, tail: Promise.resolve() })

  const isShown = useRef(open)
  useLayoutEffect(() => {
    isShown.current = open
    return () => {
      isShown.current = false
    }
  }, [open])

  async function save(change: TagChange, noteLater: (message: string) => void) {
    setError(null)
    // Read when the save starts, not when it was asked for. After a rename and a quick recolour,
    // the second save reads the list with the new name and doesn't put the old one back.
    const { option, options } = newest.current
    const next = options.map((one) => (one.value === option.value ? { ...one, ...change } : one))
    try {
      const stored = await patchFieldOptions(fieldId, next, options, SAVE_FAILED, fetch)
      newest.current = { options: stored, option: stored.find(({ value }) => value === option.value) ?? option }
      latest.current.onOptionsPatched(stored)
    } catch (failure) {
      const sentence = failure instanceof Error ? failure.message : SAVE_FAILED
      // A closed or unmounted editor has no place for the sentence, so it goes out as a note that
      // names the tag.
      if (isShown.current) setError(sentence)
      else noteLater(withSubject(sentence, option.label))
      if (failure instanceof FieldOptionsChangedError) latest.current.onStale()
    }
  }
  function persist(change: TagChange) {
    if (busy) return
    const { current } = saves
    const noteLater = lateNoteFromHere()
    current.count += 1
    if (current.count === 1) latest.current.onPendingChange?.(true)
    // A failed write is caught in save, so the changes queued behind it still run. Two quick
    // changes take the count through 1, 2, 1, 0: true is reported at the first 1 and false at 0.
    current.tail = current.tail
      .then(() => save(change, noteLater))
      .finally(() => {
        current.count -= 1
        if (current.count === 0) latest.current.onPendingChange?.(false)
      })
  }
  return { error, persist }
}
