import type { Extensions } from '@tiptap/core'
import { Placeholder } from '@tiptap/extensions'
import { WidgetAuthoringNode } from '../../widgets/authoring/widget-authoring-node'
import { WidgetNode } from '../../widgets/widget-node'
import { DateChipNode } from '../chips/date-chip-node'
import { MentionNode } from '../chips/mention-node'
import { PageLinkNode } from '../chips/page-link-node'
import { ReminderChipNode } from '../chips/reminder-chip-node'
import { MentionDatePickerExtension } from '../dates/mention-date-picker-extension'
import { DOCUMENT_MARKDOWN_OPTIONS } from '../dialect/document-parser'
import { EmojiPickerExtension } from '../emoji/emoji-picker-extension'
import { LosslessMarkdown } from '../markdown/lossless-markdown'
import { MentionMenu } from '../mentions/mention-menu'
import type { MentionPagesStore } from '../mentions/pages/mention-pages-store'
import type { MentionPeopleStore } from '../mentions/people/mention-people-store'
import type { PageLinkNamesStore } from '../names/page-link-names-store'
import type { ImageUploader } from '../pictures/image-upload-plugin'
import { MarkdownImage } from '../pictures/markdown-image'
import { SlashMenu } from '../slash/slash-menu'
import { editorStarterKit } from './editor-starter-kit'
import { MarkdownListShortcuts } from './markdown-list-shortcuts'

export type DocumentEditorOptions = {
  readonly placeholder: string
  /** Whether widgets can be made here. Existing ones survive everywhere. */
  readonly widgets?: boolean
  readonly taskMgmtRedesign?: boolean
  /** Without it, no picture can be pasted or dropped. */
  readonly imageUpload?: ImageUploader
  readonly emojiSlash?: boolean
  /** Without it, "@" opens no menu. */
  readonly mentionPeople?: MentionPeopleStore
  readonly mentionPages?: MentionPagesStore
  readonly pageLinkNames?: PageLinkNamesStore
}

/**
 * The extensions of every editor of a document or a brief. Each node of the dialect is always among them: an editor
 * that lacked one would save it as plain words. Optional extensions come last, so that the others keep their places.
 */
export function documentEditorExtensions(options: DocumentEditorOptions): Extensions {
  const { placeholder, widgets = false, taskMgmtRedesign = false, imageUpload = null, emojiSlash = false } = options
  const { mentionPeople, mentionPages = null, pageLinkNames = null } = options
  return [
    editorStarterKit(),
    LosslessMarkdown.configure({ ...DOCUMENT_MARKDOWN_OPTIONS, tightLists: true, transformPastedText: true }),
    MarkdownListShortcuts,
    MarkdownImage.configure({ imageUpload }),
    Placeholder.configure({ placeholder }),
    SlashMenu.configure({ widgets, taskMgmtRedesign, emojiSlash }),
    WidgetNode,
    MentionNode,
    PageLinkNode.configure({ names: pageLinkNames }),
    DateChipNode,
    ReminderChipNode,
    MentionDatePickerExtension,
    ...(widgets ? [WidgetAuthoringNode] : []),
    ...(mentionPeople ? [MentionMenu.configure({ people: mentionPeople, pages: mentionPages })] : []),
    ...(emojiSlash ? [EmojiPickerExtension] : []),
  ]
}
