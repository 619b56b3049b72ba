type Keeper = { readonly keepOnly: (workspace: string) => void }

/** One person's stores and slots, each made at its first use and all held to the chosen workspace. */
export function createKeptShelf() {
  const keepers = new Map<() => Keeper, Keeper>()
  let workspace: string | null = null
  return {
    /** The same maker always gives the same store: `const taskViews = () => createKeptReads<TaskView>()`. */
    of<Kept extends Keeper>(make: () => Kept): Kept {
      const known = keepers.get(make)
      if (known) return known as Kept // Made by this very maker.
      const made = make()
      if (workspace !== null) made.keepOnly(workspace)
      keepers.set(make, made)
      return made
    },
    keepOnly(next: string) {
      workspace = next
      for (const keeper of keepers.values()) keeper.keepOnly(next)
    },
  }
}
