/*
 * Fetches the text of one saved version and shows it, either as it stands or compared with the
 * editor's text, and can make it the brief's text again. `useRestore` holds that second half: it
 * asks for confirmation, sends the restore and turns the answer into one of two endings. `finish`
 * hands the stored brief to the parent and goes back to the list, while `tell` puts up a message
 * and leaves the view as it is. An answer that leaves the outcome open is settled by reading the
 * brief from the server and comparing it with this version's text.
 */
import { ChevronLeft } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { Button } from '../../../renderer/shared/controls/button'
import { Pill } from '../../../renderer/shared/controls/pill'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { ICON_SIZE, makeIcon } from '../../kit/icons/make-icon'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { useToast } from '../../kit/overlays/toasts'
import { InstructionDiffView } from '../diff/instruction-diff-view'
import {
  BriefRestoreRefused,
  type HistoryTarget,
  type RestoredBrief,
  type RevisionEntry,
  readIfRestored,
  useBriefRevision,
  useRestoreBriefRevision,
} from './brief-revisions'
import { HISTORY_COPY, RESTORE_OUTCOMES, revisionOrigin, revisionTime } from './history-copy'
import { HistoryFailed, HistoryLoading } from './history-states'

const BackIcon = makeIcon(ChevronLeft)

type Props = {
  readonly target: HistoryTarget
  readonly title: string
  readonly entry: RevisionEntry
  /** The brief's version when the list was read. */
  readonly expectedLastEditedAt: string | null
  /**
   * The base of the comparison, and the text that shows whether the editor lags behind a restore
   * that already happened.
   */
  readonly currentContent: string
  readonly onBack: () => void
  /**
   * Null takes the restore button away. The text and the comparison stay.
   */
  readonly onRestored: ((brief: RestoredBrief) => void) | null
}

/** One version: its text or its comparison with the editor's, and the way to restore it. */
export function BriefRevisionDetailView(props: Props) {
  const { entry, currentContent } = props
  const revision = useBriefRevision(props.target, entry.id)
  // Undefined until the version has loaded. An empty string is a loaded version too, so the checks
  // on it compare with undefined instead of testing for truthiness.
  const text = revision.data?.contentMarkdown
  const { restore, isRestoring, notice } = useRestore(props, text)
  const [isComparing, setComparing] = useState(false)

  // Heading, time and origin come from `entry`, which the list already had, so they show while the
  // text is still loading or has failed.
  return (
    <div className="grid grid-cols-1 gap-4">
      <Button autoFocus variant="quiet" size="small" className="-ml-2.5 justify-self-start" onClick={props.onBack}>
        <BackIcon size={ICON_SIZE.toolbar} />
        {HISTORY_COPY.back}
      </Button>
      <div className="flex items-center justify-between gap-3">
        <div className="min-w-0">
          <h3 className="tabular-nums type-heading">
            <time dateTime={entry.createdAt}>{revisionTime(entry.createdAt)}</time>
          </h3>
          <p className="text-muted type-caption wrap-anywhere">{revisionOrigin(entry)}</p>
        </div>
        {entry.isCurrent && <Pill tone="green">{HISTORY_COPY.current}</Pill>}
      </div>

      {notice && (
        <p role="alert" className="rounded-card px-4 py-3 tone-amber">
          {notice}
        </p>
      )}
      {revision.isPending && <HistoryLoading label={HISTORY_COPY.loadingVersion} />}
      {revision.isError && <HistoryFailed text={HISTORY_COPY.versionFailed} onRetry={revision.refetch} />}
      {text !== undefined && (
        <>
          <div className="flex flex-wrap gap-2">
            {props.onRestored && (
              <FoundationButton
                tone="primary"
                busy={isRestoring}
                disabledReason={entry.isCurrent ? HISTORY_COPY.current : isRestoring ? HISTORY_COPY.restoring : null}
                onClick={restore}
              >
                {isRestoring ? HISTORY_COPY.restoring : HISTORY_COPY.restore}
              </FoundationButton>
            )}
            <FoundationButton onClick={() => setComparing(!isComparing)}>
              {isComparing ? HISTORY_COPY.hideCompare : HISTORY_COPY.compare}
            </FoundationButton>
          </div>
          {isComparing ? (
            <div className="grid grid-cols-1 gap-1">
              <p className="text-muted type-caption">{HISTORY_COPY.compareCaption}</p>
              <InstructionDiffView baseContent={currentContent} proposedContent={text} />
            </div>
          ) : (
            <VersionText text={text} />
          )}
        </>
      )}
    </div>
  )
}

