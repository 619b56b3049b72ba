import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { beforeAll, expect, test, vi } from 'vitest'
import type { DataViewKind } from '../../../src/web_parts/board/contract/chart-fallback'
import { SOURCE_REGISTRY } from '../../../src/web_parts/board/data/registry/source-registry'
import { DataView as CardView } from '../../../src/web_parts/board/views/data-view'
import { preloadSourceViews } from '../../../src/web_parts/board/views/data-view-body'
import { FIRST_SEED } from '../../../tests/first-seed'
import { PEOPLE } from '../company/people'
import { createPlatformState } from '../state'
import { bindPage } from './bind-page'

// Cards are rendered as text here, without a window.
vi.mock('../../../src/renderer/shared/web/use-media-query', () => ({ useMediaQuery: () => false }))
// The stub has to return a function, because a subscriber gets its way to unsubscribe from the
// call.
vi.mock('../../../src/renderer/shared/reads/subscribe-wake', () => ({ subscribeWake: () => () => {} }))

const SOURCES = Object.keys(SOURCE_REGISTRY)
const KINDS: readonly DataViewKind[] = ['metric', 'table', 'trend', 'pie']
/**
 * Values of the wrong type, plus ones that pass a loose check: the name of an inherited property,
 * a day that February lacks, and numbers that are negative, fractional or huge.
 */
const DAMAGE = [undefined, null, '', 'constructor', '2026-02-30', '1e5', -1, 0.5, 1e300, true, [], [null], {}]
const DAMAGED_PER_KIND = 4

/** What each source answers for a figure and for a table. */
async function soundPayloads() {
  const now = () => Date.parse('2026-03-11T10:00:00Z')
  const state = createPlatformState({ now, backendUrl: '', apiUrl: '', folder: '', options: {} })
  const caller = { person: PEOPLE.maren, workspace: state.company.workspaces.tidewell, role: 'owner' } as const
  const params = {
    ...{ report: 'profit_and_loss', metrics: ['sessions'], dimensions: ['country'] },
    ...{ client: 'Sundial Hotels', file: 'room measurements', name: 'open tenders' },
  }
  // The component is part of the key, so the two entries of one source don't overwrite each other
  // in `sources`.
  const entries = SOURCES.flatMap((source) =>
    ['MetricCard', 'DataTable'].map((component) => ({ key: `${component} ${source}`, source, component })),
  )
  const { sources } = await bindPage(state, caller, {
    components: entries.map(({ key, component }) => ({ id: key, component, data: { path: `/sources/${key}` } })),
    dataModel: { sources: Object.fromEntries(entries.map(({ key, source }) => [key, { source, params }])) },
  })
  // A source whose read failed is dropped silently here; the count of sources in the test notices
  // if too many go missing.
  return entries.flatMap(({ key, source }) => {
    const answer = sources[key]
    return answer?.ok ? [{ source, data: answer.data }] : []
  })
}

let payloads: Awaited<ReturnType<typeof soundPayloads>> = []
beforeAll(async () => {
  // Static rendering doesn't wait for code that is still loading, so the views must be there
  // before the first card.
  await preloadSourceViews(SOURCES)
  payloads = await soundPayloads()
})

test.each(KINDS)('no payload breaks a card with a %s', (kind) => {
  let seed = FIRST_SEED
  const next = (below: number) => {
    // The mask keeps the seed from going negative, so the remainder is a valid index. The shift
    // drops the low bits, which repeat after few steps in a generator of this form.
    seed = (Math.imul(seed, 1_103_515_245) + 12_345) & 0x7fffffff
    return (seed >> 8) % below
  }
  /** With one of its parts replaced. */
  function damaged(value: unknown): unknown {
    // At each level there is one chance in five to replace the whole value; otherwise the walk
    // goes one part deeper. A leaf is always replaced, which ends the recursion.
    if (next(5) === 0 || typeof value !== 'object' || value === null) return DAMAGE[next(DAMAGE.length)]
    if (Array.isArray(value)) {
      const place = next(value.length)
      return value.length === 0 ? DAMAGE : value.with(place, damaged(value[place]))
    }
    const entries = Object.entries(value)
    // An empty object would make this a remainder by zero, hence the minimum of one. It then comes
    // back empty.
    const place = next(Math.max(1, entries.length))
    return Object.fromEntries(entries.map(([key, part], index) => [key, index === place ? damaged(part) : part]))
  }
  const faults = new Map<string, string>()
  // Without this floor the loop could pass by having almost nothing to render.
  expect(new Set(payloads.map(({ source }) => source)).size).toBeGreaterThan(40)
  for (const { source, data } of payloads) {
    for (let count = 0; count < DAMAGED_PER_KIND; count += 1) {
      const payload = count === 0 ? data : damaged(data)
      const text = textOf(createElement(CardView, { kind, source, data: payload, title: 'Card' }))
      // A chart's own code isn't loaded here, so its card is still empty.
      const isShort = (kind === 'metric' || kind === 'table') && text.trim().length <= 'Card'.length
      // `^Error` catches what `textOf` returns for a card that threw, so a crash is reported like
      // any other fault.
      if (!isShort && !/NaN|undefined|\[object|^Error/.test(text)) continue
      faults.set(`${kind} of ${source}`, `${text.slice(0, 400)}, from ${JSON.stringify(payload)?.slice(0, 1500)}`)
    }
  }
  expect([...faults].slice(0, 5), `Seed ${FIRST_SEED}`).toEqual([])
})

function textOf(card: React.ReactElement): string {
  try {
    return renderToStaticMarkup(card).replace(/<[^>]*>/g, ' ')
  } catch (error) {
    return `Error: ${error instanceof Error ? error.stack : error}`
  }
}
