import { useState } from 'react'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { useConfirm } from '../../kit/overlays/confirm-dialog'
import { Modal, ModalBody, ModalFooter, ModalHeader } from '../../kit/overlays/modal'
import { useToast } from '../../kit/overlays/toasts'
import { WebPartRoot } from '../../kit/web-part-root'
import { useRouter } from '../../runtime/navigation/use-router'
import { WorkspaceQueryProvider } from '../../runtime/query/workspace-query-provider'
import { onSharingNeedsNewer } from '../../runtime/relay/document-families'
import { useNeedsNewer } from '../../runtime/relay/use-needs-newer'
import { DriveSharingView } from './drive-sharing-view'
import { ItemShareModeRadioGroup, ItemSharePeopleList, ShareSheetAdd } from './share-controls'
import * as copy from './share-copy'
import { ErrorStrip, RowSkeleton } from './share-rows'
import {
  EMPTY_DRIVE_SHARING,
  type ItemShareTarget,
  type ShareCandidate,
  type ShareChange,
  type ShareMode,
  type SharePerson,
  sharePersonName,
  useItemSharing,
} from './use-item-sharing'

const SWITCH_BACK_QUESTION = {
  title: copy.SHARE_SWITCH_BACK_CONFIRM_TITLE,
  description: copy.SHARE_SWITCH_BACK_CONFIRM_BODY,
  confirmLabel: copy.SHARE_SWITCH_BACK_CONFIRM_LABEL,
}

type DialogProps = { readonly target: ItemShareTarget; readonly name: string; readonly onClose: () => void }
type Props = DialogProps & { readonly workspaceId: string; readonly onNeedsNewer: () => void }

/** Shows who sees a folder or a document, and lets its manager change that. */
export function WebShareDialog({ workspaceId, onNeedsNewer, ...dialog }: Props) {
  useNeedsNewer(onSharingNeedsNewer, onNeedsNewer)
  return (
    <WorkspaceQueryProvider workspaceId={workspaceId}>
      <WebPartRoot className="contents">
        <CortexItemShareDialog {...dialog} />
      </WebPartRoot>
    </WorkspaceQueryProvider>
  )
}

function CortexItemShareDialog({ target, name, onClose }: DialogProps) {
  const { sharing, error, refetch, setMode, addPeople, removePerson } = useItemSharing(target, name)
  const [isChangingMode, setIsChangingMode] = useState(false)
  const [removingId, setRemovingId] = useState<string | null>(null)
  const confirm = useConfirm()
  const { showToast } = useToast()
  const router = useRouter()
  const noun = target.kind

  /** Tells how the change went, and waits for the sharing to be read again: a failure too can mean that it changed. */
  async function finish(change: ShareChange, successMessage: string): Promise<boolean> {
    const isDone = change.status === 'ok'
    showToast(isDone ? { message: successMessage, tone: 'success' } : { message: change.message, tone: 'error' })
    await refetch()
    return isDone
  }

  async function changeMode(mode: ShareMode) {
    if (mode === 'everyone' && !(await confirm(SWITCH_BACK_QUESTION))) return
    setIsChangingMode(true)
    const change = await setMode(mode)
    router.refresh() // After a failure, too: without an answer it may have been made.
    await finish(change, mode === 'everyone' ? copy.shareEveryoneToast(noun) : copy.shareRestrictedToast(noun))
    setIsChangingMode(false)
  }

  async function add(candidate: ShareCandidate) {
    return finish(await addPeople([candidate.id]), copy.sharePersonAddedToast(candidate.name))
  }

  async function remove(person: SharePerson) {
    if (removingId) return
    setRemovingId(person.userId)
    await finish(await removePerson(person.userId), copy.sharePersonRemovedToast(sharePersonName(person)))
    setRemovingId(null)
  }

  function body() {
    if (error) return <ErrorStrip message={error.message} onRetry={refetch} />
    if (!sharing) return <RowSkeleton />
    if (sharing.source === 'drive') return <DriveSharingView drive={sharing.drive ?? EMPTY_DRIVE_SHARING} />
    const { mode, people, canManage } = sharing
    const isRestricted = mode === 'restricted'
    const reasonForOthers = isRestricted ? copy.SHARE_READ_ONLY_LIST_REASON : copy.shareReadOnlyReason(noun)
    const readOnlyReason = canManage ? null : reasonForOthers
    return (
      <>
        <ItemShareModeRadioGroup {...{ mode, noun, readOnlyReason }} busy={isChangingMode} onChange={changeMode} />
        {isRestricted && <ItemSharePeopleList {...{ people, readOnlyReason, removingId }} onRemove={remove} />}
        {isRestricted && canManage && <ShareSheetAdd listed={people} onAdd={add} />}
        {isRestricted && !canManage && (
          <FoundationButton disabledReason={readOnlyReason}>{copy.SHARE_ADD_PEOPLE_LABEL}</FoundationButton>
        )}
      </>
    )
  }

  const isBusy = isChangingMode || removingId !== null
  return (
    <Modal open onClose={onClose} dismissible={!isBusy}>
      <ModalHeader title={copy.shareDialogTitle(name)} />
      <ModalBody className="grid grid-cols-1 gap-4">{body()}</ModalBody>
      <ModalFooter>
        <FoundationButton tone="primary" size="lg" disabled={isBusy} onClick={onClose}>
          {copy.SHARE_DONE_LABEL}
        </FoundationButton>
      </ModalFooter>
    </Modal>
  )
}
