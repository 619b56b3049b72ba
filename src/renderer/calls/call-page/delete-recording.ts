/*
 * Deletes a call's recording and reduces the ways the request can end to one outcome; those other
 * than `deleted` have a text in `OUTCOME_MESSAGE`. An answer from the server decides directly.
 * Without one, the result of reading the call again through `lookFor` decides.
 */
import { type Found, settleWrite } from '../../shared/writes/settle'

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

/**
 * Seen from the delete: a call that is gone means done. A lost answer followed by a `not-found`
 * read therefore ends as `deleted`.
 */
const FOUND = { done: 'deleted', 'not-done': 'unclear', 'not-known': 'unknown' } as const

/** Deletes a call. If the response is lost, reads the call to find out whether it was deleted. */
export async function deleteRecording(callId: string, workspaceIsSame: () => boolean): Promise<DeletionOutcome> {
  const answer = await settleWrite('calls.delete_failed', vemra.calls.deleteCall(callId), {
    // In another workspace the call could be missing for that reason alone and pass for a finished
    // delete, so no read is made.
    readAgain: async () => (workspaceIsSame() ? lookFor(callId) : 'not-known'),
  })
  if (answer.status === 'unanswered') return FOUND[answer.found]
  if (answer.status === 'ok') return 'deleted'
  if (answer.status === 'not-found') return answer.status
  console.error('calls.delete_refused', { status: answer.status })
  return 'failed'
}

/** Only a read that found the call may say that it is still here. */
async function lookFor(callId: string): Promise<Found> {
  const { status } = await vemra.calls.get(callId)
  if (status === 'not-found') return 'done'
  return status === 'ok' ? 'not-done' : 'not-known'
}
