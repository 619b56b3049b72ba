/*
 * Joins the parts of a brief's editor: typed text goes from the editor into the draft, the draft
 * decides when a save may start, and the fence puts text and title writes in one queue. Each
 * answer's version goes back to the fence, from which the next save takes its base.
 */
import type { PageLinkTarget } from '../../bridge/markdown/page-links'
import { type BriefEditorProps, BriefPage } from './brief-page'
import { isConflict, putBrief } from './brief-requests'
import type { HistoryTarget } from './history/brief-revisions'
import { BriefConflictNotice } from './saving/brief-conflict-notice'
import { useAutosave, useBriefDraft } from './saving/use-brief-draft'
import { useBriefVersionFence } from './saving/use-brief-version-fence'
import { useBriefTitleSave } from './title/use-brief-title-save'
import { useBriefEditor } from './use-brief-editor'

type Props = BriefEditorProps & {
  readonly saveUrl: string
  readonly page: PageLinkTarget
  readonly placeholder: string
  readonly canManage: boolean
  readonly history: HistoryTarget
  /** Whether writes run in order, and a save names the version that it builds on. */
  readonly fenceSaves: boolean
}

/** The brief of a folder or a list. */
export function ScopedBriefEditor(props: Props) {
  const { saveUrl, canManage, history, fenceSaves, initialContent } = props
  const fence = useBriefVersionFence(props.lastEditedAtISO, fenceSaves)
  const draft = useBriefDraft({ saveUrl, history, initialContent, canEdit: canManage, fence })
  const { editor, feeds } = useBriefEditor({ ...props, canEdit: canManage, onEdit: draft.edit })
  const saveTitle = useBriefTitleSave({ saveUrl, context: 'briefs.scoped.save_title', fence, draft })

  async function send(contentMarkdown: string) {
    // It waited behind a title while the editor went away. The kept text, which may be newer, was sent then.
    if (draft.hasLeft()) return null
    // Read here, when the write's turn has come, so that a title saved just ahead has already
    // moved the base. With no fence or no known version the save names none.
    const baseLastEditedAt = (fenceSaves && fence.baseRef.current) || undefined
    try {
      const brief = await putBrief(saveUrl, { contentMarkdown, baseLastEditedAt })
      fence.adoptVersion(brief.lastEditedAt)
      return brief
    } catch (error) {
      // A null tells the draft that the refusal is dealt with: it shows no error, and the text
      // stays dirty. Without the fence a conflict is thrown like other failures.
      if (!(fenceSaves && isConflict(error))) throw error
      return null
    }
  }

  function save() {
    // The text is fixed when the save starts, before the wait in the queue. What is typed during
    // the wait stays unsaved and goes out with a later save.
    void draft.save((content) => fence.inOrder(() => send(content)), { context: 'briefs.scoped.save' })
  }
  useAutosave(draft, save)

  return (
    <BriefPage
      {...{ history, draft, editor }}
      title={props.title}
      canEdit={canManage}
      lastSavedISO={fence.lastSavedISO}
      notice={draft.isPaused && <BriefConflictNotice isDirty={draft.isDirty} />}
      onSave={save}
      onSaveTitle={saveTitle}
      onRestored={({ lastEditedAt }) => fence.adoptVersion(lastEditedAt)}
    >
      {feeds}
    </BriefPage>
  )
}