/**
 * `text` is this version's text. It is needed after the request as well, to recognise a restore
 * whose answer got lost.
 */
function useRestore(props: Props, text: string | undefined) {
  const mutation = useRestoreBriefRevision(props.target)
  const confirm = useConfirm()
  const { showToast } = useToast()
  const [notice, setNotice] = useState<string | null>(null)
  const isMounted = useIsMounted()
  // One's own save may land while the question is open.
  const expected = useRef(props.expectedLastEditedAt)
  // Without a dependency list this runs after every render. `restore` keeps the props of the click
  // that started it, so the ref is how it sees a newer value once the question is answered.
  useEffect(() => {
    expected.current = props.expectedLastEditedAt
  })

  /** The history may have been closed meanwhile. */
  function tell(message: string) {
    // The notice is part of this view and would be lost with it. The toast can appear anywhere, so
    // its message names the brief.
    if (isMounted.current) setNotice(message)
    else showToast({ message: HISTORY_COPY.ofBrief(props.title, message), tone: 'error' })
  }

  // The parent gets the brief before `onBack` leaves this view, so the editor's text is replaced
  // by the time the list is back.
  function finish(brief: RestoredBrief) {
    props.onRestored?.(brief)
    showToast({ message: HISTORY_COPY.restored, tone: 'success' })
    props.onBack()
  }

  async function restore() {
    const { confirmTitle: title, confirmText: description, confirm: confirmLabel } = HISTORY_COPY
    // A refusal ends here: nothing is sent, and a notice from an earlier try stays.
    if (!(await confirm({ title, description, confirmLabel }))) return
    setNotice(null)
    try {
      const answer = await mutation.mutateAsync({ revisionId: props.entry.id, expectedLastEditedAt: expected.current })
      // Both parts are required. 'restored' without a brief gives the editor nothing to show, and
      // as `RESTORE_OUTCOMES` has no entry for it, it ends as `restoreFailed`.
      if (answer.status === 'restored' && answer.brief) return finish(answer.brief)
      // An earlier try got through without an answer, and the editor still shows the text from before.
      const isBehind = answer.status === 'unchanged' && text !== undefined && text !== props.currentContent
      // Say the editor shows "A", this version is "B" and the status is 'unchanged': the server
      // may hold "B" already, so it is read and handed over. If the editor shows "B" too, there is
      // nothing to fetch and the outcome's sentence is told.
      const stored = isBehind ? await readIfRestored(props.target, text) : null
      if (stored) finish(stored)
      else tell(RESTORE_OUTCOMES.get(answer.status) ?? HISTORY_COPY.restoreFailed)
    } catch (error) {
      // A conflict or a plain failure is final. Without an answer the restore may have been
      // stored, so the server is asked before anything is said.
      const isUnanswered = error instanceof BriefRestoreRefused && error.kind === 'unanswered'
      const stored = isUnanswered && text !== undefined ? await readIfRestored(props.target, text) : null
      // When the look-up finds no match or fails, the error's own message says that the outcome is
      // unknown.
      if (stored) finish(stored)
      else tell(error instanceof BriefRestoreRefused ? error.message : HISTORY_COPY.restoreFailed)
    }
  }
  return { restore, isRestoring: mutation.isPending, notice }
}

/**
 * An empty version gets a sentence, because an empty box would look like a failed load.
 */
function VersionText({ text }: { text: string }) {
  if (text === '') return <p className="text-muted">{HISTORY_COPY.emptyVersion}</p>
  return (
    <section
      aria-label={HISTORY_COPY.versionText}
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, also by keyboard.
      tabIndex={0}
      className="max-h-[60vh] overflow-y-auto rounded-card bg-subtle p-4"
    >
      <pre className="whitespace-pre-wrap font-mono text-[0.8125rem]/5 wrap-anywhere">{text}</pre>
    </section>
  )
}
