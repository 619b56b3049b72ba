/*
 * Sends a sheet link to the server and tracks how far the board has come in showing it. A save
 * moves the phase to `reading` and invalidates the board's query; a new `drawn` payload then sets
 * it back to `idle`, or a timer moves it to `saved`. Refusals go to the board context, where other
 * parts can see them, and other failures stay here as `error`.
 */
import { useEffect, useState } from 'react'
import { RequestFailure, userMessageFrom } from '../../../runtime/failures/request-failure'
import { queryKeys } from '../../../runtime/query/query-keys'
import { useOptionalAppQueryCache } from '../../../runtime/query/use-app-query'
import { useA2uiBoard } from '../../contract/board-context'
import { type BoardFetch, useBoardFetch } from '../../contract/board-fetch'
import { POD_ECONOMICS_SHEET_LINK_COPY } from './sheet-link-copy'

/** How long the form says that the sheet is being read, if the board shows nothing new. */
const POD_ECONOMICS_SHEET_READ_WAIT_MS = 30_000

/** The part of the board that the sheet is for. */
export type SheetLinkTarget = 'pod-economics' | 'daily-revenue'
type Phase = 'idle' | 'reading' | 'saved'

/** Saves the link of a board's sheet, and has the board read again. `drawn` is the payload that the board shows. */
export function usePodEconomicsSheetLink(drawn: unknown, target: SheetLinkTarget = 'pod-economics') {
  const { dashboardId, canEdit, refusal, reportRefusal, viewerIsGuest } = useA2uiBoard()
  const send = useBoardFetch()
  const cache = useOptionalAppQueryCache()
  const [saving, setSaving] = useState(false)
  const [phase, setPhase] = useState<Phase>('idle')
  const [error, setError] = useState<string | null>(null)
  const [seen, setSeen] = useState(drawn)
  // Compared by identity, so a new object with equal contents also counts as news. Setting state
  // while rendering is allowed here because `seen` catches up at once, which ends the loop.
  if (seen !== drawn) {
    setSeen(drawn)
    setPhase('idle') // The board shows what was read.
  }

  useEffect(() => {
    if (phase !== 'reading') return
    const timer = setTimeout(() => setPhase('saved'), POD_ECONOMICS_SHEET_READ_WAIT_MS)
    // Leaving `reading` cancels the timer, so it can't turn a later phase into `saved`.
    return () => clearTimeout(timer)
  }, [phase])

  function clearAnswer() {
    setError(null)
    setPhase('idle')
  }

  async function save(sheetLink: string | null): Promise<boolean> {
    if (dashboardId === null) return false
    setSaving(true)
    setError(null)
    const outcome = await putSheetLink(send, dashboardId, { sheetLink, target })
    if (outcome === 'saved') {
      // Set before the await: the new payload may arrive during it and set `idle`, which a later
      // `reading` would overwrite. Without a cache nothing is invalidated, so the phase is `saved`
      // at once.
      setPhase(cache ? 'reading' : 'saved')
      await cache?.invalidateQueries(queryKeys.dashboard.board(cache.workspaceId, dashboardId))
    } else if (outcome === 'forbidden' || outcome === 'gone') reportRefusal(outcome)
    else setError(outcome.error)
    setSaving(false)
    return outcome === 'saved'
  }

  return {
    allowed: dashboardId !== null && canEdit,
    saving,
    reading: phase === 'reading',
    saved: phase === 'saved',
    ...{ refusal, viewerIsGuest, error, clearAnswer, save },
  }
}

/**
 * A `null` link removes the sheet.
 */
type SheetLinkRequest = { readonly sheetLink: string | null; readonly target: SheetLinkTarget }
type SaveOutcome = 'saved' | 'forbidden' | 'gone' | { readonly error: string }

/** Both boards have the one route. Never throws. */
async function putSheetLink(send: BoardFetch, dashboardId: string, body: SheetLinkRequest): Promise<SaveOutcome> {
  // Used where the server gives no sentence of its own, and where the request or the reading of
  // its answer throws.
  const failed = { error: POD_ECONOMICS_SHEET_LINK_COPY.failed }
  try {
    const response = await send(`/api/dashboards/${encodeURIComponent(dashboardId)}/pod-economics-sheet`, {
      method: 'PUT',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(body),
    })
    if (response.ok) return 'saved'
    if (response.status === 403) return 'forbidden'
    if (response.status === 404) return 'gone'
    const { body: refusal } = await RequestFailure.fromResponse(response)
    const sentence = userMessageFrom(refusal)
    return sentence ? { error: sentence } : failed
  } catch {
    return failed
  }
}
