/*
 * Lists the time entries of a task and lets a person add, correct or remove them. The entries come
 * from `time` and aren't copied into state; a finished write hands the owner a whole new list
 * through `onChange`. Each write goes through `run`, which keeps the section busy until the
 * outcome is known, including a second read when no clear answer came. What was typed in a form
 * that goes away is kept under the task's key and put back later, unless its time may already have
 * been added.
 */
import { useEffect, useRef, useState } from 'react'
import type { TaskTime, TimeEntry } from '../../../../bridge/tasks/task-detail'
import { Button } from '../../../shared/controls/button'
import { Pill } from '../../../shared/controls/pill'
import { keyboardStillIn } from '../../../shared/focus/restore-focus'
import { shortDay } from '../../../shared/tasks/days'
import { formatDuration } from '../../../shared/tasks/durations'
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { beginUndoableChange } from '../../../shared/undo-offers'
import { useLatest } from '../../../shared/use-latest'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { TaskIcon } from '../../common/task-icon'
import { useAddOnce } from '../../common/use-add-once'
import { useSayIfGone } from '../../common/use-say-if-gone'
import { logged, mayBeDone, type NotDone } from '../../edits/save-failure'
import { CutText } from '../../pickers/picker-list'
import { useFocusLater } from '../../pickers/use-focus-later'
import { useUnsentComments } from '../conversation/use-unsent-comments'
import { PanelIconButton } from '../panel-frame'
import { FieldError, SectionHead, viewOnlyUnless } from '../panel-parts'
import { EntryForm, type EntryValues, type TypedEntry } from './entry-form'

type TimeRefusal = NotDone<'addTime' | 'editTime' | 'removeTime'>
/** `opened` is the entry as it was when its form opened. */
type OpenForm = ({ readonly kind: 'add' } | { readonly kind: 'change'; readonly opened: TimeEntry }) & {
  /**
   * What the form held when it went away, given to the new form to start from. Absent in a form
   * that was opened by hand.
   */
  readonly typed?: TypedEntry
}

type TimeSectionProps = {
  readonly taskId: string
  /** Null when it couldn't be read. */
  readonly time: TaskTime | null
  readonly canEdit: boolean
  readonly today: string
  readonly onChange: (time: TaskTime) => void
  /** A write may or may not have been made. */
  readonly onUnconfirmed: () => void
}

