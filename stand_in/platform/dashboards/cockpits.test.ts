/*
 * Checks that different boards tell the same story about one month, and that roles limit what is
 * sent. The tests share one state with a fixed clock. `read` binds a single source as a page
 * would, and the app's own parsers turn the answer into the view that is compared, so a payload
 * they can't read fails here too.
 */
import { expect, test } from 'vitest'
import { parseCapacityCockpitPayload } from '../../../src/web_parts/board/cockpits/capacity/capacity-cockpit-view'
import { podEconomicsModel } from '../../../src/web_parts/board/cockpits/pod-economics/pod-economics-model'
import { parsePodEconomicsCockpitPayload } from '../../../src/web_parts/board/cockpits/pod-economics/read-pod-economics-payload'
import { parseCockpitV10Payload } from '../../../src/web_parts/board/cockpits/v10/cockpit-v10-served'
import { leadershipBoardViewOf } from '../../../src/web_parts/board/leadership/payload/leadership-payload'
import type { Role } from '../company/create-company'
import { PEOPLE } from '../company/people'
import { createPlatformState } from '../state'
import { cockpitV10 } from './agency-cockpits'
import { bindPage } from './bind-page'
import { podEconomicsView } from './pod-economics'

/**
 * A fixed moment keeps the current month, and with it the figures, the same at every run.
 */
const now = () => Date.parse('2026-03-11T10:00:00Z')
const STATE = createPlatformState({ now, backendUrl: '', apiUrl: '', folder: '', options: {} })
/**
 * The person and the workspace stay the same, so a difference between two answers comes from the
 * role.
 */
const callerOf = (role: Role) => ({ person: PEOPLE.maren, workspace: STATE.company.workspaces.tidewell, role })

/**
 * Gives the data, or the error's text when the source wasn't read. That is how the last test can
 * compare the result with "access_denied".
 */
async function read(source: string, params: Readonly<Record<string, unknown>>, role: Role = 'owner') {
  const spec = { components: [], dataModel: { sources: { entry: { source, params } } } }
  const { entry } = (await bindPage(STATE, callerOf(role), spec)).sources
  return entry?.ok ? entry.data : entry?.error
}

test('a month’s revenue is the same on the leadership board, the cockpits and pod economics', async () => {
  const board = leadershipBoardViewOf(await read('agency.leadership_board', { spreadsheet_id: 'planning' }))
  // The reference that the other views are held against.
  const revenue = board?.waterfall.find(({ key }) => key === 'revenue')?.revenue.value

  const capacity = parseCapacityCockpitPayload(await read('agency.leadership_board', { capacity_app: true }))
  const view = capacity?.status === 'ready' ? capacity.view : null
  expect(view?.tiles.revenue).toBe(revenue)
  // A client without a figure counts as 0.
  const sumOf = (key: 'revenue' | 'labor') => view?.clients.reduce((sum, client) => sum + (client[key] ?? 0), 0)
  // Revenue has to match exactly, while labor may differ by rounding. A missing labor total
  // becomes NaN, which is close to no number, so the check fails instead of passing on nothing.
  expect([sumOf('revenue'), sumOf('labor')]).toEqual([revenue, expect.closeTo(view?.tiles.labor ?? Number.NaN)])
  // The same total, split by person instead of by client.
  expect(view?.persons.reduce((sum, { labor }) => sum + (labor ?? 0), 0)).toBeCloseTo(view?.tiles.labor ?? Number.NaN)

  const served = parseCockpitV10Payload(cockpitV10(STATE, callerOf('owner'), { hasPeaks: true }))
  const tiles = served?.state.status === 'ready' ? served.state.view.tiles : null
  // This cockpit shows revenue in two parts, which together must make the whole.
  expect((tiles?.retainerRevenue ?? 0) + (tiles?.bonusRevenue ?? 0)).toBe(revenue)
  expect(served?.channelPeaks?.lines).toHaveLength(3)

  const pod = parsePodEconomicsCockpitPayload(await read('zarn.pod_economics_cockpit', {}))
  const sheet = pod?.state === 'ready' ? pod.view : null
  // Stops with a clear message and lets the lines below use the sheet without null checks.
  if (!sheet) throw new Error('The sheet can be read')
  expect(podEconomicsModel(sheet.totals, sheet.sheetAgentRate, sheet.assumptions).revenue).toBe(revenue)
})

// The parser has to give back what it got: a figure it dropped or altered would make the two sides
// differ.
test('the app reads the sample figures whole', () => {
  const view = podEconomicsView(STATE)
  expect(parsePodEconomicsCockpitPayload({ state: 'ready', view })).toEqual({ state: 'ready', view })
})

test.each(['member', 'guest'] as const)('a %s gets no salary, and nothing that tells one', async (role) => {
  // Both payloads are searched as text, so a forbidden word is found at any depth, in keys as well
  // as values.
  const sent = [await read('agency.leadership_board', { capacity_app: true }, role), cockpitV10(STATE, callerOf(role))]
  expect(JSON.stringify(sent)).not.toMatch(/labor|profit|margin|decision/)
  // A refused or empty answer would also lack the forbidden words. The client's name shows that
  // real content was sent.
  expect(JSON.stringify(sent[0])).toContain('Harbour Hall')
  expect(await read('zarn.pod_economics_cockpit', {}, role)).toBe('access_denied')
})
