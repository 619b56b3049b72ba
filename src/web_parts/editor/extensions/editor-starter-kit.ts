import { type AnyExtension, Extension, InputRule, Mark, Node, PasteRule } from '@tiptap/core'
import type { MarkType } from '@tiptap/pm/model'
import { NodeSelection, Plugin, Selection } from '@tiptap/pm/state'
import { EditorView } from '@tiptap/pm/view'
import { StarterKit } from '@tiptap/starter-kit'
import { clamp } from '../../../bridge/clamp'
import { openWebLink } from '../../../renderer/shared/web/open-web-link'
import { NODE_WRITERS } from '../markdown/node-writers'
import { beginItemsWithText } from '../markdown/pasted-html'
import './editor.css'
import { linkTextPlugin } from './link-text-plugin'

/** Addresses that would run code, and those of the dialect, which its own nodes take. */
const NOT_A_LINK = /^(?:javascript|vbscript|data|mention|page|date|remind):/i

const EMPHASIS = new Set(['bold', 'italic', 'strike'])

/** Tiptap's starter kit, changed where it would lose something on the way to markdown and back. */
export function editorStarterKit() {
  return StarterKit.extend({
    addExtensions() {
      return [...(this.parent?.().map(fitToMarkdown) ?? []), SelectionBeyondText, LineBesideBlock, TabWhileWriting]
    },
    // After the list's own Tab. When that can't indent, the next words would go to another control of the window.
    addKeyboardShortcuts: () => ({
      Tab: ({ editor }) => ['listItem', 'codeBlock', 'sourceBlock'].some((name) => editor.isActive(name)),
    }),
  }).configure({
    underline: false,
    dropcursor: { color: 'var(--accent)', width: 2 },
    link: {
      HTMLAttributes: { target: '_blank', rel: 'noreferrer noopener' },
      // Browsers skip blanks and control characters in a scheme. Main decides what a click may open.
      isAllowedUri: (address) => !NOT_A_LINK.test(address.replace(/[^!-~]/g, '')),
      // "notes.md" is no address, and "https://a.test/123…" only a part of one.
      shouldAutoLink: (address) => /^(?:https?:\/\/|mailto:)[^…]*$/i.test(address),
    },
  })
}

/**
 * Outside its own box, the editor finds no place in the text for the pointer. A quick selection that goes on beyond the
 * text would end some letters short of the line's start or end, so it asks for the nearest place inside.
 */
const SelectionBeyondText = Extension.create({
  name: 'selectionBeyondText',
  addProseMirrorPlugins: () => [
    new Plugin({
      view(view) {
        view.posAtCoords = ({ left, top }) => {
          const box = view.dom.getBoundingClientRect()
          // The right and the bottom edge lie outside, where a whole block would be taken for the place.
          const inside = { left: clamp(left, box.left, box.right - 1), top: clamp(top, box.top, box.bottom - 1) }
          return EditorView.prototype.posAtCoords.call(view, inside)
        }
        return {}
      },
    }),
  ],
})

/** A selected widget or divider would be replaced by what is typed or pasted, which gets a line of its own instead. */
const LineBesideBlock = Extension.create({
  name: 'lineBesideBlock',
  priority: 1_000, // A pasted picture has a handler of its own, which would replace the block before.
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleKeyPress: beginLine,
        handlePaste: beginLine,
        handleKeyDown(view, { key, keyCode, shiftKey, ctrlKey, metaKey }) {
          const isLineBreak = key === 'Enter' && (shiftKey || ctrlKey || metaKey)
          return (isLineBreak || keyCode === 229) && beginLine(view) // 229: an input method begins.
        },
      },
    }),
  ],
})

/** The event then goes on, into the new line. */
function beginLine({ state, dispatch }: EditorView): false {
  const { selection, schema, tr } = state
  if (selection instanceof NodeSelection && selection.node.isBlock) {
    const at = selection.$from.nodeBefore?.isTextblock ? selection.to : selection.from
    tr.insert(at, schema.node('paragraph'))
    dispatch(tr.setSelection(Selection.near(tr.doc.resolve(at + 1))))
  }
  return false
}

/**
 * Whoever has written or pressed in the text stays in it with Tab, or the next words would press other controls. Escape
 * ends that, and so does going to another control. Whoever only passes through with the keyboard goes on.
 */
