import { useState } from 'react'
import { collapseWhiteSpace } from '../../../../bridge/collapse-white-space'
import type { DescriptionEditorProps } from '../../../../web_parts/editor/description/description-editor'
import { isFirstClick } from '../../../shared/controls/is-first-click'
import { typeAhead } from '../../../shared/focus/type-ahead'
import { keptBriefsNow } from '../../../shared/kept-text/kept-briefs'
import { lazyComponent } from '../../../shared/layout/lazy-component'
import { Bone } from '../../../shared/states/skeleton'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { TaskIcon } from '../../common/task-icon'

const DescriptionEditor = lazyComponent(
  async () => (await import('../../../../web_parts/editor/description/description-editor')).DescriptionEditor,
)

// A "[" ends a label, so that a text full of them isn't searched again from each one.
const PICTURE = /!\[[^[\]]*\]\([^)]*\)/g
const LINK = /\[([^[\]]*)\]\([^)]*\)/g
const BLOCK_MARKER = /^\s{0,3}(?:#{1,6}|[>*+-]|\d+[.)])\s+/gm

type TaskDescriptionProps = Omit<DescriptionEditorProps, 'value' | 'focus'> & {
  /** Null while it is being read. */
  readonly value: string | null
}

/** One line that opens the editor. Once opened, the editor stays mounted, so that collapsing loses nothing typed. */
export function TaskDescription({ value, ...editor }: TaskDescriptionProps) {
  const { taskId, canEdit } = editor
  const [{ open, mounted, asked }, setState] = useState(() => {
    const hasKeptText = canEdit && hasKeptDescription(taskId)
    return { open: hasKeptText, mounted: hasKeptText, asked: false }
  })
  if (value === null) {
    return (
      <div aria-hidden>
        <Bone className="my-2.25 h-3.5 w-2/3" />
      </div>
    )
  }

  const hasText = value.trim() !== ''
  const line = hasText ? descriptionLine(value) : PANEL_COPY.addDescription
  const closedName = hasText ? PANEL_COPY.openDescription(canEdit) : PANEL_COPY.addDescription
  return (
    <section aria-label={PANEL_COPY.description}>
      {open || hasText || canEdit ? (
        <button
          type="button"
          aria-expanded={open}
          aria-description={hasText && !open ? line : undefined}
          onMouseDown={(event) => isFirstClick(event) || event.preventDefault()} // The text has the focus by then.
          onClick={(event) => {
            if (!isFirstClick(event)) return // A double click opens it, too.
            if (!open && canEdit) typeAhead()
            setState({ open: !open, mounted: true, asked: true })
          }}
          className="-mx-2 flex min-h-8 w-[calc(100%+1rem)] items-center gap-2 rounded-control px-2 text-secondary -outline-offset-2 transition-colors duration-80 hover:bg-hover any-pointer-coarse:min-h-11"
        >
          <TaskIcon name={open ? 'caret' : 'text'} className={open ? 'size-3.5 rotate-180' : 'size-3.5 text-muted'} />
          <span aria-hidden className="truncate">
            {open ? PANEL_COPY.collapse : line}
          </span>
          <span className="sr-only">{open ? PANEL_COPY.collapse : closedName}</span>
        </button>
      ) : (
        <p className="text-muted">{PANEL_COPY.noDescription}</p>
      )}
      {mounted && (
        <div hidden={!open} tabIndex={-1} className="pt-1 outline-hidden">
          <DescriptionEditor
            {...editor}
            value={value}
            focus={open && asked}
            fallback={<p className="text-muted">{PANEL_COPY.descriptionLoading}</p>}
          />
        </div>
      )}
    </section>
  )
}

/** The words of a description on one line, without its markup. */
export function descriptionLine(markdown: string): string {
  const withoutPictures = markdown.replace(PICTURE, ' ')
  const words = withoutPictures
    .replace(LINK, '$1')
    .replace(BLOCK_MARKER, '')
    .replace(/[*_`~]/g, '')
  const fallback = withoutPictures === markdown ? PANEL_COPY.description : PANEL_COPY.descriptionImage
  return collapseWhiteSpace(words) || fallback
}

function hasKeptDescription(taskId: string): boolean {
  return keptBriefsNow().some(
    ({ kind, placeId, text, aside }) => kind === 'task-description' && placeId === taskId && (text || aside.length > 0),
  )
}
