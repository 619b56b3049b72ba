import { Node } from '@tiptap/core'
import { NodeViewWrapper, type ReactNodeViewProps, ReactNodeViewRenderer } from '@tiptap/react'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
import { isLowerCaseUuid } from '../../bridge/is-uuid'
import { buildWidgetEnvelope } from '../../bridge/markdown/widget-envelopes'
import { cx } from '../../renderer/shared/cx'
import { type CortexWidgets, useCortexWidgets } from '../editor/dialect/cortex-widgets'
import { WIDGET_ENVELOPE_TOKEN, widgetEnvelopeBlockRule } from '../editor/dialect/document-parser'
import { WidgetBlock } from './block/widget-block'
import { WIDGET_BOX_CLASS, WidgetGlyph } from './block/widget-shell'
import { WIDGET_PLACEHOLDER_TEXT } from './widget-copy'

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
      md.block.ruler.before('paragraph', WIDGET_ENVELOPE_TOKEN, widgetEnvelopeBlockRule)
      md.renderer.rules[WIDGET_ENVELOPE_TOKEN] = (tokens, at) =>
        `<div ${WIDGET_ID_ATTRIBUTE}="${tokens[at]?.meta.widgetId}"></div>\n`
    },
  },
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

  addNodeView: () =>
    ReactNodeViewRenderer(WidgetNodeView, {
      stopEvent: ({ event }) => event.target instanceof Element && event.target.closest(CONTROLS) !== null,
    }),
})

function WidgetNodeView({ editor, node, selected, getPos }: ReactNodeViewProps) {
  const widgets = useCortexWidgets()
  const widgetId = String(node.attrs.widgetId ?? '')

  function onRemoved() {
    const pos = editor.isDestroyed ? undefined : getPos()
    if (pos === undefined) return
    // Its record is gone for good, so Undo would bring back a dead widget, and save it.
    editor.view.dispatch(editor.state.tr.delete(pos, pos + node.nodeSize).setMeta('addToHistory', false))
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
        <ProvidedWidget key={widgetId} {...{ widgets, widgetId, onRemoved }} />
      ) : (
        <p className={cx(WIDGET_BOX_CLASS, 'flex items-center gap-2 px-3 py-2.5 text-secondary')}>
          <WidgetGlyph />
          {WIDGET_PLACEHOLDER_TEXT}
        </p>
      )}
    </NodeViewWrapper>
  )
}

type ProvidedWidgetProps = { widgets: CortexWidgets; widgetId: string; onRemoved: () => void }

function ProvidedWidget({ widgets, widgetId, onRemoved }: ProvidedWidgetProps) {
  const { slug, widgetsById, removeWidget, saveWidgetCode, generateWidget } = widgets
  async function remove() {
    if (await removeWidget?.(widgetId)) onRemoved()
  }
  return (
    <WidgetBlock
      {...{ slug, widgetId }}
      widget={widgetsById.get(widgetId)}
      onRemove={removeWidget && remove}
      onSaveCode={saveWidgetCode && ((code) => saveWidgetCode(widgetId, code))}
      onRegenerate={generateWidget && ((prompt, signal) => generateWidget({ prompt, widgetId, signal }))}
    />
  )
}
