import type { DeclaredControls } from './declared-controls'

/** What agents write to describe one board, or one page of it. It holds no data: the server binds that separately. */

export const A2UI_ROOT_ID = 'root'

type Pointer = { readonly path: string }

/** What every component has, and how one refers to others. `spec` has the exact type of each kind. */
export type A2uiNode = {
  readonly id: string
  readonly component: string
  readonly title?: string
  readonly children?: readonly string[]
  /** "/sources/<key>". */
  readonly data?: Pointer
  /** "/form/<key>". */
  readonly value?: Pointer
  readonly cites?: readonly string[]
}

export type A2uiSourceLeaf = {
  readonly source: string
  readonly params?: Readonly<Record<string, unknown>>
  readonly dependsOnControls?: readonly string[]
}

export type A2uiDeriveOp = 'add' | 'subtract' | 'multiply' | 'divide'

/** A figure that the server calculates from others. */
export type A2uiDerivedDescriptor = {
  readonly derive: { readonly op: A2uiDeriveOp; readonly of: readonly A2uiSourceLeaf[] }
}

export type A2uiSourceDescriptor = A2uiSourceLeaf | A2uiDerivedDescriptor

export type A2uiPage = { readonly id: string; readonly name: string; readonly children: readonly string[] }

export type A2uiSurfaceSpec<Node extends A2uiNode = A2uiNode> = {
  readonly surfaceId?: string
  readonly components: readonly Node[]
  readonly dataModel: {
    readonly sources: Readonly<Record<string, A2uiSourceDescriptor>>
    readonly form?: Readonly<Record<string, unknown>>
  }
  readonly controls?: DeclaredControls
  readonly pages?: readonly A2uiPage[]
  /** On a surface that is one page of a board with pages. */
  readonly page?: Readonly<Record<string, unknown>>
}

/** `path` has dots between its steps. `message` addresses whoever wrote the specification. */
export type A2uiSpecIssue = { readonly path: string; readonly message: string }

/** The key of a data or form entry that a pointer names. */
export function a2uiPointerKey(pointer: string): string {
  return pointer.slice(pointer.lastIndexOf('/') + 1)
}

export function childIdsOf(node: A2uiNode): readonly string[] {
  return node.children ?? []
}

export function dataPointerOf(node: A2uiNode): string | undefined {
  return node.data?.path
}

export function formPointerOf(node: A2uiNode): string | undefined {
  return node.value?.path
}

export function citedIdsOf(node: A2uiNode): readonly string[] {
  return node.cites ?? []
}

export function isA2uiDerivedDescriptor(entry: A2uiSourceDescriptor): entry is A2uiDerivedDescriptor {
  return Object.hasOwn(entry, 'derive')
}

/** The entry itself, or the figures that a calculated one is made of. */
export function a2uiDescriptorLeaves(entry: A2uiSourceDescriptor): readonly A2uiSourceLeaf[] {
  return isA2uiDerivedDescriptor(entry) ? entry.derive.of : [entry]
}

/** The entry that a pointer names, or nothing. */
export function a2uiSourceEntryOf(spec: A2uiSurfaceSpec, pointer: string): A2uiSourceDescriptor | undefined {
  return ownEntry(spec.dataModel.sources, a2uiPointerKey(pointer))
}

export function isDateRangeControl(spec: A2uiSurfaceSpec, key: string): boolean {
  return ownEntry(spec.controls, key)?.kind === 'dateRange'
}

/** Keys come from outside, and "constructor" is one that every record seems to have. */
export function ownEntry<Value>(record: Readonly<Record<string, Value>> | undefined, key: string): Value | undefined {
  return record && Object.hasOwn(record, key) ? record[key] : undefined
}
