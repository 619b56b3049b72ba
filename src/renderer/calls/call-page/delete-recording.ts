export const DELETE_RECORDING_COPY = {
  confirmTitle: 'Delete this recording?',
  confirmBody: "The recording, its transcript and its notes are deleted for everybody. This can't be undone.",
  cancelLabel: 'Cancel',
  confirmLabel: 'Delete recording',
  deleting: 'Deleting the recording…',
  deleted: 'Recording deleted',
}

export const OUTCOME_MESSAGE = {
  'not-found': 'This call is no longer here. Somebody may have deleted it.',
  unclear: 'No answer came, and the recording is still here. Try again in a moment.',
  unknown: 'No answer came. The recording may have been deleted.',
  failed: "Couldn't delete the recording. Try again.",
}
export type DeletionOutcome = 'deleted' | keyof typeof OUTCOME_MESSAGE

/** Deletes a call. If the response is lost, reads the call to find out whether it was deleted. */
export async function deleteRecording(callId: string, workspaceIsSame: () => boolean): Promise<DeletionOutcome> {
  const status = await vemra.calls.deleteCall(callId).then(
    (answer) => answer.status,
    () => 'unavailable' as const,
  )
  if (status === 'ok') return 'deleted'
  if (status === 'not-found') return status
  // In another workspace a read would find no call, deleted or not.
  if (status === 'unavailable') return workspaceIsSame() ? outcomeByRead(callId) : 'unknown'
  console.error('calls.delete_refused', { status })
  return 'failed'
}

function outcomeByRead(callId: string): Promise<DeletionOutcome> {
  return vemra.calls.get(callId).then(
    ({ status }) => {
      if (status === 'not-found') return 'deleted'
      return status === 'ok' ? 'unclear' : 'unknown'
    },
    () => 'unknown',
  )
}
