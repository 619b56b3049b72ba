import type { ReactNode } from 'react'

/** What a view has to say about itself. It stands under the content, where a late note moves nothing. */
export const PageNotes = ({ children }: { children: ReactNode }) => (
  <div className="grid gap-2 border-border border-t px-4 py-2 empty:hidden sm:px-8">{children}</div>
)
