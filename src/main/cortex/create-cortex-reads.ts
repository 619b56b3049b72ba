/*
 * Reads the knowledge base's tree and single documents, and gives them the links that open them in
 * the web app. A reply is checked against its schema by askRoute, and answers that are not ok go
 * back unchanged. The tree is checked in stages: the top nodes with the reply, and the children of
 * a node when treeNodeOf reaches it. Links are built with the workspace that came with the answer,
 * so they match the data beside them.
 */
import { z } from 'zod'
import { type CortexDocument, cortexDocumentSchema } from '../../bridge/cortex/cortex-document'
import {
  type CortexTreeNode,
  type CortexTreeRead,
  NODE_KINDS,
  NODE_OPENS,
  SCOPE_KINDS,
} from '../../bridge/cortex/cortex-tree'
import { readableList } from '../../bridge/readable-list'
import type { ServiceAnswer } from '../../bridge/service-answer'
import { askRoute } from '../backend/api/ask-route'
import type { Requests } from '../backend/api/create-calls-requests'
import { mapWorkspaceRefusal } from '../backend/api/refusals'
import { BASE, documentRoute, driveLink, WEB_PATH, webLinkOf } from './cortex-addresses'

/**
 * A field that is missing reads as null, the same as one sent as null. A missing flag reads as
 * false, so a right that the server doesn't mention counts as not given.
 */
const text = z.string().nullable().default(null)
const flag = z.boolean().default(false)

/** Fields that the app doesn't know are passed on. */
const nodeSchema = z.looseObject({
  key: z.string(),
  kind: z.enum(NODE_KINDS),
  scopeKind: z.enum(SCOPE_KINDS).nullable().default(null),
  name: z.string(),
  opens: z.enum(NODE_OPENS),
  externalUrl: text,
  webPath: text,
  slug: text,
  folderId: text,
  agencyClientId: text,
  canAdd: flag,
  canAddSubfolder: flag,
  canReceiveMove: flag,
  fileKind: text,
  updatedAt: text,
  count: z.number().nullable().default(null),
  countUnit: text,
  placementFolderId: text,
  copyPlace: z
    .union([z.object({ placementId: z.string() }), z.object({ agencyClientId: z.string() })])
    .nullable()
    .default(null),
  /** Read one by one, so that a kind of node from a newer server costs itself alone. */
  children: z.array(z.unknown()).default([]),
})
const cortexTreeSchema = z.object({ nodes: readableList(nodeSchema), truncated: flag, canManageMemory: flag })
const childrenSchema = readableList(nodeSchema)
const documentReplySchema = z.object({ document: cortexDocumentSchema })

type DocumentRead = ServiceAnswer<{ readonly document: CortexDocument; readonly webLink: string | null }>

/** The tree and single documents. Nothing is cached here: the pages keep what they read. */
export function createCortexReads({ requests, vemraOrigin }: { requests: Requests; vemraOrigin: string | null }) {
  return {
    async tree(): Promise<CortexTreeRead> {
      // A 404 here means that there is no knowledge base to show, so it becomes not-available with
      // a link to the web page. For other refusals the callback returns null and adds no meaning
      // of its own.
      const answer = await askRoute(requests, {
        route: 'cortex-tree',
        request: { method: 'GET', path: BASE },
        reply: cortexTreeSchema,
        refused: mapWorkspaceRefusal(requests, ({ status, code }, { workspaceId }) =>
          status === 404 || code === 'not_found'
            ? { status: 'not-available', webLink: webLinkOf(WEB_PATH, vemraOrigin, workspaceId) }
            : null,
        ),
      })
      if (answer.status !== 'ok') return answer
      const { reply, workspaceId } = answer
      const linkTo = (path: string) => webLinkOf(path, vemraOrigin, workspaceId)
      const tree = { nodes: reply.nodes.map((node) => treeNodeOf(node, linkTo)), truncated: reply.truncated }
      const { canManageMemory } = reply
      // With no workspace the id is an empty string, so readers of the tree needn't handle null.
      return { status: 'ok', tree, webLink: linkTo(WEB_PATH), workspaceId: workspaceId ?? '', canManageMemory }
    },

    async document(slug: string): Promise<DocumentRead> {
      const answer = await askRoute(requests, {
        route: 'cortex-document',
        request: { method: 'GET', path: documentRoute(slug) },
        reply: documentReplySchema,
      })
      if (answer.status !== 'ok') return answer
      // Encoding keeps the slug within one segment of the path.
      const webLink = webLinkOf(`${WEB_PATH}/${encodeURIComponent(slug)}`, vemraOrigin, answer.workspaceId)
      return { status: 'ok', document: answer.reply.document, webLink }
    },
  }
}

function treeNodeOf(reply: z.infer<typeof nodeSchema>, linkTo: (path: string) => string | null): CortexTreeNode {
  // externalUrl and webPath are taken out, so the pages get one finished webLink in their place.
  // Fields that the schema doesn't name stay in node and are passed on.
  const { externalUrl, webPath, children, ...node } = reply
  // The link follows the server's own value of opens, before memory and brand-kit nodes are turned
  // into panes. A memory node sent as 'web' thus ends up as a pane with a link.
  let webLink: string | null = null
  if (node.opens === 'link') webLink = driveLink(externalUrl ?? '')
  if (node.opens === 'web') webLink = linkTo(webPath ?? WEB_PATH)
  // A pane keeps its web link, for when the app can't show it.
  const opens = node.kind === 'memory' || node.kind === 'brand-kit' ? 'pane' : node.opens
  // Children are parsed here, one level at a time. One that can't be read is left out together
  // with what is below it, and its siblings stay.
  return { ...node, opens, webLink, children: childrenSchema.parse(children).map((child) => treeNodeOf(child, linkTo)) }
}
