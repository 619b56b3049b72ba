import { Toast } from '../../shared/overlays/toast'
import { UNDO_COPY } from './tasks-copy'

/** `message` says what was changed. */
export type UndoOffer = { readonly message: string; readonly run: () => void }

type TasksNoteProps = {
  readonly text: string
  readonly undo: UndoOffer | null
  /** A failure stays as long as a note with an undo. */
  readonly isError?: boolean
  /** Called when its time is up, and after an undo. */
  readonly onClose: () => void
}

/** The toast of the task screens. Give each note a `key` of its own, so that it gets its full time. */
export function TasksNote({ text, undo, isError, onClose }: TasksNoteProps) {
  const action = undo && { label: UNDO_COPY.undo, run: undo.run }
  return <Toast text={text} action={action} isError={isError} onClose={onClose} />
}
