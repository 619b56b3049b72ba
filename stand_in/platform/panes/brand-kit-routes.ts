/*
 * Answers the requests about a workspace's brand kit: reading it, adding and removing sources,
 * generating a version, editing facts and deciding on proposals. The changes are made in place on
 * the one `Brand` object that the store hands over after its check for managers. Adding or
 * removing a source leaves the present kit as it is. `generate` only sets a due time, and the
 * first request that fetches the brand after it builds the new version. A file comes in by steps:
 * `sources/upload-url` reserves a storage path, the bytes are uploaded, and `sources` then takes
 * that path.
 */
import { randomUUID } from 'node:crypto'
import { z } from 'zod'
import {
  BRAND_KIT_DECK_COLOR_JOBS,
  BRAND_KIT_DECK_COLOR_USES,
  BRAND_KIT_LOGO_VARIANT_ORDER,
  brandKitFactsSchema,
} from '../../../src/web_parts/panes/brand-kit/record/brand-kit-facts'
import { brandKitFileRejection } from '../../../src/web_parts/panes/brand-kit/record/brand-kit-files'
import { agentRuns } from '../agents/agent-run'
import { cortexStore } from '../cortex/cortex-store'
import { type Answer, empty, json, type ProductRequest, type ProductRoute, refuse, withBody } from '../route'
import type { PlatformState } from '../state'
import { BRAND_KIT, type Brand, brandOf, isManager, managing, sourceOf } from './brand-kit-store'
import { applyDeckColor, type StoredSource } from './generate-brand-kit'

const GENERATING_MS = 2_500
const SLIDES_LINK = /^https:\/\/docs\.google\.com\/presentation\/d\/([\w-]+)/

const fileSchema = z.object({ fileName: z.string().min(1), mimeType: z.string(), sizeBytes: z.int() })
const keySchema = z.object({ key: z.string() })
const logoSchema = z.object({ sourceId: z.string(), variant: z.enum(BRAND_KIT_LOGO_VARIANT_ORDER) })
const deckColorSchema = z.object({ job: z.enum(BRAND_KIT_DECK_COLOR_JOBS), use: z.enum(BRAND_KIT_DECK_COLOR_USES) })

/**
 * Runs after the body has passed its schema and the caller the manager check, so a change needs
 * neither test. It alters `brand` directly; there is no separate save.
 */
type Change<Body> = (brand: Brand, body: Body, request: ProductRequest) => Answer

