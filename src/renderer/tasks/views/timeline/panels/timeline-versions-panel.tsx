/*
 * Shows the versions of a timeline and lets a person name, preview and restore them. The panel and
 * the preview bar are separate components that share one `control`, which owns the list, the
 * preview and the requests. A preview chosen in the panel therefore appears in the bar, and can be
 * ended from either. Only the naming is local: the panel remembers which version has its name
 * field open, and the field keeps its own draft and error message.
 */
import { type FormEvent, useRef, useState } from 'react'
import type { TimelineVersion } from '../../../../../bridge/tasks/saved-views'
import { Button } from '../../../../shared/controls/button'
import { IconButton } from '../../../../shared/controls/icon-button'
import { cx } from '../../../../shared/cx'
import { FIELD_CLASS } from '../../../../shared/fields/field-class'
import { takesEscape } from '../../../../shared/fields/typing-keys'
import { useIsMounted } from '../../../../shared/use-is-mounted'
import { useLatest } from '../../../../shared/use-latest'
import { TaskIcon } from '../../../common/task-icon'
import { useSayIfGone } from '../../../common/use-say-if-gone'
import { focusOnMount } from '../../../pickers/focus-on-mount'
import { VERSIONS_COPY, versionLabel, versionTime } from '../timeline-copy'
import { PanelNote, SidePanel } from './side-panel'
import type { TimelineVersionsControl } from './use-timeline-versions'

/**
 * Limits typing in the input. `submit` doesn't check the length itself.
 */
const TIMELINE_VERSION_NAME_MAX = 80

type Controlled = { readonly control: TimelineVersionsControl }

export function TimelineVersionsPanel({ control, onClose }: Controlled & { readonly onClose: () => void }) {
  const { state, read, previewing } = control
  // A single id, so at most one name field is open. Opening another unmounts the first, and its
  // draft is lost.
  const [namingId, setNamingId] = useState<string | null>(null)

  // During a preview, Escape only returns to the present state; the next Escape closes the panel.
  return (
    <SidePanel
      title={VERSIONS_COPY.panel}
      closeLabel={VERSIONS_COPY.close}
      onClose={onClose}
      onEscape={previewing ? () => control.preview(null) : onClose}
    >
      {state.status === 'loading' && <PanelNote role="status">{VERSIONS_COPY.loading}</PanelNote>}
      {state.status === 'not-available' && <PanelNote>{VERSIONS_COPY.notAvailable}</PanelNote>}
      {state.status === 'failed' && (
        <>
          <PanelNote role="alert">{VERSIONS_COPY.failed}</PanelNote>
          <Button variant="secondary" size="small" className="ml-1.5" onClick={read}>
            {VERSIONS_COPY.tryAgain}
          </Button>
        </>
      )}
      {state.status === 'ready' && state.versions.length === 0 && <PanelNote>{VERSIONS_COPY.none}</PanelNote>}
      {state.status === 'ready' && (
        <ol>
          {state.versions.map((version, index) => (
            <VersionItem
              key={version.id}
              {...{ version, control, setNamingId }}
              isCurrent={index === 0}
              isNaming={version.id === namingId}
            />
          ))}
        </ol>
      )}
    </SidePanel>
  )
}

type VersionItemProps = Controlled & {
  readonly version: TimelineVersion
  /**
   * True for the first version of the list, which is the present state. It can't be previewed, but
   * it can be named.
   */
  readonly isCurrent: boolean
  readonly isNaming: boolean
  readonly setNamingId: (versionId: string | null) => void
}

