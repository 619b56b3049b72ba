import { EditorContent, useEditor } from '@tiptap/react'
import { useEffect, useState } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { cx } from '../../../renderer/shared/cx'
import { FormError } from '../../../renderer/shared/fields/form-error'
import { PANEL_COPY } from '../../../renderer/shared/tasks/panel-copy'
import { UNSENT_TEXT_ATTRIBUTE } from '../../../renderer/shared/unsent/unsent-text'
import { DOCUMENT_BODY_CLASS } from '../document-body'
import { DescriptionAside } from './description-aside'
import { descriptionExtensions } from './description-extensions'
import { type Description, useDescriptionDraft } from './use-description-draft'

const SAVE_NOTES = { restored: PANEL_COPY.descriptionRestored, replaces: PANEL_COPY.descriptionReplaces }
const FIELD_LOOK =
  'rounded-control border border-border bg-surface transition-colors duration-80 not-focus-within:hover:border-edge focus-within:border-primary focus-within:ring-1 focus-within:ring-primary *:min-h-24 *:px-3 *:py-2'

export type DescriptionEditorProps = Description & {
  /** Puts the caret at the end. */
  readonly focus: boolean
}

/** The editor of a task's description. Unlike a document, it is saved only when the person says so. */
export function DescriptionEditor(props: DescriptionEditorProps) {
  return <EditorOfTask key={props.taskId} {...props} />
}

function EditorOfTask({ focus, ...description }: DescriptionEditorProps) {
  const { taskId, canEdit } = description
  const [extensions] = useState(descriptionExtensions)
  const [content] = useState(description.value)
  const editor = useEditor(
    {
      extensions,
      content,
      editable: canEdit,
      injectCSS: false,
      immediatelyRender: false,
      editorProps: {
        attributes: {
          class: `${DOCUMENT_BODY_CLASS} type-body`,
          'aria-label': PANEL_COPY.description,
          'aria-multiline': 'true',
          // Also where it can't be edited, so that the keyboard reaches it.
          tabindex: '0',
        },
        // The starter kit would add a line break.
        handleKeyDown: (_view, event) => isSaveKey(event),
      },
    },
    [taskId],
  )
  const { place, dirty, phase, failed, saveNote, save, cancel, takeText } = useDescriptionDraft(editor, description)
  const isSaving = phase === 'saving'

  useEffect(() => {
    editor?.setEditable(canEdit, false)
    editor?.view.dom.setAttribute('aria-readonly', String(!canEdit))
  }, [editor, canEdit])
  useEffect(() => {
    // A long text is read from its beginning. The first letter brings the caret into sight.
    if (focus && canEdit) editor?.commands.focus('end', { scrollIntoView: false })
  }, [editor, focus, canEdit])

  /** The buttons go once the text is clean, and the focus must not go with them. */
  const fromButton = (action: () => unknown) => () => {
    editor?.view.focus()
    action()
  }
  const takeMine = (text: string) => fromButton(() => takeText(text, 'replaces'))()

  return (
    <div {...(dirty && { [UNSENT_TEXT_ATTRIBUTE]: '' })} className="grid grid-cols-1 gap-2">
      {canEdit && <DescriptionAside place={place} disabled={isSaving} onUse={takeMine} />}
      <EditorContent
        editor={editor}
        className={cx(canEdit && FIELD_LOOK)}
        onKeyDown={(event) => {
          if (isSaveKey(event)) void save()
          if (event.key !== 'Escape' || event.nativeEvent.isComposing) return
          event.stopPropagation() // Or the panel would close.
          editor?.view.dom.blur()
          // From the body, Tab would start over at the top of the window.
          event.currentTarget.parentElement?.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true })
        }}
      />
      {failed && <FormError>{PANEL_COPY.descriptionNotSaved}</FormError>}
      {canEdit && (dirty || phase !== 'idle') && (
        <div className="flex min-h-7 items-center gap-2">
          <p role="status" className="grow text-muted type-caption">
            {dirty ? saveNote && SAVE_NOTES[saveNote] : PANEL_COPY.saved}
          </p>
          {dirty && (
            <>
              <Button variant="secondary" size="small" disabled={isSaving} onClick={fromButton(cancel)}>
                {PANEL_COPY.cancel}
              </Button>
              <Button variant="primary" size="small" disabled={isSaving} onClick={fromButton(save)}>
                {isSaving ? PANEL_COPY.saving : PANEL_COPY.save}
              </Button>
            </>
          )}
        </div>
      )}
    </div>
  )
}

function isSaveKey({ key, ctrlKey, metaKey }: Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'metaKey'>): boolean {
  return key === 'Enter' && (ctrlKey || metaKey)
}
