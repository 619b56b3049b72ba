import { Extension, InputRule } from '@tiptap/core'
import type { ResolvedPos } from '@tiptap/pm/model'

const BULLET_MARKER_INPUT_REGEX = /^\s*[-+*] $/

/** Drops a "- " that is typed, out of habit, in a line that already is a bullet. */
export const MarkdownListShortcuts = Extension.create({
  name: 'markdownListShortcuts',
  priority: 200,

  addInputRules: () => [
    new InputRule({
      find: BULLET_MARKER_INPUT_REGEX,
      handler({ state, range }) {
        if (!isInsideBulletList(state.selection.$from)) return null
        state.tr.delete(range.from, range.to)
        return undefined
      },
    }),
  ],
})

function isInsideBulletList($pos: ResolvedPos): boolean {
  for (let depth = $pos.depth; depth > 0; depth--) {
    if ($pos.node(depth).type.name === 'bulletList') return true
  }
  return false
}
