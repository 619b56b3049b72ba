import { type Editor, Node } from '@tiptap/core'
import { Fragment, type Node as ProseMirrorNode, Slice } from '@tiptap/pm/model'
import { Plugin } from '@tiptap/pm/state'
import { NodeViewWrapper, type ReactNodeViewProps, ReactNodeViewRenderer } from '@tiptap/react'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
import { isLowerCaseUuid } from '../../bridge/is-uuid'
import { buildWidgetEnvelope } from '../../bridge/markdown/widget-envelopes'
import { cx } from '../../renderer/shared/cx'
import { toastsFromHere } from '../../renderer/shared/overlays/toast-list'
import { type CortexWidgets, DOCUMENT_WIDGETS_ATTRIBUTE, useCortexWidgets } from '../editor/dialect/cortex-widgets'
import { WIDGET_ENVELOPE_TOKEN, widgetEnvelopeBlockRule } from '../editor/dialect/document-parser'
import { WidgetBlock } from './block/widget-block'
import { WIDGET_BOX_CLASS, WidgetGlyph } from './block/widget-shell'
import { WIDGET_PASTE_LEFT_OUT_TOAST, WIDGET_PLACEHOLDER_TEXT } from './widget-copy'

const WIDGET_ID_ATTRIBUTE = 'data-vemra-widget-id'
/** Events from these are theirs alone. A click anywhere else in the block selects it. */
const CONTROLS = 'button, [data-widget-panel]'

const markdown: MarkdownNodeSpec = {
  serialize(state, node) {
    state.write(buildWidgetEnvelope(node.attrs.widgetId))
    state.closeBlock(node)
  },
  parse: {
    setup(md) {
      if (md.renderer.rules[WIDGET_ENVELOPE_TOKEN]) return // This runs before every parse, on the same parser.
      // Ahead of underlined headings: a "---" right under a widget is a rule, as in the reader.
      md.block.ruler.before('lheading', WIDGET_ENVELOPE_TOKEN, widgetEnvelopeBlockRule)
      md.renderer.rules[WIDGET_ENVELOPE_TOKEN] = (tokens, at) =>
        `<div ${WIDGET_ID_ATTRIBUTE}="${tokens[at]?.meta.widgetId}"></div>\n`
    },
  },
}

/** The widgets that each editor has shown, and whether they still have a record. */
const shownWidgets = new WeakMap<Editor, Map<string, boolean>>()

function shownIn(editor: Editor): Map<string, boolean> {
  const shown = shownWidgets.get(editor) ?? new Map()
  shownWidgets.set(editor, shown)
  return shown
}

/** Whether the widget belongs to the editor's document, though it may have been cut from the text long ago. */
function isOwnWidget(editor: Editor, widgetId: string): boolean {
  const surface = editor.view.dom.closest(`[${DOCUMENT_WIDGETS_ATTRIBUTE}]`)
  const listed = surface?.getAttribute(DOCUMENT_WIDGETS_ATTRIBUTE)?.split(' ') ?? []
  return shownIn(editor).get(widgetId) ?? listed.includes(widgetId)
}

/** A widget in the text. It holds only the id, and is saved as the widget's envelope line. */
export const WidgetNode = Node.create({
  name: 'widget',
  group: 'block',
  atom: true,

  addAttributes: () => ({
    widgetId: {
      default: null,
      parseHTML: (element) => element.getAttribute(WIDGET_ID_ATTRIBUTE),
      renderHTML: ({ widgetId }) => ({ [WIDGET_ID_ATTRIBUTE]: widgetId }),
    },
  }),
  // Pasted markup can carry any id, and only a UUID can be written as an envelope.
  parseHTML: () => [
    {
      tag: `div[${WIDGET_ID_ATTRIBUTE}]`,
      getAttrs: (element) => isLowerCaseUuid(element.getAttribute(WIDGET_ID_ATTRIBUTE)) && null,
    },
  ],
  renderHTML: ({ HTMLAttributes }) => ['div', HTMLAttributes],
  addStorage: () => ({ markdown }),

  addNodeView() {
    const render = ReactNodeViewRenderer(WidgetNodeView, {
      stopEvent: ({ event }) => event.target instanceof Element && event.target.closest(CONTROLS) !== null,
    })
    return (props) => {
      shownIn(this.editor).set(String(props.node.attrs.widgetId), true)
      return render(props)
    }
  },

  addProseMirrorPlugins() {
    const { editor, type } = this
    return [
      new Plugin({
        props: {
          /** A widget's record belongs to its document, so a copy in another one would be dead. */
          transformPasted(slice) {
            const kept = withoutNodes(slice.content, (node) => {
              return node.type === type && !isOwnWidget(editor, String(node.attrs.widgetId))
            })
            if (kept.size === slice.content.size) return slice
            toastsFromHere().showToast({ message: WIDGET_PASTE_LEFT_OUT_TOAST })
            return Slice.maxOpen(kept)
          },
        },
      }),
    ]
  },
})

