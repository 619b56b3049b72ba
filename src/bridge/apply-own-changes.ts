type Entry = Readonly<Record<string, unknown>>
/** What tells an item of a list from the others. Null for one without a name of its own: a record's content tells then. */
type Identify = (item: unknown) => string | null

/**
 * Puts what a person changed on the value that is stored now, so that a form which was open for a while doesn't undo
 * what others changed meanwhile. `opened` is the value that the form began with, `edited` the one it would save, and
 * `stored` is read just before saving. Where both changed the same value, the person's counts, being the later save.
 *
 * Records are compared key by key. Lists are compared item by item, where a text is its own identity, and a record has
 * its `id` or, without one, its content. The content also tells apart what shares an identity. Lists of anything else,
 * such as two coordinates, are compared as a whole.
 */
export function applyOwnChanges<Value>(
  opened: Value,
  edited: Value,
  stored: Value,
  identify: Identify = identityOf,
): Value {
  return merge(opened, edited, stored, identify) as Value // Built from the three values, key by key.
}

function merge(opened: unknown, edited: unknown, stored: unknown, identify: Identify): unknown {
  if (isSame(opened, edited)) return stored
  if (isEntry(opened) && isEntry(edited) && isEntry(stored)) return mergeEntries(opened, edited, stored, identify)
  if (Array.isArray(opened) && Array.isArray(edited) && Array.isArray(stored)) {
    return mergeLists(opened, edited, stored, identify) ?? edited
  }
  return edited
}

function mergeEntries(opened: Entry, edited: Entry, stored: Entry, identify: Identify): Entry {
  const keys = new Set([...Object.keys(stored), ...Object.keys(edited)])
  const merged = [...keys].map((key) => [key, merge(opened[key], edited[key], stored[key], identify)] as const)
  return Object.fromEntries(merged.filter(([, value]) => value !== undefined))
}

function mergeLists(
  openedItems: readonly unknown[],
  editedItems: readonly unknown[],
  storedItems: readonly unknown[],
  identify: Identify,
): unknown[] | null {
  const shared = new Set([openedItems, editedItems, storedItems].flatMap((items) => repeated(items.map(identify))))
  const identifyAlone: Identify = (item) => {
    const id = identify(item)
    return isEntry(item) && shared.has(id) ? null : id
  }
  const opened = byIdentity(openedItems, identifyAlone)
  const edited = byIdentity(editedItems, identifyAlone)
  const stored = byIdentity(storedItems, identifyAlone)
  if (!opened || !edited || !stored) return null

  const isKept = (id: string) => edited.has(id) || !opened.has(id)
  const common = [...opened.keys()].filter((id) => edited.has(id))
  const isMoved = !isSame(
    [...edited.keys()].filter((id) => opened.has(id)),
    common,
  )
  const [leading, following] = isMoved ? [edited, stored] : [stored, edited]
  // Somebody else's removal counts, unless the person has changed that item.
  const isThere = (id: string) => stored.has(id) || !isSame(opened.get(id), edited.get(id))
  return weave([...leading.keys()], [...following.keys()])
    .filter((id) => isKept(id) && isThere(id))
    .map((id) =>
      stored.has(id)
        ? merge(opened.get(id), edited.get(id) ?? stored.get(id), stored.get(id), identify)
        : edited.get(id),
    )
}

function repeated<Item>(items: readonly Item[]): Item[] {
  const seen = new Set<Item>()
  return items.filter((item) => seen.size === seen.add(item).size)
}

/** Adds what only the second order has, each behind the neighbour that it follows there. */
function weave(order: readonly string[], other: readonly string[]): string[] {
  const woven = [...order]
  const known = new Set(order)
  other.forEach((id, index) => {
    if (known.has(id)) return
    woven.splice(index === 0 ? 0 : woven.indexOf(other[index - 1] ?? '') + 1, 0, id)
  })
  return woven
}

function byIdentity(items: readonly unknown[], identify: Identify): ReadonlyMap<string, unknown> | null {
  const known = new Map<string, unknown>()
  for (const item of items) {
    const id = identify(item) ?? (isEntry(item) ? contentOf(item) : null)
    if (id === null) return null
    let count = 1
    while (known.has(`${count} ${id}`)) count += 1 // The same file may be there twice.
    known.set(`${count} ${id}`, item)
  }
  return known
}

/** The same for all records with the same values, in whichever order their keys are. */
const contentOf = (entry: Entry): string =>
  JSON.stringify(entry, (_, value: unknown) =>
    isEntry(value) ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1))) : value,
  )

function identityOf(item: unknown): string | null {
  if (typeof item === 'string') return item
  return isEntry(item) && typeof item.id === 'string' ? item.id : null
}

function isEntry(value: unknown): value is Entry {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

function isSame(a: unknown, b: unknown): boolean {
  if (Array.isArray(a) && Array.isArray(b)) return a.length === b.length && a.every((item, at) => isSame(item, b[at]))
  if (!isEntry(a) || !isEntry(b)) return Object.is(a, b)
  const keys = new Set([...Object.keys(a), ...Object.keys(b)])
  return [...keys].every((key) => isSame(a[key], b[key]))
}
