/** The request with which a part of a board asks the server for other data: another month, or another week. */

export type TalvrennBoardChoice = {
  readonly audience: string
  readonly week: string | null
  readonly makers: string
}

export type RenderBlocksRequestInput = {
  /** The specification, and the control values, as JSON. */
  readonly specBody: string
  readonly controls: string | null
  readonly threadId: string | null
  readonly dashboardId: string | null
  readonly changedControls: unknown
  /** "2026-03". */
  readonly month?: string | null
  readonly baselineMonths?: readonly string[] | null
  readonly resolvedClientId?: string | null
  readonly blockIds?: readonly string[] | null
  readonly buildLog?: boolean
  readonly talvrennBoard?: TalvrennBoardChoice | null
  readonly cockpitFacing?: unknown
}

/** `isFresh` asks the server to read its sources again. */
export function renderBlocksRequestUrl(isFresh: boolean): string {
  return `/api/dashboards/render-blocks${isFresh ? '?refresh=1' : ''}`
}

/** Throws when a text that has to be taken apart is no JSON. */
export function renderBlocksRequestBody(input: RenderBlocksRequestInput): string {
  const { specBody, threadId, dashboardId, controls, changedControls, resolvedClientId, talvrennBoard } = input
  const asked = {
    month: input.month ?? undefined,
    baselineMonths: filled(input.baselineMonths),
    blockIds: filled(input.blockIds),
    buildLog: input.buildLog === true || undefined,
    ...(talvrennBoard && {
      boardAudience: talvrennBoard.audience,
      boardWeek: talvrennBoard.week ?? undefined,
      boardMakers: talvrennBoard.makers,
    }),
    cockpitFacing: input.cockpitFacing ?? undefined,
  }
  const isWholeBoard = Object.values(asked).every((value) => value === undefined)
  if (!threadId && !dashboardId && controls === null && isWholeBoard) return specBody
  const place = threadId
    ? { threadId, resolvedClientId: resolvedClientId ?? undefined }
    : { dashboardId: dashboardId || undefined }
  // JSON leaves out what is undefined, and keeps this order.
  return JSON.stringify({
    spec: JSON.parse(specBody),
    ...place,
    controls: controls === null ? undefined : JSON.parse(controls),
    changedControls: changedControls ?? undefined,
    ...asked,
  })
}

function filled(list: readonly string[] | null | undefined): readonly string[] | undefined {
  return list?.length ? list : undefined
}
