/*
 * Shows a button that posts the undo of one filing, and a pill once it's undone. sendUndo does the
 * posting and, when the server says that the undo widens access, asks the person and posts again
 * with a confirmation. undo wraps it: it moves the status, turns each outcome into a toast or
 * silence, and refreshes the page's data.
 */
import { Undo2 } from 'lucide-react'
import { startTransition, useState } from 'react'
import { Pill } from '../../../renderer/shared/controls/pill'
import { useIsMounted } from '../../../renderer/shared/use-is-mounted'
import {
  UNDO_FILING_VISIBILITY_CONFIRM_LABEL,
  UNDO_FILING_VISIBILITY_CONFIRM_TITLE,
} from '../../editor/viewer/search-copy'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { makeIcon } from '../../kit/icons/make-icon'
import { markKeptActionRowsWhenSettled } from '../../kit/kept-action-rows'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { useToast } from '../../kit/overlays/toasts'
import { WebPartRoot } from '../../kit/web-part-root'
import { describeWriteFailure, mayHaveLanded } from '../../runtime/failures/describe-failure'
import { codeFrom, RequestFailure, userMessageFrom } from '../../runtime/failures/request-failure'
import { useRouter } from '../../runtime/navigation/use-router'
import { requestOk } from '../../runtime/relay/request-ok'

const UNDO_CONTEXT = 'cortex.document.undo_filing'
const UNDO_FAILED_HEADLINE = "Couldn't undo this filing."
const UNDO_MAY_NOT_HAVE_LANDED = 'No answer came. The document may be back where it was.'
const UNDO_COPY = {
  undo: 'Undo',
  undoing: 'Undoing…',
  undone: 'Undone',
  tooltip: 'Put this document back where it was',
  done: 'The document is back where it was.',
}

const UndoIcon = makeIcon(Undo2)

type Props = { readonly actionId: string; readonly undone: boolean }

/** Puts a document that an agent filed back where it was. */
export function WebFilingUndo(props: Props) {
  // The control sits in a component of its own because useConfirm and useToast need the providers
  // that WebPartRoot renders around its children.
  return (
    <WebPartRoot className="contents">
      <DocumentFilingUndoControl {...props} />
    </WebPartRoot>
  )
}

function DocumentFilingUndoControl({ actionId, undone }: Props) {
  // 'reverted' shows the pill at once, before a refresh can bring in `undone` as true.
  const [status, setStatus] = useState<'idle' | 'submitting' | 'reverted'>('idle')
  const confirm = useConfirm()
  const { showToast } = useToast()
  const { refresh } = useRouter()
  const isMounted = useIsMounted()
  const address = `/api/agent-actions/${actionId}/undo-document-filing`
  const postUndo = (body?: object) => markKeptActionRowsWhenSettled([actionId], requestOk('POST', address, body))

  /** False when the person declines to widen who sees the document. */
  async function sendUndo(): Promise<boolean> {
    try {
      await postUndo()
    } catch (error) {
      // Only this one answer leads to a question. Any other failure goes on to the catch in undo.
      const widens =
        error instanceof RequestFailure && error.status === 409 && codeFrom(error.body) === 'visibility_widens'
      if (!widens || !isMounted.current) throw error // Nobody is there to be asked.
      const confirmed = await confirm({
        title: UNDO_FILING_VISIBILITY_CONFIRM_TITLE,
        description: userMessageFrom(error.body) ?? undefined,
        confirmLabel: UNDO_FILING_VISIBILITY_CONFIRM_LABEL,
      })
      // Without a mounted control, a "no" doesn't count as the person's choice. The first refusal
      // is thrown again, so that a message reports that nothing was undone.
      if (!confirmed && !isMounted.current) throw error
      if (!confirmed) return false
      // This call stands in the catch block, so its own failure isn't caught here. A second 409
      // goes to undo as an error, which is why the question can't repeat.
      await postUndo({ confirmVisibilityChange: true })
    }
    return true
  }

  async function undo() {
    setStatus('submitting')
    try {
      // Declining isn't a failure: the button comes back without a toast.
      if (!(await sendUndo())) return setStatus('idle')
      setStatus('reverted')
      showToast({ message: UNDO_COPY.done, tone: 'success' })
      startTransition(refresh)
    } catch (error) {
      const message = describeWriteFailure(UNDO_FAILED_HEADLINE, UNDO_MAY_NOT_HAVE_LANDED, error, {
        context: UNDO_CONTEXT,
      })
      showToast({ message, tone: 'error' })
      setStatus('idle')
      // Without a clear answer the undo may have worked, so the refresh fetches the state that the
      // server really holds.
      if (mayHaveLanded(error)) startTransition(refresh)
    }
  }

  if (undone || status === 'reverted') return <Pill tone="gray">{UNDO_COPY.undone}</Pill>
  return (
    <FoundationButton size="sm" data-tip={UNDO_COPY.tooltip} busy={status === 'submitting'} onClick={undo}>
      <UndoIcon size={14} />
      {status === 'submitting' ? UNDO_COPY.undoing : UNDO_COPY.undo}
    </FoundationButton>
  )
}
