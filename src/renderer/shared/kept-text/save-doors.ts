import type { DesktopApi } from '../../../bridge/contract'
import type { BriefPlace } from '../../../bridge/tasks/brief'
import { type WebAnswer, webJson } from '../../../bridge/web-answer'
import type { KeptSaveDoor } from './create-kept-saves'
import type { Confirmed, KeptPlace } from './kept-text-state'

/** The document editor takes no other code for a conflict. */
const VERSION_CONFLICT = 'version_conflict'

export function createDocumentDoor(editorRequest: DesktopApi['cortex']['editorRequest']): KeptSaveDoor {
  return {
    async read({ slug, placeId, workspace }) {
      if (slug === null) return null
      const { id, contentMarkdown, updatedAt } = fieldsOf(
        successOf(await editorRequest({ method: 'GET', slug, ...typedIn(workspace) })).document,
      )
      // The slug may have passed to another document.
      const isThisOne = typeof id === 'string' && id.toLowerCase() === placeId.toLowerCase()
      if (!isThisOne || typeof contentMarkdown !== 'string' || typeof updatedAt !== 'string') return null
      return { contentMarkdown, lastEditedAt: updatedAt }
    },
    async save({ slug, placeId: documentId, workspace }, contentMarkdown, expectedUpdatedAt) {
      if (slug === null) return { kind: 'unreachable' }
      const save = { contentMarkdown, expectedUpdatedAt }
      return editorRequest({ method: 'PATCH', slug, documentId, save, ...typedIn(workspace) })
    },
    confirmed(answer, contentMarkdown) {
      const { updatedAt } = fieldsOf(successOf(answer).document)
      return typeof updatedAt === 'string' ? { contentMarkdown, lastEditedAt: updatedAt } : null
    },
    isConflict: (answer) => isStatus409(answer) && jsonFieldsOf(answer.body).error === VERSION_CONFLICT,
    // The editor's own test: a document that was never saved can open with a text built from other fields.
    unwritten: ({ contentMarkdown }, { ownSaved }) => contentMarkdown === '' && ownSaved === null,
    savedAnswer: ({ lastEditedAt }, { slug }) => webJson(200, { document: { slug, updatedAt: lastEditedAt } }),
    conflictAnswer: () => webJson(409, { error: VERSION_CONFLICT }),
  }
}

export function createBriefDoor(tasks: () => Pick<DesktopApi['tasks'], 'brief' | 'briefRequest'>): KeptSaveDoor {
  return {
    /** Gives the whole brief, so that `savedAnswer` can too. */
    async read(place) {
      const answer = await tasks().brief({ ...briefPlaceOf(place), ...typedIn(place.workspace) })
      return answer.status === 'ok' ? answer.brief : null
    },
    save(place, contentMarkdown, lastEditedAt) {
      const body = JSON.stringify({ contentMarkdown, baseLastEditedAt: lastEditedAt })
      const request = { ...briefPlaceOf(place), action: 'save', revisionId: null, body } as const
      return tasks().briefRequest({ ...request, ...typedIn(place.workspace) })
    },
    confirmed: confirmedBy,
    isConflict: isStatus409,
    unwritten: ({ lastEditedAt }) => lastEditedAt === null,
    savedAnswer: (brief) => webJson(200, { brief }),
    conflictAnswer(answer, current, { confirmed }) {
      const serverLastEditedAt = (current ?? confirmed)?.lastEditedAt ?? undefined
      return webJson(409, {
        error: 'conflict',
        serverLastEditedAt,
        ...(isStatus409(answer) && jsonFieldsOf(answer.body)),
      })
    },
  }
}

/** A text goes where it was typed, also after another workspace was chosen. One typed before any was has no own. */
export const typedIn = (workspace: string) => (workspace === '' ? {} : { workspaceId: workspace })

/** The saved brief in the answer to a save or a restore. */
export function confirmedBy(answer: WebAnswer): Confirmed | null {
  const { contentMarkdown, lastEditedAt } = fieldsOf(successOf(answer).brief)
  if (typeof contentMarkdown !== 'string' || lastEditedAt === undefined) return null
  return { contentMarkdown, lastEditedAt: typeof lastEditedAt === 'string' ? lastEditedAt : null }
}

/** The fields of a JSON object, and none for any other text. The window loads this at start, hence no schema library. */
export function jsonFieldsOf(text: string | null): Readonly<Record<string, unknown>> {
  try {
    return fieldsOf(JSON.parse(text ?? ''))
  } catch {
    return {}
  }
}

const fieldsOf = (value: unknown): Readonly<Record<string, unknown>> => (typeof value === 'object' ? { ...value } : {})

function successOf(answer: WebAnswer) {
  return answer.kind === 'answer' && answer.status >= 200 && answer.status < 300 ? jsonFieldsOf(answer.body) : {}
}

function isStatus409(answer: WebAnswer): answer is Extract<WebAnswer, { kind: 'answer' }> {
  return answer.kind === 'answer' && answer.status === 409
}

function briefPlaceOf({ kind, placeId }: KeptPlace): BriefPlace {
  if (kind === 'document' || kind === 'task-description') throw new Error(`A ${kind} has no brief`)
  return { kind, placeId }
}
