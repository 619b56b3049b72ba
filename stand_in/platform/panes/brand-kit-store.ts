/*
 * Keeps one `Brand` for each workspace and brings it up to date at the moment it is read. No timer
 * runs: `brandOf` compares the due time with the platform's clock and generates the kit if it has
 * passed. Callers change the object they get, which is the stored one.
 */
import { createHash } from 'node:crypto'
import type { BrandKitVersion } from '../../../src/web_parts/panes/brand-kit/record/brand-kit-facts'
import { stableId } from '../company/stable-id'
import { type Answer, type Caller, type ProductRequest, refuse } from '../route'
import { defineStore, type PlatformState } from '../state'
import { PROPOSAL_SEEDS, SOURCE_SEEDS } from './brand-kit-seeds'
import { generateBrandKit, type StoredSource } from './generate-brand-kit'

export const BRAND_KIT = '/api/desktop/cortex/brand-kit'

export type Brand = {
  sources: StoredSource[]
  kit: BrandKitVersion | null
  /** When the version that is being generated will be there. */
  readyAt: number | null
  proposals: typeof PROPOSAL_SEEDS
  entries: { readonly key: string; readonly sentence: string; readonly confirmedAt: string }[]
}

/** By workspace. Only the main one starts with a kit. */
const brands = defineStore(({ company, startedAt }) => {
  // A seed without text uses its file name as bytes, so that its hash, and with it its id, still
  // differs from the others.
  const sources = SOURCE_SEEDS.map(({ fileName, text }) => sourceOf(fileName, Buffer.from(text || fileName)))
  const entries = [
    { key: 'units', sentence: 'Put the unit in every chart’s title.', confirmedAt: new Date(startedAt).toISOString() },
  ]
  const brand = { sources, entries, kit: generateBrandKit(sources, null), readyAt: null, proposals: PROPOSAL_SEEDS }
  return new Map<string, Brand>([[company.workspaces.tidewell.id, brand]])
})

export function brandOf(state: PlatformState, { workspace }: Caller): Brand {
  // A workspace seen for the first time gets an empty brand, which is stored at once so that later
  // changes to it last.
  const brand = brands(state).get(workspace.id) ?? { sources: [], kit: null, readyAt: null, proposals: [], entries: [] }
  brands(state).set(workspace.id, brand)
  // A time that is exactly now counts as due. The old kit is passed on for its version number and
  // the logos a person has set, and clearing `readyAt` allows the next generation to be scheduled.
  if (brand.readyAt !== null && brand.readyAt <= state.now()) {
    brand.kit = generateBrandKit(brand.sources, brand.kit)
    brand.readyAt = null
  }
  return brand
}

export const isManager = ({ role }: Caller) => role === 'owner' || role === 'admin'

/**
 * Checks the role before it fetches the brand, so a refused request doesn't complete a due
 * generation either.
 */
export function managing(state: PlatformState, request: ProductRequest, answer: (brand: Brand) => Answer): Answer {
  return isManager(request) ? answer(brandOf(state, request)) : refuse(403, 'forbidden')
}

/** The same bytes are the same source. */
export function sourceOf(fileName: string, bytes: Buffer, storagePath = ''): StoredSource {
  // Only the bytes count for the id, so a renamed file remains the same source.
  const revision = createHash('sha256').update(bytes).digest('hex')
  const documentRole = /\.pptx$/i.test(fileName) ? 'deck' : 'guideline'
  const sourceRole = /\.(svg|png|jpe?g)$/i.test(fileName) ? 'logo' : documentRole
  const text = /\.(txt|md|svg)$/i.test(fileName) ? bytes.toString() : ''
  // Images are logos and `.pptx` files decks, so neither gets this error for lacking text. A PDF
  // counts as a guideline, gives no text here and is kept with the error.
  const extractionError = sourceRole === 'guideline' && !text ? 'No text could be read from this file.' : undefined
  return { id: stableId('brand source', revision), fileName, sourceRole, revision, text, storagePath, extractionError }
}
