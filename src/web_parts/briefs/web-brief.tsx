/*
 * Shows one read of a brief in its own root and query cache scope, and puts kept unsaved text back
 * into the editor once it is mounted. The record and the workspace for kept text are fixed at the
 * first render, so the effect and the view work from the same read. The record's kind then picks
 * the view: a space's brief goes to one component, every other kind to an editor that saves to a
 * path built from kind and place.
 */
import { useEffect, useRef, useState } from 'react'
import type { BriefRecord } from '../../bridge/tasks/brief'
import { openKeptBrief } from '../../renderer/shared/kept-text/kept-briefs'
import { putInEditor } from '../../renderer/shared/kept-text/when-editor'
import { WebPartRoot } from '../kit/web-part-root'
import { WorkspaceQueryProvider } from '../runtime/query/workspace-query-provider'
import { BRIEF_COPY } from './brief-copy'
import { briefApiPath } from './brief-requests'
import { BriefView } from './brief-view'
import { ScopedBriefEditor } from './scoped-brief-editor'

type WebBriefProps = {
  readonly brief: BriefRecord
  /** The scope of the query cache. */
  readonly workspaceId: string
  /** The workspace that unsaved text is kept under. */
  readonly appWorkspace: string
}

/** The web part of one read of a brief. Another read needs another `key`. */
export function WebBrief({ workspaceId, ...props }: WebBriefProps) {
  const rootRef = useRef<HTMLDivElement>(null)
  // The state has no setter, so a new `brief` in later props changes nothing until a new key
  // remounts this. `workspaceId` is taken out before and stays live.
  const [{ brief, appWorkspace }] = useState(props)
  useEffect(() => {
    const keptText = brief.canEdit ? openKeptBrief(brief, appWorkspace) : null
    // The ref is filled by the time effects run. What `putInEditor` returns becomes the effect's
    // cleanup.
    return keptText !== null && rootRef.current ? putInEditor(rootRef.current, keptText) : undefined
  }, [brief, appWorkspace])

  return (
    <WebPartRoot ref={rootRef}>
      <WorkspaceQueryProvider workspaceId={workspaceId}>
        <BriefOf brief={brief} />
      </WorkspaceQueryProvider>
    </WebPartRoot>
  )
}

function BriefOf({ brief }: { brief: BriefRecord }) {
  const { kind, placeId, marks, canEdit } = brief
  const shared = {
    initialContent: brief.contentMarkdown,
    title: brief.title,
    frozenSections: brief.frozenSections,
    lastEditedAtISO: brief.lastEditedAt,
    taskMgmtRedesignEnabled: true,
    docsEmojiSlashEnabled: true,
  }
  if (kind === 'space') {
    // The relay carries no run route, so there is no manager agent to run.
    return (
      <BriefView
        {...shared}
        spaceId={placeId}
        initialMarks={marks}
        userRole={canEdit ? 'member' : 'viewer'}
        managerAgentId={null}
        managerAgentName={null}
      />
    )
  }
  return (
    <ScopedBriefEditor
      {...shared}
      saveUrl={briefApiPath(kind, placeId)}
      page={{ kind: `${kind}-brief`, id: placeId }}
      placeholder={BRIEF_COPY.placeholder(kind)}
      canManage={canEdit}
      history={{ kind, parentId: placeId }}
      fenceSaves
    />
  )
}
