/*
 * Defines the inline node for a reminder: how it is read from a link or a span, drawn, saved as
 * markdown, deleted and opened from the address's hash. The node holds a chip id, a moment and a
 * label, and `reminderChipOf` decides in both the view and the saving whether these make a
 * reminder. The view then follows the clock and changes its look once the moment has passed,
 * without any change to the document.
 */
import { Node as NodeExtension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { PluginKey } from '@tiptap/pm/state'
import { NodeViewWrapper, type ReactNodeViewProps, ReactNodeViewRenderer } from '@tiptap/react'
import { AlarmClock } from 'lucide-react'
import {
  chipMarkdown,
  parseReminderChipTarget,
  REMINDER_CHIP_SCHEME,
  reminderChipIdFromAnchorHash,
  reminderChipTarget,
} from '../../../bridge/markdown/chip-links'
import { mentionLabelFromText } from '../../../bridge/markdown/mention-links'
import { cx } from '../../../renderer/shared/cx'
import { chipMomentText, writerTimeZone } from '../dates/chip-times'
import { openPickerOnClick } from '../dates/date-picker-state'
import { ChipIcon } from '../dialect/chip-icon'
import { INACTIVE_CHIP_CLASS, PAGE_LINK_CLASS_NAME, REMINDER_SPOKEN_PREFIX } from '../dialect/chip-look'
import { REMINDER_CHIP_NODE_NAME, reminderChipOf } from './date-chip-values'
import { CHIP_PARSE_PRIORITY, CHIP_VIEW_OPTIONS, chipMarkdownSpec, INLINE_CHIP_SPEC, ownAttribute } from './inline-chip'
import { deleteChipBeforeCaret } from './just-picked'
import { type OpenAtState, openAtPlugin } from './open-at-plugin'
import { refusedMarksPlugin } from './refused-marks-plugin'
import { useHasPassed } from './use-has-passed'

const REMINDER_ID_ATTRIBUTE = 'data-reminder-id'
const REMINDER_AT_ATTRIBUTE = 'data-reminder-at'

/**
 * `idAttribute` has to be an attribute that the view puts on its element, since the plugin
 * searches the editor's DOM for it. The key serves both the plugin's state and the transactions
 * that mark a hash as answered.
 */
const OPEN_AT_REMINDER = {
  key: new PluginKey<OpenAtState>('openAtReminder'),
  idFromHash: reminderChipIdFromAnchorHash,
  idAttribute: REMINDER_ID_ATTRIBUTE,
}

/** A reminder in a text, stored as `[@<label>](remind:<chip id>?at=<moment>)`. The app itself rings nothing. */
export const ReminderChipNode = NodeExtension.create({
  ...INLINE_CHIP_SPEC,
  name: REMINDER_CHIP_NODE_NAME,

  addAttributes: () => ({ chipId: ownAttribute(null), at: ownAttribute(null), label: ownAttribute('') }),

  // The first rule takes links, the second the spans that `renderHTML` writes, so a copied chip
  // can be read back.
  parseHTML: () =>
    [`a[href^="${REMINDER_CHIP_SCHEME}"]`, `span[${REMINDER_ID_ATTRIBUTE}]`].map((tag) => ({
      tag,
      priority: CHIP_PARSE_PRIORITY,
      getAttrs: claimReminder,
    })),

  renderHTML: ({ node }) => [
    'span',
    { ...reminderChipDataAttributes(node), class: PAGE_LINK_CLASS_NAME },
    node.attrs.label,
  ],
  renderText: ({ node }) => node.attrs.label,

  addStorage: () => ({ markdown: chipMarkdownSpec(markdownOfNode, ({ attrs }) => attrs.label) }),
  addNodeView: () => ReactNodeViewRenderer(ReminderChipView, CHIP_VIEW_OPTIONS),
  addKeyboardShortcuts: () => ({ Backspace: ({ editor }) => deleteChipBeforeCaret(editor, REMINDER_CHIP_NODE_NAME) }),

  addProseMirrorPlugins() {
    return [openAtPlugin(OPEN_AT_REMINDER), refusedMarksPlugin([this.type])]
  },
})

/**
 * The text shown is worked out from `at` in the writer's time zone, not taken from the label. With
 * `at` "2026-10-09T07:00:00Z", a writer in Berlin sees "Oct 9, 2026, 9:00 AM" whatever the label
 * says. The label is shown when the attributes make no reminder.
 */
function ReminderChipView(props: ReactNodeViewProps) {
  const { node } = props
  const reminder = reminderChipOf(node.attrs)
  // Hooks must run on every render, so a missing reminder gets a moment that never comes, and no
  // timer is set for it.
  const hasPassed = useHasPassed(reminder ? Date.parse(reminder.at) : Number.POSITIVE_INFINITY)
  // The null check is needed as well, because `hasPassed` stays false for a missing reminder.
  const isUpcoming = reminder !== null && !hasPassed
  return (
    <NodeViewWrapper
      as="span"
      {...reminderChipDataAttributes(node)}
      className={cx(
        isUpcoming ? PAGE_LINK_CLASS_NAME : INACTIVE_CHIP_CLASS,
        'in-[[contenteditable=true]]:cursor-pointer',
      )}
      onClick={openPickerOnClick(props)}
    >
      {isUpcoming && (
        <>
          <ChipIcon icon={AlarmClock} />
          <span className="sr-only">{REMINDER_SPOKEN_PREFIX}</span>
        </>
      )}
      {reminder ? chipMomentText(reminder.at, writerTimeZone()) : node.attrs.label}
    </NodeViewWrapper>
  )
}

/**
 * A link carries the id and the moment in its address, a span in its data attributes. The label
 * comes from the element's text in both cases.
 */
function claimReminder(element: HTMLElement) {
  const reminder =
    parseReminderChipTarget(element.getAttribute('href')) ??
    reminderChipOf({
      chipId: element.getAttribute(REMINDER_ID_ATTRIBUTE),
      at: element.getAttribute(REMINDER_AT_ATTRIBUTE),
    })
  // `false` tells the parser that the rule does not match, so a malformed reminder does not become
  // a chip.
  return reminder !== null && { ...reminder, label: mentionLabelFromText(element.textContent) }
}

function reminderChipDataAttributes({ attrs }: Node) {
  // An unset id becomes an empty string, so the attribute is still there for the parse rule to
  // find.
  return { [REMINDER_ID_ATTRIBUTE]: attrs.chipId ?? '', [REMINDER_AT_ATTRIBUTE]: attrs.at ?? '' }
}

function markdownOfNode({ attrs }: Node) {
  // Null when the attributes make no reminder, since there is then no target to write.
  const reminder = reminderChipOf(attrs)
  return reminder && chipMarkdown(attrs.label, reminderChipTarget(reminder))
}