function VersionItem({ version, control, isCurrent, isNaming, setNamingId }: VersionItemProps) {
  const pencil = useRef<HTMLButtonElement>(null)
  // Compared by id, because naming a version or reading the list again puts new objects in place
  // of the old ones.
  const isPreviewed = control.previewing?.id === version.id
  // The parts that are false or empty are filtered out before joining, so a version without people
  // leaves no dangling separator.
  const details = [isCurrent && VERSIONS_COPY.current, versionTime(version.at), version.people.join(', ')]
  // The field is about to unmount with the focus inside it. Moving the focus to the pencil keeps a
  // keyboard user in this row.
  function endNaming() {
    setNamingId(null)
    pencil.current?.focus()
  }
  return (
    <li
      className={cx('flex flex-wrap items-center rounded-control pr-1', isPreviewed && 'inset-ring inset-ring-accent')}
    >
      <button
        type="button"
        disabled={isCurrent}
        aria-pressed={isPreviewed}
        onClick={() => control.preview(isPreviewed ? null : version)}
        className="flex min-w-0 flex-1 flex-col rounded-control p-1.5 text-left usable:hover:bg-hover"
      >
        <span className="w-full truncate type-strong">{versionLabel(version)}</span>
        <span className="text-secondary type-caption">{details.filter(Boolean).join(' · ')}</span>
        {version.restoredFromAt && (
          <span className="text-secondary type-caption">
            {VERSIONS_COPY.restoredFrom(versionTime(version.restoredFromAt))}
          </span>
        )}
      </button>
      <IconButton
        ref={pencil}
        label={`${VERSIONS_COPY.rename}: ${versionLabel(version)}`}
        data-tip={VERSIONS_COPY.rename}
        size="icon-small"
        aria-expanded={isNaming}
        onClick={() => setNamingId(isNaming ? null : version.id)}
      >
        <TaskIcon name="pencil" />
      </IconButton>
      {isNaming && <NameField version={version} onName={control.name} onDone={endNaming} />}
    </li>
  )
}

type NameFieldProps = {
  readonly version: TimelineVersion
  readonly onName: TimelineVersionsControl['name']
  readonly onDone: () => void
}

function NameField({ version, onName, onDone }: NameFieldProps) {
  // The name when the field opened. It has no setter, so a later read that changes `version`
  // alters neither this nor the draft.
  const [opened] = useState(version.name ?? '')
  const [text, setText] = useState(opened)
  // `submit` closes over the text that it sent; this also sees what was typed while the answer was
  // awaited.
  const latestText = useLatest(text)
  const [message, setMessage] = useState<string | null>(null)
  const sayIfGone = useSayIfGone()
  const isMounted = useIsMounted()

  async function submit(event: FormEvent) {
    event.preventDefault()
    // An unchanged name closes the field without a request. After a failure it is sent all the
    // same: if "A" was changed to "B" and the outcome is not known, going back to "A" must still
    // be written, since "B" may have been stored.
    if (text === opened && opened !== '' && message === null) return onDone()
    // Answers null when the name was saved, otherwise the message to show. If "Plan" was sent and
    // the field reads "Plan 2" by the time of the answer, the field stays open so that the newer
    // text isn't lost.
    const failure = await onName(version, text)
    setMessage(failure)
    if (failure !== null) sayIfGone(failure, text.trim())
    // The box of another version may be open by then.
    if (failure === null && isMounted.current && latestText.current === text) onDone()
  }
  return (
    <form onSubmit={submit} className="flex w-full flex-wrap gap-1.5 p-1.5">
      <input
        ref={focusOnMount}
        aria-label={VERSIONS_COPY.nameLabel}
        maxLength={TIMELINE_VERSION_NAME_MAX}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={(event) => takesEscape(event) && onDone()}
        className={cx(FIELD_CLASS, 'h-8 w-0 grow')}
      />
      <Button type="submit" size="bar">
        {VERSIONS_COPY.save}
      </Button>
      {message && (
        <p role="alert" className="w-full text-destructive type-caption">
          {message}
        </p>
      )}
    </form>
  )
}

/** Over the timeline: the previewed version, or what the last restore did. */
export function TimelinePreviewBar({ control }: Controlled) {
  const { state, previewing, restoring, note } = control
  // Both can be present: a failed restore leaves the preview on and puts its message in `note`.
  // After a successful one the preview is gone and the note remains.
  if (!previewing && !note) return null
  // Used only while the list isn't ready. A restore is based on the newest version in the list, so
  // the button stays disabled with this reason until there is one to read.
  const notReady = state.status === 'loading' ? VERSIONS_COPY.loading : VERSIONS_COPY.failed
  return (
    <div
      role="status"
      className={cx(
        'flex flex-wrap items-center gap-2 px-4 py-1.5 sm:px-8',
        previewing ? 'tone-blue' : 'text-secondary',
      )}
    >
      {previewing && <span className="type-strong">{VERSIONS_COPY.previewing(versionLabel(previewing))}</span>}
      <span className="grow">{note}</span>
      {previewing && (
        <>
          <Button
            size="small"
            busy={restoring}
            disabledReason={state.status === 'ready' ? null : notReady}
            onClick={() => control.restore(previewing)}
          >
            {restoring ? VERSIONS_COPY.restoring : VERSIONS_COPY.restore}
          </Button>
          <Button variant="secondary" size="small" onClick={() => control.preview(null)}>
            {VERSIONS_COPY.backToNow}
          </Button>
        </>
      )}
    </div>
  )
}
