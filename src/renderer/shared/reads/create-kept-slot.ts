/** A cache of a single page for one workspace: what a list showed last. */
export function createKeptSlot<Page>() {
  let kept: { readonly workspace: string; readonly page: Page } | null = null
  return {
    read: (workspace: string) => (kept?.workspace === workspace ? kept.page : undefined),
    keep(workspace: string, page: Page) {
      kept = { workspace, page }
    },
    keepOnly(workspace: string) {
      if (kept?.workspace !== workspace) kept = null
    },
    forget() {
      kept = null
    },
  }
}
