/*
 * Shows the brief of one space, saves its text, and deals with a save that the server refuses
 * because the brief has changed there. Edits go from the editor into the draft. Autosave, the
 * page's save and "keep mine" all pass through `save`, which lets the fence run `send` in its
 * turn. The fence holds the version that a send names as its base, so a version that comes back
 * from a save or a restore must be adopted there before the next send.
 */
import { useState } from 'react'
import { z } from 'zod'
import { webReload } from '../../renderer/shared/web/web-signals'
import { useToast } from '../kit/overlays/toasts'
import { reportFailure } from '../runtime/failures/describe-failure'
import { BRIEF_COPY } from './brief-copy'
import { type BriefEditorProps, BriefPage } from './brief-page'
import { briefApiPath, isConflict, putBrief } from './brief-requests'
import { RunManagerAgentButton } from './manager/run-manager-agent-button'
import { AgentMarks } from './marks/agent-marks'
import { AgentMarksExtension } from './marks/agent-marks-extension'
import type { StoredMark } from './marks/mark-ranges'
import { BriefConflictNotice, useConfirmDiscard } from './saving/brief-conflict-notice'
import { useAutosave, useBriefDraft } from './saving/use-brief-draft'
import { useBriefVersionFence } from './saving/use-brief-version-fence'
import { useBriefTitleSave } from './title/use-brief-title-save'
import { useBriefEditor } from './use-brief-editor'

const SAVE_CONTEXT = 'spaces.brief.save'
/**
 * An empty or absent version fails here, so that "keep mine" is offered only with a version to
 * name.
 */
const conflictAnswer = z.object({ serverLastEditedAt: z.string().min(1) })

/** What the last refused save said. "outOfSync" is a conflict whose answer named no version to write over. */
type Recovery =
  { readonly status: 'none' | 'outOfSync' } | { readonly status: 'conflict'; readonly serverLastEditedAt: string }

type Props = BriefEditorProps & {
  readonly spaceId: string
  readonly initialMarks: readonly StoredMark[]
  readonly userRole: 'member' | 'viewer'
  /** Without one there is no "Check for updates". */
  readonly managerAgentId: string | null
  readonly managerAgentName: string | null
}

/** The brief of a space, which agents write into too. */
export function BriefView(props: Props) {
  const { spaceId, initialContent } = props
  const canEdit = props.userRole !== 'viewer'
  // For a space "s1" this is `/api/spaces/s1/brief`, and the title is saved to the same address
  // with `/title` after it.
  const saveUrl = briefApiPath('space', spaceId)
  const history = { kind: 'space', parentId: spaceId } as const
  const { showToast } = useToast()
  const confirmDiscardUnsavedChanges = useConfirmDiscard()

  const fence = useBriefVersionFence(props.lastEditedAtISO, true)
  const draft = useBriefDraft({ saveUrl, history, initialContent, canEdit, fence })
  const { editor, feeds } = useBriefEditor({
    ...props,
    page: { kind: 'space-brief', id: spaceId },
    placeholder: BRIEF_COPY.placeholder('space'),
    canEdit,
    extraExtensions: [AgentMarksExtension],
    onEdit: draft.edit,
  })
  // The marks go with the text they came with, not with the live draft, so the two are replaced
  // together.
  const [marked, setMarked] = useState({ contentMarkdown: initialContent, marks: props.initialMarks })
  const [refusal, setRefusal] = useState<Recovery>({ status: 'none' })
  // No code sets `refusal` back to "none". An old one stops counting because the draft is no
  // longer paused.
  const recovery = draft.isPaused ? refusal : { status: 'none' as const }
  const [findingsOverwritten, setFindingsOverwritten] = useState(false)
  const saveTitle = useBriefTitleSave({ saveUrl: `${saveUrl}/title`, context: 'spaces.brief.save_title', fence, draft })

  // Gives null when the editor has gone or the server reports a conflict. Other failures are
  // thrown on to the caller.
  async function send(contentMarkdown: string, baseOverride?: string) {
    if (draft.hasLeft()) return null // It waited behind a title. The kept text was sent when the editor went.
    try {
      // Read when the send runs, not when it was asked for, since an earlier save may have moved
      // the base on.
      const baseLastEditedAt = baseOverride ?? fence.baseRef.current
      const brief = await putBrief(saveUrl, { contentMarkdown, baseLastEditedAt })
      fence.adoptVersion(brief.lastEditedAt)
      if (baseOverride !== undefined) setFindingsOverwritten(true)
      return brief
    } catch (error) {
      if (!isConflict(error)) throw error
      reportFailure(error, { context: SAVE_CONTEXT })
      // `data` is undefined when the body doesn't fit, which leads to the out-of-sync branch.
      const conflict = conflictAnswer.safeParse(error.body).data
      if (conflict) setRefusal({ status: 'conflict', ...conflict })
      else void fallOutOfSync(baseOverride === undefined)
      return null
    }
  }

  // `send` doesn't wait for this, so an open question doesn't hold up its result. After a refused
  // "keep mine" only the message shows, with no offer to reload.
  async function fallOutOfSync(offersReload: boolean) {
    setRefusal({ status: 'outOfSync' })
    showToast({ message: BRIEF_COPY.outOfSync, tone: 'error' })
    if (!offersReload || draft.hasLeft()) return
    const { content, savedContent } = draft.now()
    if (await confirmDiscardUnsavedChanges(content !== savedContent, BRIEF_COPY.outOfSyncQuestion)) webReload()
  }

  /** `baseOverride` writes over a newer version, by naming it as the base. */
  function save(baseOverride?: string) {
    // Writing over the server's version must go out even if the draft has no unsaved edits.
    const options = { context: SAVE_CONTEXT, evenIfClean: baseOverride !== undefined }
    void draft.save((content) => fence.inOrder(() => send(content, baseOverride)), options)
  }
  useAutosave(draft, save)

  // Out of sync there is no version to name, so the notice gets no handler.
  const keepMine = recovery.status === 'conflict' ? () => save(recovery.serverLastEditedAt) : undefined
  const checkForUpdates = canEdit && props.managerAgentId !== null && (
    <RunManagerAgentButton
      spaceId={spaceId}
      agentId={props.managerAgentId}
      agentName={props.managerAgentName}
      editorDirty={draft.isDirty}
      recovery={recovery.status}
      findingsOverwritten={findingsOverwritten}
      onDismissFindingsOverwrite={() => setFindingsOverwritten(false)}
    />
  )
  return (
    <BriefPage
      {...{ canEdit, history, draft, editor }}
      title={props.title}
      lastSavedISO={fence.lastSavedISO}
      notice={draft.isPaused && <BriefConflictNotice isDirty={draft.isDirty} onKeepMine={keepMine} />}
      actions={checkForUpdates}
      onSave={save}
      onSaveTitle={saveTitle}
      onRestored={(brief) => {
        // Otherwise the next save would still name the version from before the restore.
        fence.adoptVersion(brief.lastEditedAt)
        setMarked(brief)
      }}
    >
      {feeds}
      {editor && <AgentMarks editor={editor} markdown={marked.contentMarkdown} marks={marked.marks} />}
    </BriefPage>
  )
}
