import type { RolePerformanceView } from './role-performance-view'

/** Whom a row of the value table stands for. */
export type ValueRowFocus =
  | { readonly kind: 'person'; readonly person: string }
  | { readonly kind: 'role'; readonly role: string; readonly people: readonly string[] }

export type RolePerformanceOpening = { readonly focus: ValueRowFocus; readonly seq: number }

export type FocusTarget = {
  readonly highlighted: ReadonlySet<string>
  /** A section, and somebody in it or its top. */
  readonly scrollTo: { readonly section: number; readonly person: string | null } | null
  /** Nobody was highlighted. */
  readonly nobody: boolean
}

const NOTHING: FocusTarget = { highlighted: new Set(), scrollTo: null, nobody: false }

export function rolePerformanceFocusTarget(view: RolePerformanceView, focus: ValueRowFocus): FocusTarget {
  if (view.salaries !== 'shown') return NOTHING
  const wanted = new Set(focus.kind === 'person' ? [focus.person] : focus.people)
  const found = view.roles.flatMap(({ people }, section) =>
    people.flatMap(({ person }) => (person !== null && wanted.has(person) ? [{ section, person }] : [])),
  )
  const ownSection = focus.kind === 'role' ? view.roles.findIndex(({ name }) => sameName(name, focus.role)) : -1
  return {
    highlighted: new Set(found.map(({ person }) => person)),
    scrollTo: ownSection >= 0 ? { section: ownSection, person: null } : (found[0] ?? null),
    nobody: found.length === 0,
  }
}

/** The sheet and the list of roles are written by hand. */
function sameName(one: string, other: string): boolean {
  const plain = (name: string) => name.trim().replace(/\s+/g, ' ').toLowerCase()
  return plain(one) === plain(other)
}
