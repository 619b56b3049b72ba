/*
 * Defines the inline node for a page link and carries it between HTML, markdown and the editor's
 * view. The node holds just a kind and an id, and reading, drawing and saving each turn these into
 * a target through the same helpers, so a pair that makes no target is treated alike in all of
 * them. HTML and plain text get a fixed label, while the React view looks up the name in the store
 * given as the `names` option.
 */
import { type Editor, Node as NodeExtension, type Range } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { NodeViewWrapper, type ReactNodeViewProps, ReactNodeViewRenderer } from '@tiptap/react'
import {
  isPageLinkHref,
  PAGE_LINK_HREF_PREFIX,
  PAGE_LINK_LABEL,
  type PageLinkTarget,
  pageLinkMarkdown,
  pageLinkTarget,
  pageLinkTargetFromHref,
} from '../../../bridge/markdown/page-links'
import { PAGE_LINK_CLASS_NAME, PAGE_LINK_ID_ATTRIBUTE, PAGE_LINK_KIND_ATTRIBUTE } from '../dialect/chip-look'
import type { PageLinkNamesStore } from '../names/page-link-names-store'
import {
  CHIP_PARSE_PRIORITY,
  CHIP_VIEW_OPTIONS,
  chipMarkdownSpec,
  dispatchWithCaretAt,
  INLINE_CHIP_SPEC,
  ownAttribute,
  replaceWithChip,
} from './inline-chip'
import { PageLinkChip, pageLinkDataAttributes } from './page-link-chip'
import { refusedMarksPlugin } from './refused-marks-plugin'

const PAGE_LINK_NODE_NAME = 'pageLink'

/** A link to a document or a brief. Only its view knows the page's name: the text and the clipboard never hold it. */
export const PageLinkNode = NodeExtension.create<{ names: PageLinkNamesStore | null }>({
  ...INLINE_CHIP_SPEC,
  name: PAGE_LINK_NODE_NAME,
  draggable: true,

  // With null here, the chips still work but keep showing the generic label.
  addOptions: () => ({ names: null }),
  addAttributes: () => ({ kind: ownAttribute(null), id: ownAttribute(null) }),

  // A `false` from `getAttrs` declines the match, so an element without a readable target is left
  // to the other parse rules.
  parseHTML: () =>
    [`a[href^="${PAGE_LINK_HREF_PREFIX}"]`, `span[${PAGE_LINK_ID_ATTRIBUTE}]`, `a[${PAGE_LINK_ID_ATTRIBUTE}]`].map(
      (tag) => ({ tag, priority: CHIP_PARSE_PRIORITY, getAttrs: (element) => targetOfElement(element) ?? false }),
    ),

  renderHTML: ({ node }) => [
    'span',
    { ...pageLinkDataAttributes(node.attrs), class: PAGE_LINK_CLASS_NAME },
    PAGE_LINK_LABEL,
  ],
  renderText: () => PAGE_LINK_LABEL,

  addStorage: () => ({
    markdown: {
      ...chipMarkdownSpec(markdownOfNode, () => PAGE_LINK_LABEL),
      parse: { updateDOM: relabelMalformedLinks },
    },
  }),

  // `stopEvent` decides which DOM events inside the chip the editor ignores.
  addNodeView: () => ReactNodeViewRenderer(PageLinkNodeView, { ...CHIP_VIEW_OPTIONS, stopEvent: isPressOnLink }),

  addProseMirrorPlugins() {
    return [refusedMarksPlugin([this.type])]
  },
})

/** Without `focus`, the writer's caret and focus stay where they are. */
export function insertPageLink(editor: Editor, range: Range, { kind, id }: PageLinkTarget, focus = true): void {
  const { tr, end } = replaceWithChip(editor.state, range, editor.schema.node(PAGE_LINK_NODE_NAME, { kind, id }))
  if (focus) dispatchWithCaretAt(editor, tr, end)
  else editor.view.dispatch(tr)
}

function PageLinkNodeView({ node, extension }: ReactNodeViewProps) {
  return (
    <NodeViewWrapper as="span" {...pageLinkDataAttributes(node.attrs)}>
      <PageLinkChip target={targetOfNode(node)} names={extension.options.names} />
    </NodeViewWrapper>
  )
}

function targetOfNode({ attrs }: Node) {
  return pageLinkTarget(attrs.kind, attrs.id)
}

/**
 * The address is tried first. A `span` has no `href`, so its target comes from the two data
 * attributes that `renderHTML` writes.
 */
function targetOfElement(element: Element) {
  return (
    pageLinkTargetFromHref(element.getAttribute('href')) ??
    pageLinkTarget(element.getAttribute(PAGE_LINK_KIND_ATTRIBUTE), element.getAttribute(PAGE_LINK_ID_ATTRIBUTE))
  )
}

function markdownOfNode(node: Node) {
  // Without a target there is no address to write, and the empty result is passed on to
  // `chipMarkdownSpec`.
  const target = targetOfNode(node)
  return target && pageLinkMarkdown(target)
}

/** Their words could be a page's name. */
function relabelMalformedLinks(root: HTMLElement) {
  for (const anchor of root.querySelectorAll('a')) {
    // These anchors fail the node's own parse rules, so their text would otherwise enter the
    // document as it stands. Just the text is replaced; the anchor and its address stay.
    if (isPageLinkHref(anchor.getAttribute('href')) && !targetOfElement(anchor)) anchor.textContent = PAGE_LINK_LABEL
  }
}

/** Left to the link alone, so that the page opens once. Drags, drops and the clipboard stay the editor's. */
function isPressOnLink({ event }: { event: Event }): boolean {
  // `closest` also catches a press on the icon or the name inside the link. A chip without an
  // answer has no anchor, so a press on it goes to the editor.
  return event.type === 'mousedown' && event.target instanceof Element && event.target.closest('a') !== null
}
