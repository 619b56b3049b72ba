export type KeptStore = { readonly keepOnly: (workspace: string) => void }

/** One person's stores and slots, each made at its first use and all held to the chosen workspace. */
export function createKeptRegistry() {
  const stores = new Map<() => KeptStore, KeptStore>()
  let workspace: string | null = null
  return {
    /** The same maker always gives the same store: `const taskViews = () => createKeptReads<TaskView>()`. */
    of<Kept extends KeptStore>(make: () => Kept): Kept {
      const known = stores.get(make)
      if (known) return known as Kept // Made by this very maker.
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
