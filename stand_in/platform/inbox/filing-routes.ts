/*
 * Answers the request to undo an agent's filing of a document. The checks go from the right to
 * write, over the existence of the action and document, to the action's state and the reader's
 * consent. Nothing is changed before the last of them has passed, so a refusal leaves both the
 * document and the action as they were.
 */
import { z } from 'zod'
import { CORTEX_FILING_ACTION } from '../../../src/bridge/inbox/inbox-list'
import { actionStore } from '../actions/action-store'
import { cortexStore } from '../cortex/cortex-store'
import { canWrite } from '../cortex/create-library'
import { json, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'

const undoSchema = z.object({ confirmVisibilityChange: z.boolean().optional() })

/** Agents file documents from the top of the company, so that is where an undo puts them. */
export function filingRoutes(state: PlatformState): ProductRoute[] {
  return [
    {
      method: 'POST',
      path: '/api/desktop/agent-actions/:id/undo-document-filing',
      answer: withBody(undoSchema, (request) => {
        if (!canWrite(request)) return refuse(403, 'forbidden')
        const action = actionStore(state).find(request.params.id)
        const library = cortexStore(state).libraryOf(request.workspace)
        // The payload names the document by its title, and the first match counts.
        const document = [...library.documents.values()].find(({ title }) => title === action?.payload.title)
        const top = [...library.folders.values()].find(({ kind }) => kind === 'company')
        const isFiling = action?.workspaceId === request.workspace.id && action.actionType === CORTEX_FILING_ACTION
        // One answer covers an unknown action, one of another workspace and a document the caller
        // can't open, so it doesn't tell which it was.
        if (!isFiling || !top || !document || !library.canOpen(request, document)) return refuse(404, 'not_found')
        if (action.status !== 'applied' || action.revertStatus) {
          return refuse(409, 'not_undoable', { userMessage: 'There is nothing left to undo.' })
        }
        // The move takes the document out of a restricted folder. The first request gets a 409
        // with the sentence to show, and the same request with `confirmVisibilityChange` goes
        // through.
        const left = library.ancestry(document.folderId).find(({ restrictedTo }) => restrictedTo)
        if (left && !request.body.confirmVisibilityChange) {
          const userMessage = `“${document.title}” leaves “${left.name}”, and everyone in the workspace can read it.`
          return refuse(409, 'visibility_widens', { userMessage })
        }
        document.folderId = top.id
        // `status` stays `applied`. This field is what makes a second undo end in `not_undoable`.
        action.revertStatus = 'reverted'
        return json({ actionId: action.id })
      }),
    },
  ]
}
