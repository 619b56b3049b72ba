/*
 * Serves the brief of each space, folder and list: reading and saving it, and listing, reading and
 * restoring its revisions. The same set of routes is built once per kind of place. Handlers go
 * through `withBrief`, which finds the place, checks the role and passes on the brief with a
 * function that writes it as JSON. Saving and restoring can compare the time of the caller's last
 * known edit with the stored one and answer 409 if they differ.
 */
import { z } from 'zod'
import { BRIEF_MAX_LENGTH, BRIEF_TITLE_MAX_LENGTH } from '../../../../src/bridge/tasks/brief'
import { PLACE_KINDS, type PlaceKind, type TaskRole } from '../../../../src/bridge/tasks/space-tree'
import { type Answer, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../../route'
import type { PlatformState } from '../../state'
import { hasRole, NOT_ALLOWED, NOT_FOUND, TASKS, withPlace } from '../task-access'
import { addRevision, type Brief, briefOf, editBrief, marksOf, type Revision, textOf, touch } from './brief-store'

/**
 * Trimmed before the length is checked, so a title of spaces alone is refused.
 */
const title = z.string().trim().min(1).max(BRIEF_TITLE_MAX_LENGTH)
const saveBody = z
  .object({ contentMarkdown: z.string().max(BRIEF_MAX_LENGTH), title, baseLastEditedAt: z.string().nullable() })
  .partial()
const restoreBody = z.object({ expectedLastEditedAt: z.string().nullable() })

/** The briefs of spaces, folders and lists, with their revisions. */
export function briefRoutes(state: PlatformState): ProductRoute[] {
  return PLACE_KINDS.flatMap((kind) => routesOf(state, kind))
}

function routesOf(state: PlatformState, kind: PlaceKind): ProductRoute[] {
  const path = `${TASKS}/${kind}s/:id/brief`

  /** `briefJson` writes the brief as it is when called. */
  function withBrief(
    request: ProductRequest,
    needs: TaskRole,
    answer: (brief: Brief, briefJson: () => object) => Answer,
  ) {
    // Somebody who only sees a list in a space doesn't see the space's brief, and a read must not answer 403.
    return withPlace(state, request, { kind, id: request.params.id }, (place) => {
      // Without the role of viewer the answer is the same as for a place that doesn't exist. Only
      // a viewer who lacks the role in `needs` is told that it isn't allowed.
      if (!hasRole(request, place, 'viewer')) return NOT_FOUND
      if (!hasRole(request, place, needs)) return NOT_ALLOWED
      const brief = briefOf(state, place)
      // The title falls back to the place's name until the brief has its own, so it follows a
      // renamed place until then.
      return answer(brief, () => ({
        title: brief.title ?? place.name,
        contentMarkdown: textOf(brief),
        lastEditedAt: brief.lastEditedAt,
        frozenSections: [],
        marks: marksOf(brief),
        canEdit: hasRole(request, place, 'member'),
        canLead: hasRole(request, place, 'lead'),
      }))
    })
  }

  // Serves both PUT routes. The one for titles has a schema with just `title`, so there the text
  // and the base time are undefined, and both the check for staleness and the edit of the text are
  // skipped.
  function save(request: ProductRequest & { readonly body: z.infer<typeof saveBody> }) {
    // For `baseLastEditedAt`, undefined means that the caller asks for no check, while null claims
    // that the brief was never edited.
    const { contentMarkdown, title, baseLastEditedAt } = request.body
    return withBrief(request, 'member', (brief, briefJson) => {
      // For a list, only the app checks.
      if (kind !== 'list' && baseLastEditedAt !== undefined && isStale(brief, baseLastEditedAt)) return conflict(brief)
      // The check for staleness has to come before this first write, so that a refused save leaves
      // title and text as they were.
      if (title !== undefined) {
        brief.title = title
        touch(state, brief)
      }
      // Text equal to the stored one doesn't count as an edit, so saving twice doesn't call
      // `editBrief` twice.
      if (contentMarkdown !== undefined && contentMarkdown !== textOf(brief)) {
        editBrief(state, brief, request.person.name, contentMarkdown)
      }
      // Called after the edits, so the answer has the new `lastEditedAt`, which the caller needs
      // as the base of the next save.
      return json({ brief: briefJson() })
    })
  }

  return [
    {
      method: 'GET',
      path,
      answer: (request) => withBrief(request, 'viewer', (_, briefJson) => json({ brief: briefJson() })),
    },
    { method: 'PUT', path, answer: withBody(saveBody, save) },
    { method: 'PUT', path: `${path}/title`, answer: withBody(z.object({ title }), save) },
    {
      method: 'GET',
      path: `${path}/revisions`,
      answer: (request) =>
        withBrief(request, 'viewer', (brief, briefJson) =>
          json({ brief: briefJson(), revisions: brief.revisions.map((revision) => revisionJson(brief, revision)) }),
        ),
    },
    {
      method: 'GET',
      path: `${path}/revisions/:revisionId`,
      answer: (request) =>
        withBrief(request, 'viewer', (brief) => {
          // Searched among this brief's revisions only, so the id of another brief's revision
          // isn't found.
          const revision = brief.revisions.find(({ id }) => id === request.params.revisionId)
          if (!revision) return NOT_FOUND
          return json({ revision: { ...revisionJson(brief, revision), contentMarkdown: revision.contentMarkdown } })
        }),
    },
    {
      method: 'POST',
      path: `${path}/revisions/:revisionId/restore`,
      answer: withBody(restoreBody, (request) =>
        withBrief(request, 'member', (brief, briefJson) => {
          const revision = brief.revisions.find(({ id }) => id === request.params.revisionId)
          if (!revision) return NOT_FOUND
          // Unlike saving, restoring makes this check for lists too, and the schema requires the
          // time.
          if (isStale(brief, request.body.expectedLastEditedAt)) return conflict(brief)
          // Comes after the check for staleness: an outdated caller gets the conflict even if the
          // text is already the same.
          if (revision.contentMarkdown === textOf(brief)) return json({ status: 'unchanged' })
          // The old text goes in as a further revision, under the name of whoever restores it,
          // instead of cutting the history back.
          addRevision(state, brief, { ...revision, source: 'restore', authorName: request.person.name })
          return json({ status: 'restored', brief: briefJson() })
        }),
      ),
    },
  ]
}

/**
 * Times are compared as instants, so `10:00:00Z` and `10:00:00.000Z` on the same day match. Two
 * nulls match as well, and null against a time is stale. A base that can't be parsed gives NaN,
 * which equals nothing, and so is stale.
 */
function isStale({ lastEditedAt }: Brief, base: string | null): boolean {
  return lastEditedAt === null || base === null ? lastEditedAt !== base : Date.parse(lastEditedAt) !== Date.parse(base)
}

/**
 * Sends the stored time along, so that the caller can tell which state it missed.
 */
function conflict({ lastEditedAt }: Brief): Answer {
  return refuse(409, 'conflict', { serverLastEditedAt: lastEditedAt })
}

/**
 * The first revision counts as the current one, so the list must stay newest first. The text is
 * left out here, and the route for a single revision adds it.
 */
function revisionJson({ revisions }: Brief, { id, createdAt, source, authorName }: Revision) {
  return { id, createdAt, source, authorName, isCurrent: id === revisions[0]?.id }
}
