/*
 * Shows one document's text in an editor and connects it to autosave, picture uploads, mentions
 * and the queue of kept texts. Each edit goes to autosave as markdown; what autosave reports comes
 * back through the save line and, on a conflict, a toast. A copy that was shown before stays
 * read-only until its latest text is adopted, which also resets autosave's version. The autosave
 * and the extensions are created once per mount and keep the first render's props.
 */
import { EditorContent, useEditor } from '@tiptap/react'
import { useEffect, useRef, useState, useSyncExternalStore } from 'react'
import { keptBriefsNow, keptTexts, useTellsOfFailure } from '../../../renderer/shared/kept-text/kept-briefs'
import { useToast } from '../../kit/overlays/toasts'
import { useCortexWidgets } from '../dialect/cortex-widgets'
import { DOCUMENT_BODY_CLASS, DOCUMENT_MEASURE_CLASS } from '../document-body'
import { documentEditorExtensions } from '../extensions/document-editor-extensions'
import { markdownOf } from '../markdown/lossless-markdown'
import { MentionPagesFeed } from '../mentions/pages/mention-pages-feed'
import { useMentionPagesStore } from '../mentions/pages/mention-pages-store'
import { MentionPeopleFeed } from '../mentions/people/mention-people-feed'
import { useMentionPeopleStore } from '../mentions/people/mention-people-store'
import { PageLinkNamesFeed } from '../names/page-link-names-feed'
import { usePageLinkNamesStore } from '../names/page-link-names-store'
import { cortexDocumentImageUpload } from './cortex-document-image-upload'
import { type Autosave, createAutosave } from './create-autosave'
import { buildLegacyMarkdown, SAVE_TIMEOUT_MS } from './document-requests'
import type { KeptDocumentWriter } from './kept-document-writer'
import {
  RestoredCopyRetry,
  RestoredCopyStatus,
  useRestoredDocCatchUp,
  useRestoredDocCatchUpRead,
} from './restored-copy'
import { CONFLICT_MESSAGE, SavedIndicator } from './saved-indicator'
import { useWarnOnLeaveWhileUploading } from './use-warn-on-leave-while-uploading'

const EDITOR_COPY = { label: 'Document text', placeholder: 'Write, or type / for commands' }

type Props = {
  docSlug: string
  initialContent: string
  /** The version that the first save expects. */
  initialSavedAtISO: string
  /** Identifies the details that `initialContent` is from. If they were shown before, the latest text is read first. */
  renderStamp?: string
  /**
   * Keeps the text read-only even when catching up is done. The save line still shows, as it
   * depends on the catch-up alone.
   */
  holdEditing?: boolean
  keptCopy?: KeptDocumentWriter
  /** Puts the caret at the start, unless the person is typing in a field. */
  autoFocus?: boolean
}