function withoutNodes(content: Fragment, isDropped: (node: ProseMirrorNode) => boolean): Fragment {
  return Fragment.from(
    content.content.flatMap((node) => {
      if (isDropped(node)) return []
      return node.isTextblock || node.isLeaf ? node : node.copy(withoutNodes(node.content, isDropped))
    }),
  )
}

function WidgetNodeView({ editor, node, selected, getPos }: ReactNodeViewProps) {
  const widgets = useCortexWidgets()
  const widgetId = String(node.attrs.widgetId ?? '')

  /** The record goes with the last copy. */
  function isCopied(): boolean {
    let copies = 0
    editor.state.doc.descendants((other) => {
      if (other.type === node.type && other.attrs.widgetId === widgetId) copies++
      return !other.isTextblock
    })
    return copies > 1
  }

  function removeNode(hasRecord: boolean) {
    const pos = editor.isDestroyed ? undefined : getPos()
    if (!hasRecord && !editor.isDestroyed) shownIn(editor).set(widgetId, false)
    if (pos === undefined) return
    // Without the record, Undo would bring back a dead widget, and save it.
    editor.view.dispatch(editor.state.tr.delete(pos, pos + node.nodeSize).setMeta('addToHistory', hasRecord))
    if (document.activeElement === document.body) editor.commands.focus() // It was on the menu, which has just gone.
  }

  return (
    <NodeViewWrapper
      contentEditable={false}
      className={cx(
        'my-4 rounded-card outline-accent outline-offset-2',
        selected && 'in-[.ProseMirror-focused]:outline-2',
      )}
    >
      {widgets ? (
        <ProvidedWidget key={widgetId} {...{ widgets, widgetId, isCopied, removeNode }} />
      ) : (
        <p className={cx(WIDGET_BOX_CLASS, 'flex items-center gap-2 px-3 py-2.5 text-secondary')}>
          <WidgetGlyph />
          {WIDGET_PLACEHOLDER_TEXT}
        </p>
      )}
    </NodeViewWrapper>
  )
}

type ProvidedWidgetProps = {
  widgets: CortexWidgets
  widgetId: string
  isCopied: () => boolean
  removeNode: (hasRecord: boolean) => void
}

function ProvidedWidget({ widgets, widgetId, isCopied, removeNode }: ProvidedWidgetProps) {
  const { slug, widgetsById, removeWidget, noteStateSaved, saveWidgetCode, generateWidget } = widgets
  async function remove() {
    if (isCopied()) removeNode(true)
    else if (await removeWidget?.(widgetId)) removeNode(false)
  }
  return (
    <WidgetBlock
      {...{ slug, widgetId }}
      widget={widgetsById.get(widgetId)}
      onRemove={removeWidget && remove}
      onStateSaved={noteStateSaved && (() => noteStateSaved(widgetId))}
      onSaveCode={saveWidgetCode && ((code) => saveWidgetCode(widgetId, code))}
      // Without the panel's signal: the server may have stored the new widget already, and then it must be shown.
      onRegenerate={generateWidget && ((prompt) => generateWidget({ prompt, widgetId }))}
    />
  )
}