/** The time spent on a task. One write runs at a time. */
export function TimeSection({ taskId, time, canEdit, today, onChange, onUnconfirmed }: TimeSectionProps) {
  const [form, setForm] = useState<OpenForm | null>(null)
  const [busy, setBusy] = useState(false)
  const [failure, setFailure] = useState<string | null>(null)
  const { ref, focusLater } = useFocusLater<HTMLElement>()
  const sayIfGone = useSayIfGone()
  const { addOnce, forgetTries, isUnconfirmed } = useAddOnce()
  const { followUnsent, keepIfGone } = useUnsentComments(`${taskId} time`)
  /** The form that went while a write was out. */
  const goneForm = useRef<string | null>(null)
  // Null until the time has been read, so a kept form isn't put back before there are entries to
  // show it in.
  const followOnceRead = time && followUnsent
  // A form that is already open wins over the kept one.
  useEffect(() => followOnceRead?.((kept) => setForm((now) => now ?? JSON.parse(kept))), [followOnceRead])
  const entries = time?.entries ?? []
  const latest = useLatest(entries) // A read may land while a write is out.
  // Reads the list at the time of the call, so after an await it includes what a read has brought
  // meanwhile.
  const without = (entryId: string) => latest.current.filter(({ id }) => id !== entryId)

  /** For a change that takes the focused form or row away. */
  function keepFocus() {
    // Call it before the state changes: once the form or row is gone, the focus is no longer
    // inside the section to be found.
    if (keyboardStillIn(ref.current)) focusLater('[data-track-time]')
  }
  function closeForm() {
    forgetTries() // From here on, the same values are another entry.
    keepFocus()
    setForm(null)
  }
  function show(next: readonly TimeEntry[]) {
    // The total is worked out anew from the list, so the two can't drift apart: entries of 60,000
    // and 90,000 ms give 150,000.
    onChange({ entries: next, totalMs: next.reduce((sum, { durationMs }) => sum + durationMs, 0) })
  }
  function fail(answer: TimeRefusal) {
    setFailure(timeFailure(answer))
    sayIfGone(timeFailure(answer))
    // The form went away while this write was out. Now that the write has failed, its text is kept
    // after all, except when an add may still have arrived.
    if (goneForm.current && !isUnconfirmed()) keepIfGone(goneForm.current)
    // An entry that did arrive must show, or the next try would count its time twice.
    if (answer.status === 'unavailable' || answer.status === 'thrown') onUnconfirmed()
  }

  /** Runs a write, and all that looks for it, while the section is busy. */
  async function run<Outcome>(write: () => Promise<Outcome>): Promise<Outcome> {
    beginUndoableChange()
    setBusy(true)
    setFailure(null)
    goneForm.current = null // Its time may have been added.
    // `write` must not reject, or the section would stay busy. The writes given to it turn their
    // failures into an answer with `logged`.
    const outcome = await write()
    setBusy(false)
    return outcome
  }

  /** The entries that the server holds, or null. */
  async function readStored(): Promise<readonly TimeEntry[] | null> {
    const read = await vemra.tasks.detail(taskId).catch(logged('tasks.time_unread'))
    // A task without entries gives an empty list, which is truthy and so passes through. Null
    // therefore means that the entries couldn't be read.
    return (read.status === 'ok' && read.detail.time?.entries) || null
  }

  /** `stored` are the entries that the server holds, if no answer came and `isMade` finds the write in them. */
  async function send<Answer extends { readonly status: string }>(
    request: Promise<Answer>,
    isMade: (entries: readonly TimeEntry[]) => boolean,
  ) {
    return run(async () => {
      const answer = await request.catch(logged('tasks.time_failed'))
      const now = mayBeDone(answer) ? await readStored() : null
      // A list is handed back only when it proves the write. If the read fails or the write isn't
      // in it, `stored` is null and the caller goes by the answer.
      return { answer, stored: now && isMade(now) ? now : null }
    })
  }

  async function add({ description, ...values }: EntryValues) {
    // An empty description is left out of the request, and so out of `content` as well.
    const sent = { ...values, ...(description && { description }) }
    const answer = await run(() =>
      addOnce({
        content: JSON.stringify(sent),
        // Ids are compared because an older entry may have the same length. If 'a' was known and
        // the server now holds 'a' and 'b', both of 60,000 ms, an add of 60,000 finds just 'b'.
        knownIds: () => new Set(latest.current.map(({ id }) => id)),
        send: () => vemra.tasks.addTime(taskId, sent).catch(logged('tasks.time_failed')),
        async findNew(knownIds) {
          const stored = await readStored()
          return stored?.filter(({ id, durationMs }) => !knownIds.has(id) && durationMs === values.durationMs) ?? null
        },
      }),
    )
    // The form stays open on a refusal, so the same values can be sent again.
    if (answer.status !== 'ok' && answer.status !== 'arrived') return fail(answer)
    const entry = answer.status === 'ok' ? answer.entry : answer.found
    show([entry, ...without(entry.id)]) // A read meanwhile may have brought it already.
    closeForm()
  }
  /** Only what the person changed is sent. */
  async function change(opened: TimeEntry, { durationMs, description }: EntryValues) {
    const entryId = opened.id
    // Compared with the entry as it was when the form opened, not as it is now. A colleague's
    // change to the other field is therefore not overwritten. With 60,000 ms and 'Survey' opened
    // and 90,000 typed, only `durationMs: 90_000` is sent.
    const wanted = {
      ...(durationMs !== opened.durationMs && { durationMs }),
      ...(description !== (opened.description ?? '') && { description }),
    }
    // Nothing was changed, so the form closes without a request.
    if (Object.keys(wanted).length === 0) return closeForm()
    // A field that wasn't sent is compared with itself and so matches. The look asks only whether
    // the sent fields are stored.
    const { answer, stored } = await send(vemra.tasks.editTime(taskId, entryId, wanted), (now) =>
      now.some(
        (entry) =>
          entry.id === entryId &&
          (wanted.durationMs ?? entry.durationMs) === entry.durationMs &&
          (wanted.description ?? entry.description ?? '') === (entry.description ?? ''),
      ),
    )
    // Comes before the answer, because `stored` is set just when the answer was unclear but the
    // change was found on the server.
    if (stored) show(stored)
    else if (answer.status === 'ok') {
      show(latest.current.map((entry) => (entry.id === entryId ? answer.entry : entry)))
    } else {
      fail(answer)
      // Other refusals leave the form open for another try. An entry that is gone can't be
      // corrected, so its row and form go while the message stays.
      if (answer.status !== 'entry-gone') return
      show(without(entryId))
    }
    closeForm()
  }
  async function remove(entryId: string) {
    // Also true of an empty list, so removing the last entry can be confirmed.
    const { answer, stored } = await send(vemra.tasks.removeTime(taskId, entryId), (now) =>
      now.every(({ id }) => id !== entryId),
    )
    // An entry that somebody else removed first counts as removed, and no message is shown.
    if (!stored && answer.status !== 'ok' && answer.status !== 'entry-gone') return fail(answer)
    keepFocus()
    show(stored ?? without(entryId))
  }

  // A colleague may have removed the entry whose form is open.
  const hasForm = form?.kind === 'add' || entries.some(({ id }) => id === form?.opened.id)
  function onGone(typed: TypedEntry) {
    const gone = JSON.stringify({ ...form, typed })
    // Time that is being added, or may have been, would come back beside its own entry.
    if (busy) goneForm.current = gone
    else if (!isUnconfirmed()) keepIfGone(gone)
  }
  const formProps = { today, busy, typed: form?.typed, onCancel: closeForm, onGone }
  return (
    <section ref={ref} aria-label={PANEL_COPY.timeTracked}>
      <SectionHead
        icon="clock"
        title={PANEL_COPY.timeTracked}
        note={time?.totalMs ? formatDuration(time.totalMs) : null}
      >
        {time && (
          <Button
            data-track-time
            variant="quiet"
            size="small"
            disabled={hasForm}
            disabledReason={viewOnlyUnless(canEdit)}
            onClick={() => setForm({ kind: 'add' })}
            className="-mr-2"
          >
            <TaskIcon name="plus" className="size-3.5" />
            {PANEL_COPY.trackTime}
          </Button>
        )}
      </SectionHead>
      {failure && <FieldError>{failure}</FieldError>}
      {form?.kind === 'add' && <EntryForm {...formProps} onSubmit={add} />}
      {entries.length === 0 && !hasForm && (
        <p className="py-1 text-muted">{time ? PANEL_COPY.noTime : PANEL_COPY.timeUnread}</p>
      )}
      <ul className="empty:hidden">
        {entries.map((entry) => (
          <li key={entry.id}>
            {form?.kind === 'change' && form.opened.id === entry.id ? (
              <EntryForm {...formProps} entry={entry} onSubmit={(values) => change(form.opened, values)} />
            ) : (
              <EntryRow
                entry={entry}
                canEdit={canEdit}
                onEdit={busy ? undefined : () => setForm({ kind: 'change', opened: entry })}
                onRemove={busy ? undefined : () => remove(entry.id)}
              />
            )}
          </li>
        ))}
      </ul>
    </section>
  )
}

