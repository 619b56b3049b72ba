export type KeptStore = { readonly keepOnly: (workspace: string) => void }

/** One person's stores and slots, each created on first use and limited to the chosen workspace. */
export function createKeptRegistry() {
  const stores = new Map<() => KeptStore, KeptStore>()
  let workspace: string | null = null
  return {
    /** The same factory always gives the same store: `const taskViews = () => createKeptReads<TaskView>()`. */
    of<Kept extends KeptStore>(make: () => Kept): Kept {
      const known = stores.get(make)
      if (known) return known as Kept // It was created by this factory.
      const made = make()
      if (workspace !== null) made.keepOnly(workspace)
      stores.set(make, made)
      return made
    },
    keepOnly(next: string) {
      workspace = next
      for (const store of stores.values()) store.keepOnly(next)
    },
  }
}
