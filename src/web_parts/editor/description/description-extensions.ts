import { Extension, type Extensions } from '@tiptap/core'
import { Placeholder } from '@tiptap/extensions'
import { PANEL_COPY } from '../../../renderer/shared/tasks/panel-copy'
import { DateChipNode } from '../chips/date-chip-node'
import { MentionNode } from '../chips/mention-node'
import { PageLinkNode } from '../chips/page-link-node'
import { ReminderChipNode } from '../chips/reminder-chip-node'
import { MentionDatePickerExtension } from '../dates/mention-date-picker-extension'
import { DOCUMENT_MARKDOWN_OPTIONS } from '../dialect/document-parser'
import { editorStarterKit } from '../extensions/editor-starter-kit'
import { LosslessMarkdown } from '../markdown/lossless-markdown'
import type { MarkdownIt } from '../markdown/read-blocks'
import { ImageNode } from '../pictures/markdown-image'
import { pasteGuardPlugin, stripEveryImage } from '../pictures/paste-guard'
import { PICTURE_CHIP_CLASS } from '../pictures/picture-chips'

/** A description's pictures are shown as words, and never loaded. */
const DescriptionImage = ImageNode.extend({
  renderHTML: ({ node: { attrs } }) => [
    'span',
    { 'data-description-image': '', title: attrs.title, class: PICTURE_CHIP_CLASS },
    `${PANEL_COPY.pictureOnWeb}: ${attrs.alt || PANEL_COPY.descriptionImage}`,
  ],
  addProseMirrorPlugins: () => [pasteGuardPlugin('descriptionPastedPictures', stripEveryImage)],
})

/** "notes.md" is no link. */
const SchemeOnlyLinkify = Extension.create({
  name: 'schemeOnlyLinkify',
  addStorage: () => ({
    markdown: { parse: { setup: (md: MarkdownIt) => md.linkify.set({ fuzzyLink: false, fuzzyEmail: false }) } },
  }),
})

/** A description has no menus, but holds the dialect's nodes: without them a save would turn those into words. */
export function descriptionExtensions(): Extensions {
  return [
    editorStarterKit(),
    DescriptionImage,
    LosslessMarkdown.configure({ ...DOCUMENT_MARKDOWN_OPTIONS, linkify: true, transformPastedText: true }),
    SchemeOnlyLinkify,
    Placeholder.configure({ placeholder: PANEL_COPY.descriptionPlaceholder }),
    MentionNode,
    PageLinkNode,
    DateChipNode,
    ReminderChipNode,
    MentionDatePickerExtension, // A click on a date opens it.
  ]
}
