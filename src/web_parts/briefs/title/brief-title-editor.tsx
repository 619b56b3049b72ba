/*
 * Shows a brief's title as a heading that turns into a text field on a click, or as plain text for
 * somebody who may not change it. The inline hook holds the typed and the saved title and decides
 * when to save. This component draws its state and puts the keyboard focus back when editing ends.
 */
import { useEffect, useRef } from 'react'
import { BRIEF_TITLE_MAX_LENGTH } from '../../../bridge/tasks/brief'
import { cx } from '../../../renderer/shared/cx'
import { FIELD_CLASS } from '../../../renderer/shared/fields/field-class'
import { useInlineTitleEditor } from './use-inline-title-editor'

const TITLE_COPY = { field: 'Brief title', rename: 'Click to rename' }
const HEADING_CLASS = 'w-full min-w-0 wrap-anywhere type-page'

type Props = {
  readonly initialTitle: string
  readonly onSave: (title: string) => Promise<void>
  readonly canManage?: boolean
}

export function BriefTitleEditor({ initialTitle, onSave, canManage = true }: Props) {
  // An error from `onSave` must carry a whole sentence, because it is shown with no prefix.
  const inline = useInlineTitleEditor({ initialTitle, onSave, failureTextIsFinal: true })
  const buttonRef = useRef<HTMLButtonElement>(null)

  // False at first, so a page that has just opened doesn't have its focus moved to the title.
  const wasEditing = useRef(false)
  useEffect(() => {
    // After Enter or Escape the focus went with the field. After a click elsewhere it stays there.
    if (wasEditing.current && document.activeElement === document.body) buttonRef.current?.focus()
    // Set after the check above, which needs the value from before this change: true there and
    // false now means that editing has just ended.
    wasEditing.current = inline.editing
  }, [inline.editing])

  // This return has to stay below the hooks, which React needs in the same order at every render.
  if (!canManage) {
    return (
      <h1 dir="auto" className={cx(HEADING_CLASS, 'py-0.5')}>
        {inline.savedTitle}
      </h1>
    )
  }
  return (
    <h1 className={cx(HEADING_CLASS, '-ml-1.5 flex')}>
      {inline.editing ? (
        <input
          ref={inline.inputRef}
          type="text"
          dir="auto"
          aria-label={TITLE_COPY.field}
          value={inline.title}
          maxLength={BRIEF_TITLE_MAX_LENGTH}
          disabled={inline.saving}
          onChange={(event) => inline.setTitle(event.target.value)}
          onBlur={inline.handleBlur}
          onKeyDown={inline.handleKeyDown}
          className={cx(FIELD_CLASS, 'type-page! h-8 w-full px-1.25!')}
        />
      ) : (
        <button
          ref={buttonRef}
          type="button"
          dir="auto"
          data-tip={TITLE_COPY.rename}
          onClick={inline.startEditing}
          className="rounded-control px-1.5 py-0.5 text-start transition-colors duration-80 hover:bg-hover"
        >
          {inline.savedTitle}
        </button>
      )}
    </h1>
  )
}
