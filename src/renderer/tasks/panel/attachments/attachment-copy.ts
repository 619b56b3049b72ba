/*
 * Keeps the wording of the attachments section and turns a failed attach into a sentence for the
 * user. The section takes its labels from ATTACHMENT_COPY and passes refusals of a file or a link
 * to attachNotDone.
 */
import { PANEL_COPY } from '../../../shared/tasks/panel-copy'
import { NOT_KNOWN } from '../../../shared/writes/settle'
import { mayBeDone, type NotDone } from '../../edits/save-failure'

export const ATTACHMENT_COPY = {
  heading: 'Attachments',
  loading: 'Loading attachments…',
  loadFailed: 'The attachments couldn’t be read.',
  retry: 'Try again',
  unnamed: 'Attachment',
  attachFile: 'Attach file',
  uploading: 'Attaching…',
  addLink: 'Add link',
  linkLabel: 'Link address',
  add: 'Add',
  cancel: 'Cancel',
  remove: 'Remove',
  uploaded: 'Attached.',
  uploadFailed: 'Upload failed. Try again.',
  openFailed: 'The attachment couldn’t be opened. Try again.',
  removed: 'Attachment removed.',
  removeFailed: 'The attachment wasn’t removed. Try again.',
  gone: 'That attachment is no longer there.',
}

type AttachRefusal = NotDone<'attachFile' | 'attachLink'>

/**
 * Partial, because a status may be left out: attachNotDone then falls back to the general
 * uploadFailed text.
 */
const NOT_ATTACHED: Partial<Record<AttachRefusal['status'], string>> = {
  'too-large': 'That file is larger than 25 MB.',
  empty: 'Empty file',
  unreadable: 'That file couldn’t be read on this computer.',
  'invalid-link': 'Only an https:// link can be attached.',
  refused: PANEL_COPY.viewOnly,
  'not-found': 'This task no longer exists.',
  'not-available': 'Attachments need a newer version of Vemra.',
  unavailable: 'Upload failed: we couldn’t reach Vemra. Check your connection and try again.',
}

export function attachNotDone(answer: AttachRefusal): string {
  // An open outcome is asked about first. An answer can be 'unavailable' and still have been
  // carried out, and "Upload failed" would then invite a second, doubled upload.
  return mayBeDone(answer) ? NOT_KNOWN : (NOT_ATTACHED[answer.status] ?? ATTACHMENT_COPY.uploadFailed)
}
