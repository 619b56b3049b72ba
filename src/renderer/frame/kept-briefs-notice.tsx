import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { Button } from '../shared/controls/button'
import { forgetCortexPictures } from '../shared/cortex/cortex-pictures'
import { CopyTextButton } from '../shared/kept-text/copy-text-button'
import { findKeptHomes } from '../shared/kept-text/find-kept-homes'
import {
  dropKeptBrief,
  keptBriefGone,
  keptTexts,
  setKeptBriefsWorkspace,
  startKeptBriefs,
  stopKeptBriefs,
  useKeptBriefs,
  useKeptGone,
  useKeptHereOnly,
  useShownPlace,
} from '../shared/kept-text/kept-briefs'
import { briefSaves, documentSaves, flushKept, savesOf } from '../shared/kept-text/kept-saves'
import { KEPT_OPENS, KEPT_TEXT_COPY, KEPT_WORDS } from '../shared/kept-text/kept-text-copy'
import {
  holdsText,
  isInWorkspace,
  type KeptTextState,
  placeKey,
  sendableText,
} from '../shared/kept-text/kept-text-state'
import { NoticeBox } from '../shared/kept-text/notice-box'
import { useKeptPages } from '../shared/reads/kept-pages'
import { useWindowReturn } from '../shared/reads/use-window-return'
import { workspaceToRead } from '../shared/workspace/use-workspaces'
import { CutOffUploads, useCutOffUploads } from './cut-off-uploads'
import { focusMainIfLost } from './focus-main-if-lost'

const COPY = KEPT_TEXT_COPY.left
/** Between the versions of one text, when they are copied together. */
const BETWEEN = '\n\n---\n\n'

/**
 * Runs the kept text store for the signed-in person, and offers the texts that they left unsaved. It also names files
 * that may not have been added.
 */
export function KeptBriefsNotice({ userId }: { userId: string }) {
  const kept = useKeptPages()
  const workspace = kept && workspaceToRead(kept.workspaces)

  // Before the first paint, which must not show the previous person's texts.
  useLayoutEffect(() => {
    void startKeptBriefs(userId)
    window.addEventListener('pagehide', keptTexts.tellAll)
    return () => {
      window.removeEventListener('pagehide', keptTexts.tellAll)
      stopKeptBriefs()
      documentSaves.reset()
      briefSaves.reset()
    }
  }, [userId])
  useEffect(() => {
    setKeptBriefsWorkspace(workspace)
    void findKeptHomes()
    return forgetCortexPictures
  }, [workspace])
  useWindowReturn(() => void findKeptHomes())

  const left = useKeptBriefs().filter(
    (brief) => isInWorkspace(brief, workspace) && !brief.open && brief.sending === 0 && holdsText(brief),
  )
  const uploads = useCutOffUploads(userId, workspace)
  if ((left.length === 0 && uploads.files.length === 0) || (kept && workspace === null)) return null
  return (
    <div className="window-drag grid max-h-[40vh] shrink-0 grid-cols-1 gap-2 overflow-y-auto pt-3 pr-[max(2rem,var(--window-controls)+0.5rem)] pl-4 *:[app-region:no-drag] sm:pl-8">
      {uploads.files.length > 0 && <CutOffUploads {...uploads} />}
      {left.map((brief) => (
        <LeftBrief key={placeKey(brief)} brief={brief} />
      ))}
    </div>
  )
}

export function LeftBrief({ brief }: { brief: KeptTextState }) {
  const [isSure, setSure] = useState(false)
  const isHereOnly = useKeptHereOnly()(brief)
  const isGone = useKeptGone()(brief)
  const isShown = useShownPlace() === placeKey(brief)
  const boxRef = useRef<HTMLDivElement>(null)
  // Both saving and deleting take the box away, with the button that was pressed.
  useLayoutEffect(() => {
    const box = boxRef.current
    return () => {
      if (box?.contains(document.activeElement)) queueMicrotask(() => focusMainIfLost(document.querySelector('main')))
    }
  }, [])
  const { kind, placeId, workspace, title, text, aside } = brief
  useEffect(() => {
    // Nothing else finds out: a description is only saved from its open task.
    if (kind === 'task-description') void noteIfTaskGone(placeId, workspace)
  }, [kind, placeId, workspace])
  const versions = [...aside, ...(text ? [text] : [])].map(({ content }) => content)

  function textOf() {
    if (isGone) return `${COPY.gone(KEPT_OPENS[kind])}${isHereOnly ? ` ${KEPT_TEXT_COPY.notice.hereOnly}` : ''}`
    if (isShown) return isHereOnly ? COPY.shownHereOnly : COPY.shown
    return (isHereOnly ? COPY.hereOnly : COPY.text)(KEPT_OPENS[kind])
  }

  // "Delete…" and "Go back" are one button, so the focus stays on the harmless choice.
  const controls = (
    <>
      <p role="status" className="w-full text-primary empty:sr-only">
        {isSure && COPY.sure}
      </p>
      {isSure && (
        <Button variant="delete" size="small" onClick={() => dropKeptBrief(brief)}>
          {COPY.deleteText}
        </Button>
      )}
      {!isSure && savesOf(brief) && sendableText(brief) && (
        <Button variant="secondary" size="small" onClick={() => void flushKept(brief, true)}>
          {COPY.tryAgain}
        </Button>
      )}
      <Button variant="secondary" size="small" onClick={() => setSure(!isSure)}>
        {isSure ? COPY.goBack : COPY.remove}
      </Button>
      <CopyTextButton text={versions.join(BETWEEN)} />
    </>
  )
  return (
    <NoticeBox
      ref={boxRef}
      title={COPY.title(KEPT_WORDS[kind], title.trim() || COPY.untitled)}
      text={textOf()}
      controls={controls}
    />
  )
}

async function noteIfTaskGone(taskId: string, workspace: string) {
  try {
    const answer = await vemra.tasks.detail(taskId, workspace || undefined)
    if (answer.status === 'not-found') keptBriefGone({ kind: 'task-description', placeId: taskId })
  } catch (error) {
    console.error('tasks.kept_description_unchecked', error)
  }
}