function timeFailure(answer: TimeRefusal): string {
  // Must come first: a status such as 'unavailable' can also carry `mayBeDone`, and the person
  // must then be told that the outcome isn't known, not that the write failed.
  if (mayBeDone(answer)) return NOT_KNOWN
  switch (answer.status) {
    case 'synced':
      return answer.message
    case 'entry-gone':
      return PANEL_COPY.timeGone
    case 'not-found':
      return PANEL_COPY.timeGoneTask
    case 'refused':
      return PANEL_COPY.timeRefused
    case 'not-available':
    case 'not-configured':
      return PANEL_COPY.timeNotAvailable
    // Takes what is left, such as 'unavailable' when the write is known not to have been made.
    default:
      return PANEL_COPY.timeFailed
  }
}

type EntryRowProps = {
  readonly entry: TimeEntry
  readonly canEdit: boolean
  /**
   * Undefined while a write is out, as is `onRemove`, which keeps a second write from being
   * started from a row.
   */
  readonly onEdit?: () => void
  readonly onRemove?: () => void
}

/**
 * Synced entries show a label in place of the edit and remove buttons, whatever `canEdit` says.
 * The reserved width keeps the columns in line when a row has neither.
 */
function EntryRow({ entry, canEdit, onEdit, onRemove }: EntryRowProps) {
  const { durationMs, userName, description, startedAt, synced } = entry
  return (
    <div className="list-row -mx-2 flex min-h-8 items-center gap-2 rounded-control px-2">
      <span className="min-w-14 shrink-0 tabular-nums">{formatDuration(durationMs)}</span>
      <CutText className="grow text-secondary">
        {userName ?? PANEL_COPY.someone}
        {description && ` · ${description}`}
      </CutText>
      {startedAt && <span className="shrink-0 text-muted type-caption">{shortDay(startedAt)}</span>}
      <span className="flex min-w-15 shrink-0 justify-end">
        {synced && (
          <span data-tip={PANEL_COPY.syncedReason} className="flex">
            <Pill tone="gray">{PANEL_COPY.synced}</Pill>
          </span>
        )}
        {!synced && canEdit && (
          <span data-row-actions className="flex">
            <PanelIconButton icon="pencil" label={PANEL_COPY.editEntry} run={onEdit} />
            <PanelIconButton icon="trash" label={PANEL_COPY.removeEntry} run={onRemove} />
          </span>
        )}
      </span>
    </div>
  )
}
