import { z } from 'zod'
import { orNull } from '../../../bridge/or-null'
import { dashboardBrandSchema } from '../charts/board-theme-props'
import { normaliseDashboardTheme } from '../charts/dashboard-theme'
import { type A2uiBound, type A2uiBoundSource, parseA2uiBind } from '../contract/bound-answer'
import type { A2uiControlValues } from '../contract/control-values'
import type { A2uiSurface } from '../spec/catalogue/component-schema'
import { parsePrintBoundBlocks } from '../spec/legacy/bound-blocks'
import { type DashboardSpec, parseDashboardSpec } from '../spec/legacy/dashboard-spec'
import { parseA2uiSpec } from '../spec/parsing/parse-a2ui-spec'

/** A page of a board as the server drew it. */

/** It can also be missing. */
const anything = z.unknown().optional()

const envelopeSchema = z.object({
  weekStart: z.string(),
  page: z.object({ format: anything, spec: anything, bound: anything }),
  // What a control was set to is only shown, and each picker reads its own.
  controlValues: orNull(
    z.custom<A2uiControlValues>((value) => z.record(z.string(), z.unknown()).safeParse(value).success),
  ),
  theme: anything,
  brand: dashboardBrandSchema.nullish().transform((brand) => brand ?? null),
  notes: z.record(z.string(), z.string().catch('')).default({}),
})

export type ReadPage =
  | { readonly format: 'a2ui'; readonly spec: A2uiSurface; readonly bound: A2uiBound }
  | { readonly format: 'blocks'; readonly spec: DashboardSpec; readonly bound: readonly A2uiBoundSource[] }

/** What the server sends for a page. */
export type BoardDraw = z.input<typeof envelopeSchema>

/** `null` for a draw that can't be read. Its page is then shown by the dashboards area. */
export function readDesktopBoardDraw(draw: unknown) {
  const envelope = envelopeSchema.safeParse(draw)
  const page = envelope.success ? readPage(envelope.data.page) : null
  if (!envelope.success || !page) return null
  return { ...envelope.data, page, theme: normaliseDashboardTheme(envelope.data.theme) }
}

type RawPage = { readonly format?: unknown; readonly spec?: unknown; readonly bound?: unknown }

function readPage({ format, spec: rawSpec, bound: rawBound }: RawPage): ReadPage | null {
  if (format === 'a2ui') {
    const bound = parseA2uiBind(rawBound)
    const parsed = parseA2uiSpec(rawSpec)
    if (!parsed.ok) console.warn('board.spec_refused')
    return parsed.ok && bound ? { format, spec: parsed.spec, bound } : null
  }
  const parsed = parseDashboardSpec(rawSpec)
  const bound = parsePrintBoundBlocks({ blocks: rawBound })
  return parsed.ok && bound ? { format: 'blocks', spec: parsed.spec, bound } : null
}
