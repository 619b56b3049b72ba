/*
 * A form for adding a time entry or changing one. Its boxes start from text left behind earlier,
 * else from the entry, else empty with today's date. It neither saves nor closes itself: the
 * parent gets the values and decides, so a refused entry can keep its form. Text that differs from
 * the stored entry is handed to the parent when the form goes.
 */
import { type FormEvent, useEffect, useEffectEvent, useState } from 'react'
import { TIME_NOTE_MAX, type TimeEntry } from '../../../../bridge/tasks/task-detail'
import { Button } from '../../../shared/controls/button'
import { TextField } from '../../../shared/fields/text-field'
import { takesEscape } from '../../../shared/fields/typing-keys'
import { formatDuration, parseDuration } from '../../../shared/tasks/durations'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'

export type EntryValues = { readonly durationMs: number; readonly startedOn: string; readonly description: string }
/** What stands in the form's boxes. */
export type TypedEntry = { readonly length: string; readonly day: string; readonly note: string }

type EntryFormProps = {
  readonly today: string
  /** The entry to change. Without it, the form adds one. */
  readonly entry?: TimeEntry
  /** What the form held when its task was left. It then comes back without taking the focus. */
  readonly typed?: TypedEntry
  readonly busy: boolean
  readonly onSubmit: (values: EntryValues) => void
  readonly onCancel: () => void
  /** Takes what was typed when the form goes. */
  readonly onGone: (typed: TypedEntry) => void
}

export function EntryForm({ today, entry, typed, busy, onSubmit, onCancel, onGone }: EntryFormProps) {
  // Serves as the starting text and as the measure of whether anything was typed. An entry of
  // 60,000 ms gives "1m".
  const storedLength = entry ? formatDuration(entry.durationMs) : ''
  const storedNote = entry?.description ?? ''
  // `??` and not `||`, so a box that was emptied on purpose comes back empty and not with the
  // stored text.
  const [length, setLength] = useState(typed?.length ?? storedLength)
  const [isInvalid, setInvalid] = useState(false)
  // The first ten characters of the timestamp are its day: "2026-03-07T09:30" gives "2026-03-07".
  // An entry without a start falls back to today.
  const [day, setDay] = useState(typed?.day ?? entry?.startedAt?.slice(0, 10) ?? today)
  const [note, setNote] = useState(typed?.note ?? storedNote)

  // An effect event reads the state of the latest render. A plain closure in the effect below
  // would hand over the text from the first one.
  const handOver = useEffectEvent(() => {
    if (length !== storedLength || note !== storedNote) onGone({ length, day, note })
  })
  // With no dependencies the cleanup runs when the form is unmounted, not after a keystroke.
  useEffect(() => () => handOver(), [])

  function submit(event: FormEvent) {
    event.preventDefault()
    const durationMs = parseDuration(length)
    // A length that can't be read is marked even while a save is under way. A readable one is
    // dropped while busy, so a second Enter doesn't submit twice.
    if (durationMs === null) setInvalid(true)
    else if (!busy) onSubmit({ durationMs, startedOn: day, description: note.trim() })
  }

  // The day can be chosen only for a new entry. For a change, `day` goes out as it started.
  return (
    <form
      onSubmit={submit}
      onKeyDown={(event) => takesEscape(event) && onCancel()}
      className="my-2 grid grid-cols-2 items-start gap-3 rounded-card border border-border p-3"
    >
      <TextField
        autoFocus={!typed}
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
