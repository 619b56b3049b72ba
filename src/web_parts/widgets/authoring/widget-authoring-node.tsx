import { type Editor, Node, type Range } from '@tiptap/core'
import { Selection } from '@tiptap/pm/state'
import { NodeViewWrapper, type ReactNodeViewProps, ReactNodeViewRenderer } from '@tiptap/react'
import type { MarkdownNodeSpec } from 'tiptap-markdown'
import { cx } from '../../../renderer/shared/cx'
import { type PlaceWidget, useCortexWidgets } from '../../editor/dialect/cortex-widgets'
import { WIDGET_BOX_CLASS } from '../block/widget-shell'
import { WidgetNode } from '../widget-node'
import { WidgetAuthoringPanel } from './widget-authoring-panel'

/** Long enough for a new widget's frame to load and report its height. */
const HOLD_HEIGHT_MS = 3_000

/** An open panel is no part of the text. Without this, its name would be saved in brackets. */
const markdown: MarkdownNodeSpec = { serialize() {} }

/** Holds a widget's place in the text while it is being made. The slash menu inserts it. */
export const WidgetAuthoringNode = Node.create({
  name: 'widgetAuthoring',
  group: 'block',
  atom: true,
  selectable: false,

  addAttributes: () => ({ initialTab: { default: 'describe', rendered: false } }),
  renderHTML: () => ['div'],
  addStorage: () => ({ markdown }),
  addNodeView: () => ReactNodeViewRenderer(WidgetAuthoringNodeView, { stopEvent: () => true }),
})

function WidgetAuthoringNodeView({ editor, node, getPos }: ReactNodeViewProps) {
  const { generateWidget, insertPastedWidget, listAgentRunOptions, insertAgentRunWidget } = useCortexWidgets() ?? {}
  const placeWidget: PlaceWidget = (widgetId) => replaceAuthoringWithWidget(editor, getPos(), widgetId)
  return (
    <NodeViewWrapper contentEditable={false} className={cx(WIDGET_BOX_CLASS, 'my-4')}>
      <WidgetAuthoringPanel
        initialTab={node.attrs.initialTab}
        onGenerate={generateWidget && ((prompt, signal) => generateWidget({ prompt, signal, placeWidget }))}
        onInsert={insertPastedWidget && ((html) => insertPastedWidget(html, placeWidget))}
        loadAgentRuns={listAgentRunOptions}
        onInsertAgentRun={
          insertAgentRunWidget && ((runId, options) => insertAgentRunWidget(runId, placeWidget, options))
        }
        onClose={() => cancelAuthoring(editor, getPos())}
      />
    </NodeViewWrapper>
  )
}

/** Gives false when the panel's node has gone. Somebody who has moved on to write elsewhere keeps their caret. */
function replaceAuthoringWithWidget(editor: Editor, pos: number | undefined, widgetId: string): boolean {
  const range = liveAuthoringNodeAt(editor, pos)
  if (!range) return false
  const hadFocus = editor.view.nodeDOM(range.from)?.contains(document.activeElement)
  const widget = editor.schema.node(WidgetNode.name, { widgetId })
  holdHeight(editor.view.dom)
  editor.view.dispatch(editor.state.tr.insert(range.to, widget))
  deletePanel(editor, range)
  if (hadFocus) focusNear(editor, range.to)
  return true
}

/** A widget starts lower than the panel. At the end of a text the page would jump, and the widget grow out of sight. */
function holdHeight(element: HTMLElement): void {
  const height = `${element.offsetHeight}px`
  element.animate?.({ minHeight: [height, height] }, HOLD_HEIGHT_MS) // Optional call: unit tests run without layout.
}

function cancelAuthoring(editor: Editor, pos: number | undefined): void {
  const range = liveAuthoringNodeAt(editor, pos)
  if (!range) return
  deletePanel(editor, range)
  focusNear(editor, range.from)
}

/** Undo must not bring an empty panel back. */
function deletePanel({ view }: Editor, { from, to }: Range): void {
  view.dispatch(view.state.tr.delete(from, to).setMeta('addToHistory', false))
}

function liveAuthoringNodeAt(editor: Editor, pos: number | undefined) {
  if (pos === undefined || editor.isDestroyed) return null
  const node = editor.state.doc.nodeAt(pos)
  return node?.type.name === WidgetAuthoringNode.name ? { from: pos, to: pos + node.nodeSize } : null
}

/** Puts the caret into the nearest text. A selected widget would be replaced by the next key. */
function focusNear({ view }: Editor, pos: number): void {
  const $pos = view.state.doc.resolve(pos)
  const caret = Selection.findFrom($pos, 1, true) ?? Selection.findFrom($pos, -1, true)
  if (caret) view.dispatch(view.state.tr.setSelection(caret))
  view.focus()
}
