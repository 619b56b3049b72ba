/*
 * Builds the rich text editor of a brief and the feeds that go with it. The three stores made here
 * link the two: the extensions get them when they are built, and the feeds get the same ones at
 * render. Each change of the document leaves as markdown through `onEdit`.
 */
import type { Extensions } from '@tiptap/core'
import { useEditor } from '@tiptap/react'
import { useState } from 'react'
import type { PageLinkTarget } from '../../bridge/markdown/page-links'
import { DOCUMENT_BODY_CLASS } from '../editor/document-body'
import { documentEditorExtensions } from '../editor/extensions/document-editor-extensions'
import { markdownOf } from '../editor/markdown/lossless-markdown'
import { MentionPagesFeed } from '../editor/mentions/pages/mention-pages-feed'
import { useMentionPagesStore } from '../editor/mentions/pages/mention-pages-store'
import { MentionPeopleFeed } from '../editor/mentions/people/mention-people-feed'
import { useMentionPeopleStore } from '../editor/mentions/people/mention-people-store'
import { PageLinkNamesFeed } from '../editor/names/page-link-names-feed'
import { usePageLinkNamesStore } from '../editor/names/page-link-names-store'
import { BRIEF_COPY } from './brief-copy'
import type { BriefEditorProps } from './brief-page'

type Options = BriefEditorProps & {
  /** The brief itself, as others would link to it. */
  readonly page: PageLinkTarget
  readonly placeholder: string
  readonly canEdit: boolean
  readonly extraExtensions?: Extensions
  readonly onEdit: (markdown: string) => void
}

/** A brief's editor, made once from the first options. Render `feeds` beside it: they fill its menus and page links. */
export function useBriefEditor(options: Options) {
  const { page, canEdit, extraExtensions = [] } = options
  const mentionPeople = useMentionPeopleStore()
  const mentionPages = useMentionPagesStore()
  const pageLinkNames = usePageLinkNamesStore()
  // Built in a state initializer, so the extensions keep their identity and later changes to these
  // options don't reach them. Extra extensions come after the standard ones.
  const [extensions] = useState(() => [
    ...documentEditorExtensions({
      placeholder: options.placeholder,
      taskMgmtRedesign: options.taskMgmtRedesignEnabled,
      emojiSlash: options.docsEmojiSlashEnabled,
      mentionPeople,
      mentionPages,
      pageLinkNames,
    }),
    ...extraExtensions,
  ])

  // Another `page.id` makes a new editor with the `initialContent` of that render, though still
  // with the first extensions. As `immediatelyRender` is off, the editor is null at the first
  // render, and callers have to allow for that.
  const editor = useEditor(
    {
      extensions,
      content: options.initialContent,
      editable: canEdit,
      injectCSS: false,
      immediatelyRender: false,
      editorProps: {
        attributes: {
          class: `${DOCUMENT_BODY_CLASS} min-h-64`,
          role: 'textbox',
          'aria-label': BRIEF_COPY.text,
          'aria-multiline': 'true',
          'aria-readonly': String(!canEdit),
        },
        scrollThreshold: 64,
        scrollMargin: 64,
      },
      // Turns the whole document into markdown at every change, so `onEdit` gets the full text and
      // not a difference.
      onUpdate: (update) => options.onEdit(markdownOf(update.editor)),
    },
    [page.id],
  )

  // The feeds must get the same store objects as the extensions above. With others, the editor's
  // menus and link names would stay without their data.
  const feeds = (
    <>
      <MentionPeopleFeed people={mentionPeople} />
      <MentionPagesFeed pages={mentionPages} exclude={page} />
      <PageLinkNamesFeed names={pageLinkNames} />
    </>
  )
  return { editor, feeds }
}
