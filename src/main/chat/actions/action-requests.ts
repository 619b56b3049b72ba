// What an approval and an edit send. Both name the values that the person saw, and the server holds them to those.
import { z } from 'zod'
import type { Approval, ProposalEdit } from '../../../bridge/chat/proposal-action'
import { recapLackedRecipient } from './email-bodies'
import { statusFieldOf } from './import-body'
import { isRecord, type Payload, recordOf, textOf } from './payload-fields'
import { postableText } from './slack-body'
import { offersOwnerChoice } from './task-body'

/**
 * `payload` stays unknown, because its shape depends on the action type. The functions below
 * narrow it before they read a field.
 */
export type ShownVersion = { readonly revision: number; readonly actionType: string; readonly payload: unknown }

const text = z.string()

/**
 * Every field may be absent, since `approvalFor` fills in only what belongs to one action type.
 * Null is different: it says that the person saw no channel, thread or assignee.
 */
export const approvalSchema = z
  .object({
    expectedEmail: z.object({ recipient: text, subject: text, body: text }),
    expectedText: text,
    expectedDestination: z.object({ channel: text.nullable(), threadTs: text.nullable() }),
    expectedRecapRecipient: text,
    expectedAssigneeUserId: text.nullable(),
    expectedScorecardRecipe: z.unknown(),
  })
  .partial()

/**
 * `kind` selects the shape. A null user or field is a choice in itself, namely nobody or no field,
 * while a null recipient means that the edit doesn't set one.
 */
export const proposalEditSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('assignee'), userId: text.nullable(), name: text.nullable() }),
  z.object({ kind: z.literal('slack-text'), text }),
  z.object({ kind: z.literal('recap'), subject: text, body: text, recipient: text.nullable() }),
  z.object({ kind: z.literal('status-field'), fieldGid: text.nullable() }),
])

/**
 * Collects what the person saw, by action type. An empty object means that there is nothing to
 * hold the server to, either because the type has no such check or because the payload couldn't be
 * read.
 */
export function approvalFor(actionType: string, payload: unknown): Approval {
  if (!isRecord(payload)) return {}
  if (actionType === 'send_email_message') {
    const { recipient_email: recipient, subject, body } = payload
    // All three must be text. A half-filled expectation is never sent: without a subject the
    // result is `{}`.
    const isWhole = typeof recipient === 'string' && typeof subject === 'string' && typeof body === 'string'
    return isWhole ? { expectedEmail: { recipient, subject, body } } : {}
  }
  if (actionType === 'send_slack') {
    // Compares the text as it would be posted, which is why this doesn't read `payload.text`
    // directly.
    const expectedText = postableText(payload)
    return expectedText === null ? {} : { expectedText, expectedDestination: destinationOf(payload) }
  }
  if (recapLackedRecipient(actionType, payload)) {
    // Trimmed, and an empty string if no recipient was there, so the field is present in either
    // case.
    return { expectedRecapRecipient: textOf(payload.recipient_email)?.trim() ?? '' }
  }
  if (actionType === 'vemra_task_create') return { expectedAssigneeUserId: textOf(payload.assignee_user_id) }
  // Only a new scorecard made from a starter names its recipe. A missing recipe becomes null,
  // because an undefined value would vanish from the JSON.
  const isStarter =
    actionType === 'call_scorecard_change' && payload.mode === 'create' && textOf(payload.starter) !== null
  return isStarter ? { expectedScorecardRecipe: payload.recipe ?? null } : {}
}

/** Throws for an edit that this action doesn't offer. */
export function editBody({ actionType, payload: shown }: ShownVersion, edit: ProposalEdit): object {
  const payload = recordOf(shown)
  // Runs before any body is built, so the cases below can rely on the edit fitting this action and
  // payload.
  if (!isOffered(actionType, payload, edit)) throw new Error(`This proposal takes no such edit: ${edit.kind}`)
  switch (edit.kind) {
    case 'assignee': {
      // Choosing nobody clears the name as well, whatever name the edit carried; otherwise the old
      // name could stand beside an empty id.
      const assignee = { assignee_user_id: edit.userId, assignee_name: edit.userId === null ? null : edit.name }
      return { expectedPayload: payload, payloadAfter: { ...payload, ...assignee } }
    }
    // `payloadAfter` has the new text, while the expectations describe the old one. A payload
    // without text gives undefined, which JSON leaves out.
    case 'slack-text':
      return {
        payloadAfter: { ...payload, text: edit.text },
        expectedText: textOf(payload.text) ?? undefined,
        expectedDestination: destinationOf(payload),
      }
    // Sends only the edited fields, not the whole payload. The recipient joins them just where the
    // recap lacked one; otherwise the spread of false adds nothing.
    case 'recap': {
      const recipient = recapLackedRecipient(actionType, payload) && { recipient_email: edit.recipient ?? '' }
      return { payloadAfter: { subject: edit.subject, body: edit.body, ...recipient } }
    }
    case 'status-field':
      return { payloadAfter: { ...payload, statusFieldGid: edit.fieldGid } }
  }
}

/**
 * The rule for which edits fit which action. `editBody` throws when this returns false.
 */
function isOffered(actionType: string, payload: Payload, edit: ProposalEdit): boolean {
  switch (edit.kind) {
    case 'assignee':
      return offersOwnerChoice(actionType, payload)
    case 'slack-text':
      return actionType === 'send_slack'
    case 'recap':
      // An edit without a recipient fits any client recap email. One that sets a recipient is
      // allowed only where the recap lacked it, so an existing recipient can't be replaced this
      // way.
      return edit.recipient === null
        ? actionType === 'send_client_recap_email'
        : recapLackedRecipient(actionType, payload)
    case 'status-field': {
      const field = statusFieldOf(actionType, payload)
      // Null, for no field, is accepted as long as the action has a status field at all. Any other
      // id must be among the candidates of the payload.
      return field !== null && (edit.fieldGid === null || field.candidates.some(({ gid }) => gid === edit.fieldGid))
    }
  }
}

/**
 * Used for approvals and for text edits alike, so both describe the destination in the same form.
 */
const destinationOf = (payload: Payload) => ({ channel: textOf(payload.channel), threadTs: textOf(payload.thread_ts) })
