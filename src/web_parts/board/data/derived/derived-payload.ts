/*
 * Reads from an unchecked payload how a figure was calculated, and puts that into words.
 * `extractDerivedProvenance` needs readable terms and either a known operation or a note.
 * `extractDerivedMetric` builds on it, but insists on the operation, a finite value and a known
 * format. What falls short gives null, and `derivedHoverText` words the rest.
 */
import { isRecord } from '../../contract/bound-answer'
import type { A2uiDeriveOp } from '../../contract/surface-spec'
import { sourceLabelOrId } from '../sources/source-labels'

export type DerivedTerm = { readonly source: string; readonly value: number; readonly unit: string }

/** How a figure was calculated, and from which connectors. */
export type DerivedProvenance = {
  readonly derived: {
    readonly op?: A2uiDeriveOp
    /** The author's own words for the calculation. */
    readonly note?: string
    readonly terms: readonly DerivedTerm[]
  }
  readonly basis: readonly string[]
}

export type DerivedMetric = DerivedProvenance & {
  readonly value: number
  readonly format: (typeof FORMATS)[number]
  readonly derived: { readonly op: A2uiDeriveOp }
}

const FORMATS = ['number', 'currency', 'percent'] as const
/**
 * `isDeriveOp` looks operations up here too, so these keys decide which ones a payload may name.
 */
const DERIVE_OP_WORD: Readonly<Record<A2uiDeriveOp, string>> = {
  add: 'plus',
  subtract: 'minus',
  multiply: 'times',
  divide: 'divided by',
}
/**
 * Keeps a note that ends its own sentence from getting a second full stop.
 */
const SENTENCE_END = /[.!?…]$/

/** The figure of a calculated entry. */
export function extractDerivedMetric(payload: unknown): DerivedMetric | null {
  const provenance = extractDerivedProvenance(payload)
  if (!provenance?.derived.op || !isRecord(payload)) return null
  const { value } = payload
  const format = FORMATS.find((known) => known === payload.format)
  if (typeof value !== 'number' || !Number.isFinite(value) || !format) return null
  return { value, format, derived: { ...provenance.derived, op: provenance.derived.op }, basis: provenance.basis }
}

/** Payloads of other kinds can say how they were calculated, too. */
export function extractDerivedProvenance(payload: unknown): DerivedProvenance | null {
  return isRecord(payload) ? readProvenance(payload) : null
}

function readProvenance(payload: Readonly<Record<string, unknown>>): DerivedProvenance | null {
  const { derived, basis } = payload
  if (!isRecord(derived)) return null
  const { op, note } = derived
  const terms = readTerms(derived.terms)
  const hasNote = typeof note === 'string' && note.trim() !== ''
  if (!terms || !(isDeriveOp(op) || hasNote)) return null
  // Spreading `false` adds nothing, so an unknown operation or a blank note leaves no key behind.
  return {
    derived: { ...(isDeriveOp(op) && { op }), ...(hasNote && { note }), terms },
    basis: readBasis(basis),
  }
}

/** One bad term makes the whole calculation unreadable. */
function readTerms(raw: unknown): readonly DerivedTerm[] | null {
  // The map copies just these three fields, so extra ones in the payload are dropped.
  return Array.isArray(raw) && raw.every(isTerm)
    ? raw.map(({ source, value, unit }) => ({ source, value, unit }))
    : null
}

/** "How this is derived: Stripe pacing divided by Shopify orders. Source systems: Stripe pacing, Shopify orders." */
export function derivedHoverText({ derived }: Pick<DerivedProvenance, 'derived'>): string {
  const { op, note, terms } = derived
  const names = terms.map((term) => sourceLabelOrId(term.source))
  // A note takes precedence over the names joined by the operation's word.
  const lead = note?.trim() || names.join(op ? ` ${DERIVE_OP_WORD[op]} ` : ' and ')
  // A source used in two terms is named twice in the calculation but once among the systems.
  const systems = [...new Set(names)].join(', ')
  return `How this is derived: ${lead}${SENTENCE_END.test(lead) ? '' : '.'} Source systems: ${systems}.`
}

function readBasis(basis: unknown): string[] {
  const connectors: readonly unknown[] = Array.isArray(basis) ? basis : []
  // More lenient than the terms: entries that aren't texts are skipped, and a missing list is
  // empty.
  return [...new Set(connectors.filter((connector) => typeof connector === 'string'))]
}

function isTerm(term: unknown): term is DerivedTerm {
  if (!isRecord(term)) return false
  // `Number.isFinite` doesn't convert, so the text "12" is refused as a value.
  return typeof term.source === 'string' && typeof term.unit === 'string' && Number.isFinite(term.value)
}

function isDeriveOp(value: unknown): value is A2uiDeriveOp {
  // An own key is required, or "toString" would pass as an operation.
  return typeof value === 'string' && Object.hasOwn(DERIVE_OP_WORD, value)
}