/** The editor of one document, which saves by itself. Another document or version needs another `key`. */
export function DocContentEditor(props: Props) {
  const { docSlug, initialContent, renderStamp, holdEditing = false, autoFocus = false } = props
  const { showToast, dismissToast } = useToast()
  const showError = (message: string) => void showToast({ message, tone: 'error' })
  // The id of the conflict toast, kept in a ref because it is set in a callback and needed only at
  // unmount.
  const conflictToast = useRef('')
  const autosave = useAutosave(props, () => {
    followQueue(autosave, docSlug) // "Keep mine" may have been saved since the refusal.
    // The call above can end the conflict by confirming the queue's saved text, and then there is
    // nothing to tell. A paused entry has its own notice, so a toast would say the same twice.
    if (!autosave.view().conflict || isPausedAbove(docSlug)) return
    conflictToast.current = showToast({ message: CONFLICT_MESSAGE, tone: 'error' })
  })
  // The next editor has the newest version, or the one that the person kept.
  useEffect(() => () => dismissToast(conflictToast.current), [dismissToast])

  const widgets = useCortexWidgets()
  const widgetRemovedAt = widgets?.documentUpdatedAt
  // The removal time only triggers this. Autosave reads the stored text and its version from the
  // server itself.
  useEffect(() => {
    if (widgetRemovedAt) autosave.followWidgetRemoval()
  }, [autosave, widgetRemovedAt])

  const mentionPeople = useMentionPeopleStore()
  const mentionPages = useMentionPagesStore()
  const pageLinkNames = usePageLinkNamesStore()
  const onPendingChange = useWarnOnLeaveWhileUploading(showError)
  // Built once, so renders keep the same extensions and the uploader keeps its look-ups.
  // Rebuilding them here would lose the ids already found.
  const [extensions] = useState(() =>
    documentEditorExtensions({
      placeholder: EDITOR_COPY.placeholder,
      widgets: widgets !== null,
      taskMgmtRedesign: true,
      emojiSlash: true,
      imageUpload: cortexDocumentImageUpload({ getDocSlug: () => docSlug, onUploadError: showError, onPendingChange }),
      mentionPeople,
      mentionPages,
      pageLinkNames,
    }),
  )

  const catchUp = useRestoredDocCatchUp(renderStamp)
  const editable = catchUp.editingOn && !holdEditing
  const editor = useEditor(
    {
      extensions,
      content: initialContent,
      editable,
      injectCSS: false,
      editorProps: {
        attributes: {
          class: `${DOCUMENT_BODY_CLASS} min-h-64 pb-16`,
          'aria-label': EDITOR_COPY.label,
          'aria-multiline': 'true',
        },
        // Keeps the caret clear of the page's header and of the save line.
        scrollThreshold: 64,
        scrollMargin: 64,
      },
      onUpdate: (update) => autosave.edit(markdownOf(update.editor)),
    },
    [docSlug],
  )
  // The false suppresses the editor's update event. Otherwise switching between read-only and
  // editable would reach onUpdate and start an autosave wait without any edit.
  useEffect(() => editor?.setEditable(editable, false), [editor, editable])
  useEffect(() => {
    if (autoFocus && !document.activeElement?.matches('input, textarea')) editor?.view.focus()
  }, [editor, autoFocus])

  useRestoredDocCatchUpRead(catchUp, {
    editor,
    saveUrl: autosave.saveUrl,
    saveTimeoutMs: SAVE_TIMEOUT_MS,
    // Autosave takes the text as both current and saved, so adopting it leaves nothing to send. An
    // empty stored text falls back to the other fields: summary "Aim" with the rule "Be kind"
    // gives "Aim", a blank line, "## Rules" and "- Be kind".
    adopt({ contentMarkdown, summary, rules, updatedAt }) {
      const text = contentMarkdown || buildLegacyMarkdown(summary, rules)
      autosave.load(text, updatedAt)
      return text
    },
  })

  return (
    <div className={DOCUMENT_MEASURE_CLASS}>
      <div className="flex items-center gap-3 not-empty:mb-3">
        <RestoredCopyStatus state={catchUp.state} />
        <RestoredCopyRetry state={catchUp.state} onRetry={catchUp.retry} />
      </div>
      <EditorContent editor={editor} aria-busy={catchUp.busy} />
      {catchUp.editingOn && <SaveLine autosave={autosave} docSlug={docSlug} />}
      <MentionPeopleFeed people={mentionPeople} />
      <MentionPagesFeed pages={mentionPages} excludeSlug={docSlug} />
      <PageLinkNamesFeed names={pageLinkNames} />
    </div>
  )
}

function useAutosave({ docSlug, initialContent, initialSavedAtISO, keptCopy }: Props, onConflict: () => void) {
  const latestKeptCopy = useRef(keptCopy)
  // Runs after every render, because the autosave is created once and would otherwise hold on to
  // the first writer. The ref still has the latest writer when the leaving save asks for it.
  useEffect(() => {
    latestKeptCopy.current = keptCopy
  })
  const [autosave] = useState(() =>
    createAutosave({ docSlug, initialContent, initialSavedAtISO, keptCopy: () => latestKeptCopy.current, onConflict }),
  )
  // The cleanup is what mount returns, so unmounting sends unsaved text at once.
  useEffect(() => autosave.mount(), [autosave])

  useEffect(() => keptTexts.subscribe(() => followQueue(autosave, docSlug)), [autosave, docSlug])
  return autosave
}

/**
 * Passes on a text that the queue has saved by itself, with its confirmed version, so that
 * autosave doesn't build on an outdated one. It does nothing without a confirmed version or an own
 * saved text, or while the entry is paused. A text still in the queue counts as typed after that
 * save.
 */
function followQueue(autosave: Autosave, docSlug: string) {
  const kept = openKeptDocument(docSlug)
  const updatedAt = kept?.confirmed?.lastEditedAt
  if (!updatedAt || kept.ownSaved === null || kept.pausedSince !== null) return
  autosave.savedByQueue(kept.ownSaved, updatedAt, kept.text !== null)
}

const openKeptDocument = (docSlug: string) =>
  keptBriefsNow().find(({ kind, slug, open }) => kind === 'document' && slug === docSlug && open)

/** The notice above the editor then says that saving has stopped, and offers both versions. */
const isPausedAbove = (docSlug: string) => (openKeptDocument(docSlug)?.pausedSince ?? null) !== null

/** A component of its own, so that the editor doesn't render again with every save. */
function SaveLine({ autosave, docSlug }: { autosave: Autosave; docSlug: string }) {
  // React compares views by identity, so autosave must return the same object until something
  // changes. It replaces the view only when a field differs.
  const view = useSyncExternalStore(autosave.subscribe, autosave.view)
  const isToldAbove = useTellsOfFailure(({ kind, slug }) => kind === 'document' && slug === docSlug, view.error)
  return <SavedIndicator {...view} error={isToldAbove ? null : view.error} />
}