export function brandKitRoutes(state: PlatformState): ProductRoute[] {
  // Builds a POST route below the brand kit's path. The schema is applied before the role is
  // checked, so a malformed body from somebody who isn't a manager gets a 400 and not a 403.
  function write<Body>(path: string, schema: z.ZodType<Body>, change: Change<Body>): ProductRoute {
    const answer = withBody(schema, (request) =>
      managing(state, request, (brand) => change(brand, request.body, request)),
    )
    return { method: 'POST', path: `${BRAND_KIT}/${path}`, answer }
  }

  // Settles a proposal for good: it leaves the list whether it is confirmed or dismissed, and a
  // confirmed one also becomes an entry under the same key. A second decision on that key finds
  // nothing and gets the 404.
  function decide(brand: Brand, key: string, { isConfirmed }: { isConfirmed: boolean }): Answer {
    const proposal = brand.proposals.find((one) => one.key === key)
    if (!proposal) return refuse(404, 'not_found', { message: 'Somebody has decided this already.' })
    // Assigns a new array instead of splicing, because the first brand's list is the
    // `PROPOSAL_SEEDS` constant itself. Removing in place would change the seeds for every
    // platform in the same process.
    brand.proposals = brand.proposals.filter((one) => one !== proposal)
    if (isConfirmed)
      brand.entries.push({ key, sentence: proposal.sentence, confirmedAt: new Date(state.now()).toISOString() })
    return preferencesOf(brand)
  }

  // `write` makes this a POST route; the list below spreads it and overrides the method with PUT.
  const saveFacts = write('facts', brandKitFactsSchema, ({ kit }, facts) => {
    if (!kit) return refuse(404, 'not_found')
    // Replaces the facts as a whole, so an optional field that the body leaves out is gone
    // afterwards.
    kit.facts = facts
    return empty(204)
  })

  return [
    {
      method: 'GET',
      path: BRAND_KIT,
      answer(caller) {
        if (caller.role === 'guest') return refuse(403, 'forbidden')
        // Fetching the brand also completes a generation that is due, so a client that repeats
        // this request gets the new version without any other call.
        const { sources, kit } = brandOf(state, caller)
        return json({ canManage: isManager(caller), sources: sources.map(rowOf), activeKit: kit, latestKit: kit })
      },
    },
    { ...saveFacts, method: 'PUT' },
    write('generate', z.unknown(), (brand) => {
      // The sources are checked before the credits, so a workspace that lacks both is told to add
      // a file first.
      if (brand.sources.length === 0) return refuse(422, 'no_sources', { userMessage: 'Add a file first.' })
      if (agentRuns(state).outcome === 'no-credits') return refuse(402, 'out_of_credits')
      // `??=` keeps a due time that is already set: asking again 1,000 ms after the first request
      // still leaves 1,500 ms to wait. The sources are read when the time has come, so one added
      // meanwhile is included.
      brand.readyAt ??= state.now() + GENERATING_MS
      return json({ status: 'generating' }, 202)
    }),
    write('logo-variant', logoSchema, ({ kit }, { sourceId, variant }) => {
      const logo = kit?.facts.logos.find((one) => one.sourceId === sourceId)
      // `setBy: 'person'` is what lets `logoOf` carry this logo over into the next version.
      return logo ? json(Object.assign(logo, { variant, setBy: 'person' })) : refuse(404, 'not_found')
    }),
    write('deck-color-choice', deckColorSchema, ({ kit }, { job, use }) => {
      const choice = kit?.facts.deckColorChoices?.find((one) => one.job === job)
      if (!kit || !choice) return refuse(404, 'not_found')
      // Must come before `applyDeckColor`, which reads `choice.use` to pick the colour.
      choice.use = use
      applyDeckColor(kit.facts, choice)
      return empty(204)
    }),

    write('sources/upload-url', fileSchema, (_brand, { fileName, mimeType, sizeBytes }, { workspace }) => {
      const message = brandKitFileRejection({ name: fileName, type: mimeType, size: sizeBytes })
      if (message) return refuse(422, 'unsupported_file', { message })
      const signed = { storagePath: `${workspace.id}/${randomUUID()}/source`, token: randomUUID() }
      // Reserves the path. As long as `bytes` is null, `sources` answers 422 for it.
      cortexStore(state).files.set(signed.storagePath, { token: signed.token, bytes: null })
      return json(signed)
    }),
    write(
      'sources',
      fileSchema.extend({ storagePath: z.string() }),
      (brand, { fileName, storagePath }, { workspace }) => {
        const bytes = cortexStore(state).files.get(storagePath)?.bytes
        // Paths start with the id of the workspace that asked for them, so a path from another
        // workspace is refused just like one without an upload.
        if (!bytes || !storagePath.startsWith(`${workspace.id}/`)) return refuse(422, 'not_uploaded')
        return addSource(brand, sourceOf(fileName, bytes, storagePath))
      },
    ),
    write('sources/link', z.object({ url: z.string() }), (brand, { url }) => {
      // Takes the segment after `/d/`, up to the first character that isn't a letter, digit,
      // underscore or hyphen: `/d/abc-1/edit` gives `abc-1`.
      const deckId = SLIDES_LINK.exec(url)?.[1] // Never fetched.
      if (!deckId) return refuse(422, 'not_slides', { message: 'That isn’t the link of a Google Slides deck.' })
      // The deck's id serves as its bytes, so linking the same deck twice gives the same source id
      // and replaces the first row. The `.pptx` ending makes `sourceOf` treat it as a deck.
      return addSource(brand, { ...sourceOf(`${deckId}.pptx`, Buffer.from(deckId)), notes: ['Added by its link.'] })
    }),
    {
      method: 'DELETE',
      path: `${BRAND_KIT}/sources/:id`,
      answer: (request) =>
        managing(state, request, (brand) => {
          // An id that isn't there also gets the 204. What the kit took from the source stays
          // until the next generation.
          brand.sources = brand.sources.filter(({ id }) => id !== request.params.id)
          return empty(204)
        }),
    },

    { method: 'GET', path: `${BRAND_KIT}/preferences`, answer: (request) => managing(state, request, preferencesOf) },
    write('preferences/confirm', keySchema, (brand, { key }) => decide(brand, key, { isConfirmed: true })),
    write('preferences/dismiss', keySchema, (brand, { key }) => decide(brand, key, { isConfirmed: false })),
    write('preferences/confirm-color', keySchema.extend({ fromColour: z.string() }), (brand, { key, fromColour }) => {
      const proposal = brand.proposals.find((one) => one.key === key)
      // Finds the colour only while it still has the hex that the person saw. For the `muted` seed
      // that is #66737A; once the kit holds another value, the answer is 409. An unknown key, or a
      // proposal without a `kitRole`, ends there too.
      const color = brand.kit?.facts.colors.find(({ role, hex }) => role === proposal?.kitRole && hex === fromColour)
      if (!color) return refuse(409, 'kit_changed', { message: 'This colour has changed since it was proposed.' })
      Object.assign(color, { hex: proposal?.toColour, setBy: 'person' })
      return decide(brand, key, { isConfirmed: false }) // It lives on in the kit, not as a rule.
    }),
    write('preferences/remove', keySchema, (brand, { key }) => {
      brand.entries = brand.entries.filter((entry) => entry.key !== key)
      return preferencesOf(brand)
    }),
  ]
}

/**
 * Drops a source with the same id and puts the new one last, so the same bytes under another name
 * take the new name and the last place. Place matters, because earlier sources win the colour and
 * font roles.
 */
function addSource(brand: Brand, source: StoredSource): Answer {
  brand.sources = [...brand.sources.filter(({ id }) => id !== source.id), source]
  return json(rowOf(source), 201)
}

/**
 * Leaves out the text and the storage path, which clients don't get.
 */
const rowOf = ({ text, storagePath, ...row }: StoredSource) => row

/**
 * `canManage` can be a constant, because the callers here all sit behind `managing`.
 */
const preferencesOf = ({ proposals, entries }: Brand) => json({ canManage: true, proposals, preferences: { entries } })
