/*
 * Lays out a brief with its title, save state, editor and history drawer, while the draft, the
 * editor and the saving itself are owned by the caller and come in as props. The only state kept
 * here is whether the drawer is open. Edit rights decide whether there is a Save button and
 * whether a revision can be restored. A reader without those rights sees a short remark in place
 * of an empty brief.
 */
import type { Editor } from '@tiptap/core'
import { EditorContent } from '@tiptap/react'
import { type ReactNode, useState } from 'react'
import { cx } from '../../renderer/shared/cx'
import { useTellsOfFailure } from '../../renderer/shared/kept-text/kept-briefs'
import { placeKey } from '../../renderer/shared/kept-text/kept-text-state'
import { DOCUMENT_MEASURE_CLASS } from '../editor/document-body'
import { loadMarkdown } from '../editor/markdown/lossless-markdown'
import { FoundationButton } from '../kit/controls/foundation-button'
import { BRIEF_COPY } from './brief-copy'
import { BriefHistoryButton, BriefHistoryDrawer } from './history/brief-history-drawer'
import type { HistoryTarget, RestoredBrief } from './history/brief-revisions'
import { BriefMetaIndicator, BriefSaveMessage } from './saving/save-status'
import type { BriefDraft } from './saving/use-brief-draft'
import { BriefTitleEditor } from './title/brief-title-editor'

/** What both editors take of the brief as it was read. */
export type BriefEditorProps = {
  readonly initialContent: string
  readonly title: string
  /** Carried for the web app's sake. Nothing is frozen here. */
  readonly frozenSections: readonly string[]
  readonly lastEditedAtISO: string | null
  readonly taskMgmtRedesignEnabled: boolean
  readonly docsEmojiSlashEnabled: boolean
}

type BriefPageProps = {
  readonly title: string
  readonly canEdit: boolean
  /**
   * Also tells which place this brief belongs to, which is used to match save failures to it.
   */
  readonly history: HistoryTarget
  readonly draft: BriefDraft
  /**
   * Null until the editor is ready; a loading text stands in its place, and the rest of the page
   * works without it.
   */
  readonly editor: Editor | null
  readonly lastSavedISO: string | null
  /** Shown while a conflict has paused saving. */
  readonly notice: ReactNode
  /** Further buttons, before History. */
  readonly actions?: ReactNode
  readonly onSave: () => void
  readonly onSaveTitle: (title: string) => Promise<void>
  /** Called once the editor and the draft hold the restored text. */
  readonly onRestored: (brief: RestoredBrief) => void
  readonly children: ReactNode
}

/** The page of every brief: title, edited line, History, Save, text. */
export function BriefPage(props: BriefPageProps) {
  const { canEdit, draft, editor } = props
  // The notice is itself the pause signal. Passing one disables Save and silences the save error,
  // so don't use this prop for remarks that have nothing to do with a conflict.
  const isPaused = Boolean(props.notice)
  const [isHistoryOpen, setHistoryOpen] = useState(false)
  const { kind, parentId: placeId } = props.history
  // The predicate compares place keys, so only a failure of this very brief counts as told
  // elsewhere. The message on the page is then suppressed, which keeps one failure from being
  // reported twice.
  const isToldAbove = useTellsOfFailure((text) => placeKey(text) === placeKey({ kind, placeId }), draft.error)

  // The order matters: onRestored promises its caller that editor and draft already hold the
  // restored text, so it has to come last.
  function showRestored(brief: RestoredBrief) {
    // The comparison with false covers two cases at once, a null editor and a destroyed one. In
    // both the loading is skipped, but the draft still takes the restored text.
    if (editor?.isDestroyed === false) loadMarkdown(editor, brief.contentMarkdown)
    draft.replaceWith(brief)
    props.onRestored(brief)
  }

  return (
    <div className={DOCUMENT_MEASURE_CLASS}>
      <div className="flex flex-wrap items-start gap-x-4 gap-y-2 border-divider border-b pb-4">
        <div className="grid min-w-48 flex-1 grid-cols-1 justify-items-start gap-0.5">
          <BriefTitleEditor initialTitle={props.title} onSave={props.onSaveTitle} canManage={canEdit} />
          <BriefMetaIndicator lastEditedISO={props.lastSavedISO} saving={draft.saving} isDirty={draft.isDirty} />
        </div>
        <div className="flex flex-wrap items-center gap-2">
          {props.actions}
          <BriefHistoryButton onClick={() => setHistoryOpen(true)} />
          {canEdit && (
            // The host finds this button by its label, and presses it for "Try again".
            <FoundationButton
              aria-label={BRIEF_COPY.save}
              busy={draft.saving}
              disabledReason={whyNotSave(draft, isPaused)}
              onClick={() => props.onSave()}
            >
              {BRIEF_COPY.save}
            </FoundationButton>
          )}
        </div>
      </div>
      {props.notice}
      <BriefSaveMessage content={draft.content} error={draft.error} suppressError={isPaused || isToldAbove} />
      {!canEdit && draft.content.trim() === '' ? (
        <p className="mt-5 text-muted">{BRIEF_COPY.unwritten}</p>
      ) : (
        <BriefEditorSurface editor={editor} overCap={draft.overCap} />
      )}
      {props.children}
      <BriefHistoryDrawer
        target={props.history}
        title={props.title}
        open={isHistoryOpen}
        onClose={() => setHistoryOpen(false)}
        currentContent={draft.content}
        onRestored={canEdit ? showRestored : null}
      />
    </div>
  )
}

/**
 * Returns the first reason that applies, or null when saving is possible. A conflict outranks the
 * length, and the length outranks having no changes, so a paused brief that is also too long tells
 * of the pause.
 */
function whyNotSave({ isDirty, overCap }: BriefDraft, isPaused: boolean): string | null {
  if (isPaused) return BRIEF_COPY.savingPaused
  if (overCap) return BRIEF_COPY.tooLong
  return isDirty ? null : BRIEF_COPY.nothingToSave
}

/**
 * Text over the cap stays visible and is only outlined; the Save button is what refuses it,
 * through whyNotSave.
 */
function BriefEditorSurface({ editor, overCap }: { editor: Editor | null; overCap: boolean }) {
  return (
    <section
      aria-label={BRIEF_COPY.region}
      className={cx('mt-5', overCap && 'rounded-tick outline outline-destructive outline-offset-8')}
    >
      {editor ? <EditorContent editor={editor} /> : <p className="text-muted">{BRIEF_COPY.loadingEditor}</p>}
    </section>
  )
}
