/*
 * Defines the editor node for a day or moment, from parsing to saving. Stored links and copied
 * spans both enter through `claimDateChip`, which turns the target into the `value` attribute. On
 * the way out `hrefOf` rebuilds the target from `value`, for the HTML as well as the markdown.
 * What the editor shows is worked out apart from this, so displaying a chip leaves its stored
 * label alone.
 */
import { Node as NodeExtension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { NodeViewWrapper, type ReactNodeViewProps, ReactNodeViewRenderer } from '@tiptap/react'
import {
  chipMarkdown,
  DATE_CHIP_SCHEME,
  dateChipTarget,
  parseDateChipTarget,
} from '../../../bridge/markdown/chip-links'
import { mentionLabelFromText } from '../../../bridge/markdown/mention-links'
import { cx } from '../../../renderer/shared/cx'
import { mediumUtcDay } from '../../../renderer/shared/dates/utc-day'
import { chipMomentText, writerTimeZone } from '../dates/chip-times'
import { openPickerOnClick } from '../dates/date-picker-state'
import { PAGE_LINK_CLASS_NAME } from '../dialect/chip-look'
import { DATE_CHIP_NODE_NAME, dateChipAttrValue, dateChipValueOf } from './date-chip-values'
import { CHIP_PARSE_PRIORITY, CHIP_VIEW_OPTIONS, chipMarkdownSpec, INLINE_CHIP_SPEC, ownAttribute } from './inline-chip'
import { deleteChipBeforeCaret } from './just-picked'
import { refusedMarksPlugin } from './refused-marks-plugin'

/** Holds the chip's href. */
const DATE_CHIP_ATTRIBUTE = 'data-date-chip'

/** A day or a moment in a text, stored as `[@<label>](date:<value>)`. */
export const DateChipNode = NodeExtension.create({
  ...INLINE_CHIP_SPEC,
  name: DATE_CHIP_NODE_NAME,

  addAttributes: () => ({ value: ownAttribute(null), label: ownAttribute('') }),

  // The anchor is the stored link, the span is what `renderHTML` writes, for instance to the
  // clipboard.
  parseHTML: () =>
    [`a[href^="${DATE_CHIP_SCHEME}"]`, `span[${DATE_CHIP_ATTRIBUTE}]`].map((tag) => ({
      tag,
      priority: CHIP_PARSE_PRIORITY,
      getAttrs: claimDateChip,
    })),

  // Writes the stored label, not the time shown in the view, so that a copied chip keeps its
  // label.
  renderHTML: ({ node }) => [
    'span',
    { ...dateChipDataAttributes(node), class: PAGE_LINK_CLASS_NAME },
    node.attrs.label,
  ],
  renderText: ({ node }) => node.attrs.label,

  addStorage: () => ({ markdown: chipMarkdownSpec(markdownOfNode, ({ attrs }) => attrs.label) }),
  addNodeView: () => ReactNodeViewRenderer(DateChipView, CHIP_VIEW_OPTIONS),
  // The chip just picked is known only through `justPickedPlugin`, which `MentionNode` registers.
  // Without that node, only a chip directly before the caret is found.
  addKeyboardShortcuts: () => ({ Backspace: ({ editor }) => deleteChipBeforeCaret(editor, DATE_CHIP_NODE_NAME) }),

  // A method, not an arrow function, because Tiptap supplies `this.type` through `this`.
  addProseMirrorPlugins() {
    return [refusedMarksPlugin([this.type])]
  },
})

function DateChipView(props: ReactNodeViewProps) {
  return (
    <NodeViewWrapper
      as="span"
      {...dateChipDataAttributes(props.node)}
      className={cx(PAGE_LINK_CLASS_NAME, 'in-[[contenteditable=true]]:cursor-pointer')}
      onClick={openPickerOnClick(props)}
    >
      {shownText(props.node)}
    </NodeViewWrapper>
  )
}

/** A moment's label was written in somebody else's time zone. */
function shownText({ attrs }: Node): string {
  // A malformed value gives null here, and the chip then shows its label or nothing.
  const when = dateChipValueOf(attrs.value)
  if (when?.kind === 'moment') return chipMomentText(when.at, writerTimeZone())
  return attrs.label || (when && mediumUtcDay(when.day)) || ''
}

function claimDateChip(element: HTMLElement) {
  // An unreadable target such as `date:soon` makes this return false. The rule then doesn't match,
  // and the element is left to other rules.
  const when = parseDateChipTarget(element.getAttribute('href') ?? element.getAttribute(DATE_CHIP_ATTRIBUTE))
  return when !== null && { value: dateChipAttrValue(when), label: mentionLabelFromText(element.textContent) }
}

function hrefOf({ attrs }: Node): string | null {
  const when = dateChipValueOf(attrs.value)
  return when && dateChipTarget(when)
}

function dateChipDataAttributes(node: Node) {
  return { [DATE_CHIP_ATTRIBUTE]: hrefOf(node) ?? '' }
}

/**
 * Null, for a malformed value, makes `chipMarkdownSpec` save the label as plain words.
 */
function markdownOfNode(node: Node) {
  const href = hrefOf(node)
  return href && chipMarkdown(node.attrs.label, href)
}
