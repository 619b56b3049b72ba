import { type FormEvent, useState } from 'react'
import { TIME_NOTE_MAX, type TimeEntry } from '../../../../bridge/tasks/task-detail'
import { Button } from '../../../shared/controls/button'
import { TextField } from '../../../shared/fields/text-field'
import { takesEscape } from '../../../shared/fields/typing-keys'
import { formatDuration, parseDuration } from '../../../shared/tasks/durations'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'

export type EntryValues = { readonly durationMs: number; readonly startedOn: string; readonly description: string }

type EntryFormProps = {
  readonly today: string
  /** The entry to change. Without it, the form adds one. */
  readonly entry?: TimeEntry
  readonly busy: boolean
  readonly onSubmit: (values: EntryValues) => void
  readonly onCancel: () => void
}

export function EntryForm({ today, entry, busy, onSubmit, onCancel }: EntryFormProps) {
  const [length, setLength] = useState(entry ? formatDuration(entry.durationMs) : '')
  const [isInvalid, setInvalid] = useState(false)
  const [day, setDay] = useState(entry?.startedAt?.slice(0, 10) ?? today)
  const [note, setNote] = useState(entry?.description ?? '')

  function submit(event: FormEvent) {
    event.preventDefault()
    const durationMs = parseDuration(length)
    if (durationMs === null) setInvalid(true)
    else if (!busy) onSubmit({ durationMs, startedOn: day, description: note.trim() })
  }

  return (
    <form
      onSubmit={submit}
      onKeyDown={(event) => takesEscape(event) && onCancel()}
      className="my-2 grid grid-cols-2 items-start gap-3 rounded-card border border-border p-3"
    >
      <TextField
        autoFocus
        label={PANEL_COPY.timeLength}
        placeholder={PANEL_COPY.timeLengthHint}
        autoComplete="off"
        error={isInvalid ? PANEL_COPY.durationInvalid : null}
        value={length}
        onChange={({ target }) => {
          setLength(target.value)
          setInvalid(false)
        }}
      />
      {!entry && (
        <TextField
          type="date"
          required
          max={today}
          label={PANEL_COPY.timeDay}
          value={day}
          onChange={({ target }) => setDay(target.value)}
        />
      )}
      <TextField
        label={PANEL_COPY.timeNote}
        placeholder={PANEL_COPY.timeNoteHint}
        maxLength={TIME_NOTE_MAX}
        autoComplete="off"
        value={note}
        onChange={({ target }) => setNote(target.value)}
        className="col-span-2"
      />
      <div className="col-span-2 flex justify-end gap-2">
        <Button variant="secondary" size="small" onClick={onCancel}>
          {PANEL_COPY.cancel}
        </Button>
        <Button type="submit" size="small" busy={busy}>
          {entry ? PANEL_COPY.saveTime : PANEL_COPY.addTime}
        </Button>
      </div>
    </form>
  )
}
