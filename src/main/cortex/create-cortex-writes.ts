/*
 * Reads and saves a document for the embedded editor, and renames, categorises or deletes it. The
 * changes go through changeRequest, which adds the id of the expected document. The editor's calls
 * use requests.ask directly, because they may name their own workspace and must come back as a
 * WebAnswer, while the others go through sendChange and return a status. Replies are checked
 * against a schema before their values are used, except where NO_REPLY is given.
 */
import { z } from 'zod'
import { WEB_NOT_CONFIGURED, WEB_SIGNED_OUT, type WebAnswer, webJson } from '../../bridge/web-answer'
import type { ApiRequest } from '../backend/api/api-answer'
import type { Requests } from '../backend/api/create-calls-requests'
import type { Log } from '../backend/logger'
import { documentRoute } from './cortex-addresses'
import { NO_REPLY, refusalWords, sendChange } from './send-change'

/**
 * The title is optional because a save or a change of category needs no more than the new time.
 */
const cortexSavedDocumentSchema = z.object({
  document: z.object({ updatedAt: z.string(), title: z.string().optional() }),
})
const cortexEditorDocumentSchema = z.object({
  document: z.object({
    documentId: z.string().nullish(),
    slug: z.string(),
    updatedAt: z.string(),
    contentMarkdown: z.string().nullable(),
  }),
})

/** A slug can pass to another document. With the id, the platform refuses to change the wrong one. */
type DocumentRef = { readonly slug: string; readonly documentId: string }

/** With the workspace in which the text was typed, when that may not be the chosen one any more. */
type EditorRequest = { readonly workspaceId?: string } & (
  | { readonly method: 'GET'; readonly slug: string }
  | (DocumentRef & { readonly method: 'PATCH'; readonly save: Readonly<Record<string, unknown>> })
)

/** Changes of one document. */
export function createCortexWrites({ requests, log }: { requests: Requests; log: Log }) {
  return {
    /** The embedded editor's read and save, answered as the web app's own route would. */
    async editorRequest(request: EditorRequest): Promise<WebAnswer> {
      const { method, slug, workspaceId: id } = request
      // A workspace is passed only when the request names one; otherwise ask gets undefined. Text
      // typed in one workspace is therefore still saved there after the person has switched.
      const asked = await requests.ask(
        method === 'GET' ? { method, path: documentRoute(slug) } : changeRequest('PATCH', request, request.save),
        id === undefined ? undefined : { id },
      )
      if (!asked) return WEB_NOT_CONFIGURED
      const { answer } = asked
      if (answer.kind === 'signed-out') return WEB_SIGNED_OUT
      if (answer.kind === 'unreachable') return answer
      if (answer.kind === 'refused') {
        // Logs the method, status and code, but neither the slug nor the text.
        log.warn('cortex.editor_refused', { method, status: answer.status, code: answer.code })
        // The code goes in the error field, because the editor tells a conflict from other
        // refusals by it: a 409 arrives as { error: 'version_conflict' }.
        return webJson(answer.status, { error: answer.code ?? 'refused', ...refusalWords(answer) })
      }
      if (method === 'GET') {
        const { document } = requests.read('cortex-editor-read', cortexEditorDocumentSchema, answer.status, answer.body)
        // The editor knows the id as id, not documentId. A null becomes undefined, which JSON
        // leaves out, so the editor sees a missing field instead of null.
        const { documentId, contentMarkdown, ...known } = document
        return webJson(200, {
          document: { id: documentId ?? undefined, ...known, contentMarkdown: contentMarkdown ?? undefined },
        })
      }
      const { document } = requests.read('cortex-editor-save', cortexSavedDocumentSchema, answer.status, answer.body)
      log.info('cortex.document_saved')
      // The slug is the one that was asked for, since the schema for saves doesn't read one from
      // the reply.
      return webJson(200, { document: { slug, updatedAt: document.updatedAt } })
    },

    async rename({ title, ...document }: DocumentRef & { readonly title: string }) {
      const answer = await sendChange(requests, {
        route: 'cortex-rename',
        request: changeRequest('PATCH', document, { title }),
        reply: cortexSavedDocumentSchema,
      })
      if (answer.status !== 'ok') return answer
      log.info('cortex.document_renamed')
      const saved = answer.reply.document
      // The platform's title wins, as it may differ from what was typed. The typed one is used
      // when the reply has none.
      return { status: 'ok', title: saved.title ?? title, updatedAt: saved.updatedAt } as const
    },

    /** An empty category clears it. */
    async setCategory({ category, ...document }: DocumentRef & { readonly category: string }) {
      const answer = await sendChange(requests, {
        route: 'cortex-category',
        request: changeRequest('PATCH', document, { category }),
        reply: cortexSavedDocumentSchema,
      })
      if (answer.status !== 'ok') return answer
      // Logs whether the category was cleared, not what it is called.
      log.info('cortex.document_category_changed', { cleared: category === '' })
      return { status: 'ok', updatedAt: answer.reply.document.updatedAt } as const
    },

    async delete(document: DocumentRef) {
      const request = changeRequest('DELETE', document)
      const answer = await sendChange(requests, { route: 'cortex-delete', request, reply: NO_REPLY })
      if (answer.status !== 'ok') return answer
      log.info('cortex.document_deleted')
      return { status: 'ok' } as const
    },
  }
}

/**
 * The expected id goes into the query, which leaves the body to the changed fields and lets a
 * DELETE, which has no body, carry the id too.
 */
function changeRequest(method: 'PATCH' | 'DELETE', { slug, documentId }: DocumentRef, body?: unknown): ApiRequest {
  return { method, path: documentRoute(slug), query: { expectedDocumentId: documentId }, body }
}