const TabWhileWriting = Extension.create({
  name: 'tabWhileWriting',
  priority: 1, // The lowest: menus, lists, tables and code take Tab first.
  addStorage: () => ({ isWriting: false }),
  onUpdate() {
    this.storage.isWriting = true
  },
  onBlur({ event }) {
    if (event.relatedTarget) this.storage.isWriting = false // Without one, another window has come to the front.
  },
  addKeyboardShortcuts() {
    return {
      Escape: () => {
        this.storage.isWriting = false
        return false
      },
      Tab: ({ editor: { state, view } }) => {
        const { selection, tr } = state
        const isBlock = selection instanceof NodeSelection && selection.node.isBlock
        if (!this.storage.isWriting || isBlock) return false
        if (selection.empty) view.dispatch(tr.insertText(' ').scrollIntoView()) // Markdown would lose a tab character.
        return true
      },
    }
  },
  addProseMirrorPlugins() {
    const mousedown = () => {
      this.storage.isWriting = true
    }
    const attributes = { 'aria-description': 'Escape, then Tab, leaves the text.' }
    return [new Plugin({ props: { attributes, handleDOMEvents: { mousedown } } })]
  },
})

function fitToMarkdown(extension: AnyExtension): AnyExtension {
  // Code may be bold or a link. The writer needs it as the innermost mark, which the lowest priority makes it.
  if (extension instanceof Mark && extension.name === 'code')
    return extension.extend({ excludes: 'code', priority: 90 })
  if (extension instanceof Mark && EMPHASIS.has(extension.name)) {
    return extension.extend({
      addInputRules() {
        return this.parent?.().map(withoutBlanksInside) ?? []
      },
      addPasteRules: () => [], // Pasted text is read as markdown, which knows better what is emphasis.
    })
  }
  if (extension instanceof Mark && extension.name === 'link') {
    return extension.extend({
      addPasteRules() {
        return this.parent?.().map((rule) => exceptInLinksAndCode(rule, this.type)) ?? []
      },
      addProseMirrorPlugins() {
        const documentLinks = new Plugin({ props: { handleClick: openDocumentLink } })
        return [linkTextPlugin(this.type), documentLinks, ...(this.parent?.() ?? [])]
      },
    })
  }
  if (!(extension instanceof Node)) return extension

  const serialize = NODE_WRITERS[extension.name]
  if (!serialize) return extension
  const markdown =
    extension.name === 'listItem' ? { serialize, parse: { updateDOM: beginItemsWithText } } : { serialize }
  const fitted = extension.extend({ addStorage: () => ({ markdown }) })
  // Its paste handler takes a numbered list from the markdown reader, and drops the formatting in it.
  return extension.name === 'orderedList' ? fitted.extend({ addProseMirrorPlugins: () => [] }) : fitted
}

/** Tiptap would open its address within the app, which leads nowhere. */
function openDocumentLink(_view: EditorView, _position: number, { button, target }: MouseEvent): boolean {
  const href = target instanceof Element && target.closest('a')?.getAttribute('href')
  if (button !== 0 || !href || !href.startsWith('/cortex/')) return false
  void openWebLink(href)
  return true
}

/** The stars of "2 * 4 * 5" stay. */
function withoutBlanksInside({ find, handler, undoable }: InputRule): InputRule {
  if (!(find instanceof RegExp)) return new InputRule({ find, handler, undoable })
  return new InputRule({
    handler,
    undoable,
    find(text) {
      const match = find.exec(text)
      const inner = match?.at(-1)
      if (!match || inner === undefined || inner !== inner.trim()) return null
      return { index: match.index, text: match[0], replaceWith: inner }
    },
  })
}

/** A link that shows its address in a short form keeps its own address, and an address in code is an example. */
function exceptInLinksAndCode({ find, handler }: PasteRule, link: MarkType): PasteRule {
  return new PasteRule({
    find,
    handler(match) {
      const { state, range } = match
      // With null, Tiptap would drop the rule's other matches, too.
      const isKept = [link, link.schema.marks.code].some(
        (type) => type && state.doc.rangeHasMark(range.from, range.to, type),
      )
      return isKept || isCutOff(match) ? undefined : handler(match)
    },
  })
}

/**
 * Tiptap looks only up to where the old text and the new one end alike: of "/news.html" in place of "/guide.html", it
 * would link "/news". The caret stands behind all that was pasted.
 */
function isCutOff({ state: { doc, selection }, range }: Parameters<PasteRule['handler']>[0]): boolean {
  const rest = doc.resolve(range.to).nodeAfter?.text ?? ''
  return range.to < selection.from && /^\S*[\p{L}\p{N}/]/u.test(rest)
}
