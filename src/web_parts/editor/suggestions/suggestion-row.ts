import type { Editor, Range } from '@tiptap/core'
import type { ReactNode } from 'react'

/** A row of the slash menu or the mention menu. */
export type SuggestionRow = {
  /** Unique within its menu. */
  readonly key: string
  readonly title: string
  /** Muted text after the title. */
  readonly subLabel?: string
  /** Read out instead of the title. */
  readonly ariaLabel?: string
  /** A second line, in the classic look only. */
  readonly description?: string
  readonly glyph?: string
  /** The markdown that does the same when typed. */
  readonly shortcut?: string
  readonly section?: string
  /** "path" is an indented row that belongs to the one above. */
  readonly variant?: 'featured' | 'path'
  /** Shown in place of the glyph box. */
  readonly leading?: ReactNode
  /** Stops the pointer only: a key still reaches `run`, which must check for itself. */
  readonly disabledReason?: string
  /** Only the arrow keys make it the active row, so that Enter can't pick it by accident. */
  readonly pickOnlyWhenChosen?: boolean
  /** `range` covers the typed trigger and query. */
  readonly run: (editor: Editor, range: Range) => void
}

/** How the editor's keys reach an open menu. Gives whether the menu took the key. */
export type SuggestionKeyHandle = { readonly onKeyDown: (event: KeyboardEvent) => boolean }
