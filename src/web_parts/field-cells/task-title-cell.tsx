import { type KeyboardEvent, type MouseEvent, useCallback, useLayoutEffect, useRef, useState } from 'react'
import { TASK_TITLE_MAX } from '../../bridge/tasks/task-change'
import { cx } from '../../renderer/shared/cx'
import { InlineField } from '../../renderer/shared/fields/inline-field'
import { useLatest } from '../../renderer/shared/use-latest'
import { useRowReadOnly, useTaskRowV9 } from './row-look'

const TITLE_COPY = {
  edit: (title: string) => `Edit title for ${title}`,
  open: (title: string) => `Open ${title}`,
  editTip: 'Edit title',
  openTip: 'Open task',
  openChip: 'Open',
  editHint: '✎',
  box: 'Task title',
}

type TitleEditorProps = {
  readonly task: { readonly id: string; readonly title: string }
  readonly onOpen: () => void
  /** Gets a new title, trimmed. */
  readonly onCommit: (title: string) => void
  readonly clickToRename?: boolean
  /** The row shows a title of its own on phones. */
  readonly phoneRow?: boolean
  readonly finished?: boolean
  /** With `onRenamingChange`: the host decides whether the title is being edited. */
  readonly renaming?: boolean
  readonly onRenamingChange?: (renaming: boolean) => void
}

/** A task's title, which opens the task or becomes a box. */
export function TitleEditor(props: TitleEditorProps) {
  const { task, onOpen, clickToRename = false, phoneRow = false, finished = false, renaming, onRenamingChange } = props
  const { id, title } = task
  const isV9 = useTaskRowV9()
  const isReadOnly = useRowReadOnly()
  const [ownRenaming, setOwnRenaming] = useState(false)
  const { refocusNext, titleRef } = useTitleRefocus()

  function setRenaming(next: boolean) {
    setOwnRenaming(next)
    onRenamingChange?.(next)
  }
  const look = cx('truncate', finished && 'text-muted line-through')
  const phoneTitle = phoneRow && (
    <button
      type="button"
      aria-label={title}
      data-title={title}
      data-testid={`task-row-phone-open-${id}`}
      onClick={alone(onOpen)}
      className={cx('min-w-0 text-left sm:hidden', look)}
    >
      {title}
    </button>
  )
  const desktopOnly = phoneRow && 'max-sm:hidden'

  if (renaming ?? ownRenaming) {
    return (
      <>
        {phoneTitle}
        <TitleBox
          {...props}
          keepsKeys={isV9}
          onClose={(byKey) => {
            if (byKey) refocusNext()
            setRenaming(false)
          }}
          className={cx(desktopOnly)}
        />
      </>
    )
  }

  const renames = clickToRename && !isV9 && !isReadOnly
  const hasOpenChip = clickToRename && !isV9
  const hasEditHint = !clickToRename && !isReadOnly
  const rename = () => setRenaming(true)
  return (
    <span className="flex h-full min-w-0 grow items-center gap-1">
      {phoneTitle}
      <button
        ref={titleRef}
        type="button"
        aria-label={isReadOnly ? undefined : (renames ? TITLE_COPY.edit : TITLE_COPY.open)(title)}
        data-tip={title}
        data-testid={`task-row-title-${id}`}
        onClick={alone(renames ? rename : onOpen)}
        className={cx(
          'min-w-0 rounded-control text-left -outline-offset-2 hover:underline focus-visible:underline',
          look,
          desktopOnly,
        )}
      >
        <span dir="auto">{title}</span>
      </button>
      {(hasOpenChip || hasEditHint) && (
        <button
          type="button"
          aria-label={(hasOpenChip ? TITLE_COPY.open : TITLE_COPY.edit)(title)}
          data-tip={hasOpenChip ? TITLE_COPY.openTip : TITLE_COPY.editTip}
          data-testid={hasOpenChip ? `task-row-open-${id}` : `task-row-edit-hint-${id}`}
          onClick={alone(hasOpenChip ? onOpen : rename)}
          className={cx(
            'shrink-0 rounded-control px-1.5 text-secondary copied:select-none opacity-0 type-caption -outline-offset-2 hover:text-primary focus-visible:opacity-100 group-focus-within/row:opacity-100 group-hover/row:opacity-100 any-pointer-coarse:opacity-100',
            hasOpenChip && 'border border-border bg-surface',
            desktopOnly,
          )}
        >
          {hasOpenChip ? TITLE_COPY.openChip : <span aria-hidden>{TITLE_COPY.editHint}</span>}
        </button>
      )}
    </span>
  )
}

/** The row around a cell doesn't see its clicks. */
const alone = (act: () => void) => (event: MouseEvent) => {
  event.stopPropagation()
  act()
}

/** After the next change of the title cell the focus is on its title again. */
function useTitleRefocus() {
  const isPending = useRef(false)
  const titleRef = useCallback((title: HTMLElement | null) => {
    if (!title || !isPending.current) return
    isPending.current = false
    title.focus()
  }, [])
  function refocusNext() {
    isPending.current = true
  }
  return { refocusNext, titleRef }
}

type TitleBoxProps = Pick<TitleEditorProps, 'task' | 'onCommit'> & {
  /** Enter and Escape don't reach the row. */
  readonly keepsKeys: boolean
  readonly onClose: (byKey: boolean) => void
  readonly className: string
}

function TitleBox({ task: { title }, onCommit, keepsKeys, onClose, className }: TitleBoxProps) {
  const [typed, setTyped] = useState<string | null>(null)
  /** Enter saves, and the box may lose the focus afterwards. */
  const isSettled = useRef(false)
  const isByKey = useRef(false)
  const boxRef = useRef<HTMLSpanElement>(null)

  function save() {
    if (isSettled.current) return
    isSettled.current = true
    const text = typed?.trim()
    if (text && text !== title) onCommit(text)
  }
  // A box that is removed while it has the focus, as by a shortcut to another area, gets no blur. A layout effect ends
  // before the frame tells of another workspace, so the title is saved in its own.
  const latestSave = useLatest(save)
  useLayoutEffect(() => () => latestSave.current(), [latestSave])

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it keeps the events of the box from the row.
    <span
      ref={boxRef}
      onClick={(event) => event.stopPropagation()}
      onKeyDownCapture={(event) => {
        isByKey.current = event.key === 'Enter'
      }}
      onKeyDown={keepsKeys ? keepKey : undefined}
      className={cx('flex min-w-0 grow', className)}
    >
      <InlineField
        aria-label={TITLE_COPY.box}
        data-tip={TITLE_COPY.editTip}
        maxLength={TASK_TITLE_MAX}
        value={typed ?? title}
        onChange={({ target }) => setTyped(target.value)}
        onSave={() => {
          // Hidden by a phone's layout: the text waits.
          if (boxRef.current?.checkVisibility?.() === false) return
          save()
          onClose(isByKey.current)
        }}
        onCancel={() => {
          isSettled.current = true
          onClose(true)
        }}
        className="-mx-1.5 min-h-8 w-0 grow px-1.5!"
      />
    </span>
  )
}

function keepKey(event: KeyboardEvent) {
  if (event.key === 'Enter' || event.key === 'Escape') event.stopPropagation()
}
