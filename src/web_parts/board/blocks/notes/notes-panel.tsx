/*
 * Shows one panel's note for the board's selected week and lets people with edit rights change it.
 * The panel takes its text from the print data, shows a hint while the board has no id, or mounts
 * the live note. The live note gets its text, save state and refusals from useA2uiNote, and passes
 * loading, read-only and refused states before it reaches the editor. Refusals travel both ways:
 * the hook reports its own to the board, and one the board holds counts here too.
 */
import type { ReactNode } from 'react'
import { FoundationButton } from '../../../kit/controls/foundation-button'
import { FoundationTextarea } from '../../../kit/controls/foundation-fields'
import { CardTitle } from '../../charts/card/card-title'
import { ChatCard } from '../../charts/card/chat-card'
import { type A2uiBoardContext, useA2uiBoard } from '../../contract/board-context'
import { useA2uiPrint } from '../../contract/board-print'
import { ownEntry } from '../../contract/surface-spec'
import {
  A2UI_NOTE_MAX_LENGTH,
  A2UI_NOTES_EMPTY,
  A2UI_NOTES_FULL,
  A2UI_NOTES_LOAD_FAILED,
  A2UI_NOTES_LOADING,
  A2UI_NOTES_PREVIEW_HINT,
  A2UI_NOTES_READ_ONLY,
  A2UI_NOTES_SAVED,
  a2uiNotesRefused,
  a2uiNotesWeekLabel,
} from './note-copy'
import { useA2uiNote } from './use-a2ui-note'

/** A text that the people of a board keep for each week. */
export function A2uiNotesPanel({ id, title }: { readonly id: string; readonly title: string }) {
  // Print data comes before the board. A printed panel doesn't mount BoardNote, so the note's hook
  // never runs, and an id without an entry prints as an empty week.
  const print = useA2uiPrint()
  const board = useA2uiBoard()
  return (
    <ChatCard>
      <div className="p-4">
        <CardTitle>{title}</CardTitle>
        {print ? (
          <ReadOnlyNote body={ownEntry(print.notes, id) ?? ''} />
        ) : board.dashboardId === null ? (
          <p className="text-muted">{A2UI_NOTES_PREVIEW_HINT}</p>
        ) : (
          <BoardNote id={id} dashboardId={board.dashboardId} board={board} />
        )}
      </div>
    </ChatCard>
  )
}

type BoardNoteProps = { readonly id: string; readonly dashboardId: string; readonly board: A2uiBoardContext }

function BoardNote({ id, dashboardId, board }: BoardNoteProps) {
  const { selectedWeekStart: weekStart, canEdit, viewerIsGuest } = board
  const note = useA2uiNote({ dashboardId, panelKey: id, weekStart }, { onRefused: board.reportRefusal, viewerIsGuest })
  // 'gone' from either side wins: a note refused as 'forbidden' on a board that is 'gone' gives
  // 'gone'. Otherwise the note's own refusal comes before the board's.
  const refusal = [note.refusal, board.refusal].includes('gone') ? 'gone' : (note.refusal ?? board.refusal)
  // Null means not loaded, while an empty string is a loaded week without a note. A plain falsy
  // test would leave empty weeks loading for good.
  if (note.savedBody === null) {
    if (!note.loadError) return <p role="status">{A2UI_NOTES_LOADING}</p>
    return (
      <div className="grid justify-items-start gap-2">
        <p role="alert">{A2UI_NOTES_LOAD_FAILED}</p>
        <FoundationButton size="sm" onClick={note.retryLoad}>
          Try again
        </FoundationButton>
      </div>
    )
  }
  // Comes before the refusal, so people who couldn't edit anyway see the saved text and no alert.
  if (!canEdit) {
    return (
      <ReadOnlyNote body={note.savedBody}>
        <Caption>{A2UI_NOTES_READ_ONLY}</Caption>
      </ReadOnlyNote>
    )
  }
  // Shows `text` and not `savedBody`, so that words typed before the refusal stay on screen and
  // can be copied.
  if (refusal) {
    return (
      <ReadOnlyNote body={note.text}>
        <p role="alert" className="text-destructive type-caption">
          {a2uiNotesRefused(refusal, viewerIsGuest)}
        </p>
        {refusal === 'forbidden' && <Caption>{A2UI_NOTES_READ_ONLY}</Caption>}
      </ReadOnlyNote>
    )
  }
  return <NoteEditor note={note} label={a2uiNotesWeekLabel(weekStart)} />
}

type NoteEditorProps = { readonly note: ReturnType<typeof useA2uiNote>; readonly label: string }

/**
 * Keeps no state of its own. The draft and its save status come from the hook called in BoardNote,
 * so a draft isn't dropped when the loading line replaces the editor.
 */
function NoteEditor({ note, label }: NoteEditorProps) {
  const { text, setText, dirty, saveStatus, saveError, save } = note
  const isSaving = saveStatus === 'saving'
  // Null leaves the button usable; a text disables it and says why. A running save is named first,
  // whether or not the draft has changed since.
  const reason = isSaving ? 'Saving your note' : dirty ? null : 'No changes to save'
  // "Saved" goes away with the next change, because it also needs a draft that isn't dirty. Its
  // status paragraph stays in place while empty, so that screen readers notice when the text
  // arrives.
  return (
    <div className="grid gap-2">
      <FoundationTextarea
        field={{ size: 'w-full', padding: 'px-3 py-2', className: 'resize-y' }}
        rows={4}
        name="note"
        autoComplete="off"
        maxLength={A2UI_NOTE_MAX_LENGTH}
        placeholder={label}
        aria-label={label}
        value={text}
        onChange={(event) => setText(event.target.value)}
      />
      {text.length >= A2UI_NOTE_MAX_LENGTH && <Caption>{A2UI_NOTES_FULL}</Caption>}
      <div className="flex items-start justify-between gap-3">
        <div className="min-w-0 type-caption">
          {saveStatus === 'error' && (
            <p role="alert" className="text-destructive">
              {saveError}
            </p>
          )}
          <p role="status" className="text-muted">
            {saveStatus === 'saved' && !dirty ? A2UI_NOTES_SAVED : ''}
          </p>
        </div>
        <FoundationButton tone="primary" size="sm" busy={isSaving} disabledReason={reason} onClick={save}>
          {isSaving ? 'Saving…' : 'Save'}
        </FoundationButton>
      </div>
    </div>
  )
}

type ReadOnlyNoteProps = { readonly body: string; readonly children?: ReactNode }

/**
 * Trimming only decides whether there is something to show: a body of blanks counts as empty, and
 * any other keeps its spaces and line breaks.
 */
function ReadOnlyNote({ body, children }: ReadOnlyNoteProps) {
  return (
    <div className="grid gap-2">
      {body.trim() ? (
        <p className="wrap-anywhere whitespace-pre-wrap">{body}</p>
      ) : (
        <p className="text-muted">{A2UI_NOTES_EMPTY}</p>
      )}
      {children}
    </div>
  )
}

function Caption({ children }: { readonly children: ReactNode }) {
  return <p className="text-muted type-caption">{children}</p>
}
