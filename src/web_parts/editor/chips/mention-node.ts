/*
 * Defines the editor node for a mentioned person and adds the plugins that it works with. Anchors
 * and copied spans are claimed if they carry a valid user id, and the label is kept without its
 * "@". Display and plain text put the "@" back, and saving writes a link or, without a valid id,
 * just those words.
 */
import { Node as NodeExtension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { PluginKey } from '@tiptap/pm/state'
import { isUuid } from '../../../bridge/is-uuid'
import {
  MENTION_HREF_PREFIX,
  mentionLabelFromText,
  mentionMarkdown,
  mentionUserIdFromAnchorHash,
  mentionUserIdFromHref,
} from '../../../bridge/markdown/mention-links'
import { MENTION_CLASS_NAME, MENTION_USER_ID_ATTRIBUTE } from '../dialect/chip-look'
import { CHIP_PARSE_PRIORITY, chipMarkdownSpec, INLINE_CHIP_SPEC, ownAttribute } from './inline-chip'
import { deleteChipBeforeCaret, justPickedPlugin } from './just-picked'
import { type OpenAtState, openAtPlugin } from './open-at-plugin'
import { refusedMarksPlugin } from './refused-marks-plugin'
import './chips.css'

export const MENTION_NODE_NAME = 'mention'

/**
 * The id found in the address hash is one that `idAttribute` holds on a rendered mention, so both
 * must stay user ids.
 */
const OPEN_AT_MENTION = {
  key: new PluginKey<OpenAtState>('openAtMention'),
  idFromHash: mentionUserIdFromAnchorHash,
  idAttribute: MENTION_USER_ID_ATTRIBUTE,
}

/** A person in a text, stored as `[@Name](mention:<user id>)`. */
export const MentionNode = NodeExtension.create({
  ...INLINE_CHIP_SPEC,
  name: MENTION_NODE_NAME,

  addAttributes: () => ({ id: ownAttribute(null), label: ownAttribute('') }),

  parseHTML: () =>
    [`a[href^="${MENTION_HREF_PREFIX}"]`, `span[${MENTION_USER_ID_ATTRIBUTE}]`].map((tag) => ({
      tag,
      priority: CHIP_PARSE_PRIORITY,
      getAttrs: claimMention,
    })),

  renderHTML: ({ node }) => [
    'span',
    { [MENTION_USER_ID_ATTRIBUTE]: node.attrs.id ?? '', class: MENTION_CLASS_NAME, dir: 'auto' },
    displayText(node),
  ],
  renderText: ({ node }) => displayText(node),

  // An id of "abc" is no UUID, so that mention is saved as "@" and its label, with markdown signs
  // escaped.
  addStorage: () => ({
    markdown: chipMarkdownSpec(
      ({ attrs }) => (isUuid(attrs.id) ? mentionMarkdown(attrs.id, attrs.label) : null),
      displayText,
    ),
  }),

  addKeyboardShortcuts: () => ({ Backspace: ({ editor }) => deleteChipBeforeCaret(editor, MENTION_NODE_NAME) }),

  addProseMirrorPlugins() {
    // `justPickedPlugin` serves the other chips' Backspace too. Register it once per editor, since
    // ProseMirror refuses two plugins with the same key.
    return [justPickedPlugin(), openAtPlugin(OPEN_AT_MENTION), refusedMarksPlugin([this.type])]
  },
})

function displayText({ attrs }: Node): string {
  return `@${attrs.label}`
}

function claimMention(element: HTMLElement) {
  // An anchor has its id in the `href`, a copied span in the attribute. If neither is a UUID, the
  // result is false and the rule doesn't match.
  const id = mentionUserIdFromHref(element.getAttribute('href')) ?? element.getAttribute(MENTION_USER_ID_ATTRIBUTE)
  return isUuid(id) && { id, label: mentionLabelFromText(element.textContent) }
}
