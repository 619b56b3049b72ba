/*
 * Builds tree nodes for tests, and one small tree for them to share. leaf and scope both go
 * through folder, which fills in every field, so a test names only what matters to it. The name
 * doubles as the key: two nodes with one name count as the same node in two places.
 */
import type { CortexTreeNode } from '../../../bridge/cortex/cortex-tree'

type Fields = Partial<CortexTreeNode>

/** For tests: a folder that takes additions. Its key and folder id are its name. */
export function folder(name: string, children: readonly CortexTreeNode[] = [], fields: Fields = {}): CortexTreeNode {
  // `fields` comes last and wins over the defaults; count is the number of direct children unless
  // it is given.
  return {
    key: name,
    kind: 'folder',
    scopeKind: null,
    name,
    children,
    opens: 'container',
    webLink: null,
    slug: null,
    folderId: name,
    agencyClientId: null,
    canAdd: true,
    canAddSubfolder: true,
    canReceiveMove: true,
    fileKind: null,
    updatedAt: null,
    count: children.length,
    countUnit: null,
    placementFolderId: null,
    copyPlace: null,
    ...fields,
  }
}

export function leaf(name: string, fields: Fields = {}): CortexTreeNode {
  // 'Café menu' gets the slug 'café-menu'. The leaves of SAMPLE_TREE that don't open as a document
  // pass a null slug to undo this.
  const asDocument = { kind: 'document', opens: 'document', slug: name.toLowerCase().replaceAll(' ', '-') } as const
  return folder(name, [], { ...asDocument, folderId: null, canAdd: false, count: null, ...fields })
}

export function scope(scopeKind: 'company' | 'space' | 'client', name: string, children: readonly CortexTreeNode[]) {
  // A client's name is also its agencyClientId; the other scopes have none.
  const agencyClientId = scopeKind === 'client' ? name : null
  return folder(name, children, { kind: 'scope', scopeKind, folderId: null, agencyClientId })
}

/** "Plan" stands in two places. The space itself takes no additions. */
export const SAMPLE_TREE: readonly CortexTreeNode[] = [
  scope('company', 'Company', [
    folder('Handbook', [
      folder('Old', [], { canAddSubfolder: false }),
      leaf('Plan', { updatedAt: '2026-01-01T00:00:00Z' }),
      leaf('Café menu', { updatedAt: '2026-02-01T00:00:00Z' }),
    ]),
    leaf('Memory', { kind: 'memory', opens: 'pane', slug: null }),
    leaf('Drive plan', { opens: 'link', slug: null, webLink: 'https://example.com/plan' }),
    leaf('Agents', { kind: 'sublink', opens: 'web', slug: null }),
  ]),
  scope('space', 'Projects', [
    scope('client', 'Harbour Hall', [
      leaf('Calls', { kind: 'folder', opens: 'calls', slug: null, count: 1, countUnit: 'calls' }),
      leaf('Brief'),
      leaf('Plan'),
    ]),
    leaf('Stages'),
  ]),
]
