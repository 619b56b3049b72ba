/*
 * Builds the sentences a card shows when a filter, store or account choice of the board doesn't
 * reach its figures. Each kind is checked separately, by comparing the controls the board was
 * drawn with to what the card's entry follows, and yields a note or `null`. The remaining notes
 * are joined in that order.
 */
import { connectorDisplayName } from '../charts/presentation'
import type { A2uiBound } from '../contract/bound-answer'
import type { ResolvedControl, ResolvedControlOf } from '../contract/resolved-controls'
import { type A2uiSurfaceSpec, ownEntry } from '../contract/surface-spec'
import { combinesAccounts, leafAccountParam } from '../data/registry/source-follows'
import { joinNamesForReader } from '../series/categories/category-labels'
import { controlName } from './control-names'
import { follows, followsFilter, followsStore, leavesOf } from './followed-choices'

/** What a card says when one of the board's choices doesn't reach it. */

const A2UI_FILTER_NOT_APPLIED_NOTE = 'The filter does not apply here.'
const A2UI_STORE_NOT_APPLIED_NOTE = 'The store choice does not apply here.'

function a2uiAccountShowsFirstNote(connectorType: string, account: string): string {
  return `This card can’t combine ${connectorDisplayName(connectorType)} accounts, so it shows ${account}.`
}

type ChoiceNoteOptions = {
  /** The card has its own choice of a store. */
  readonly picksStore?: boolean
}

export function a2uiBoardChoiceNoteFor(
  spec: A2uiSurfaceSpec,
  bound: A2uiBound,
  pointer: string,
  { picksStore = false }: ChoiceNoteOptions = {},
): string | null {
  const notes = [
    a2uiFilterNoteFor(spec, bound, pointer),
    picksStore ? null : a2uiStoreNoteFor(spec, bound, pointer),
    a2uiAccountNoteFor(spec, bound, pointer),
  ]
  // Joining no notes gives an empty string, which becomes `null` so that callers have one value to
  // test for.
  return notes.filter((note) => note !== null).join(' ') || null
}

function a2uiFilterNoteFor(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): string | null {
  // A filter without a value narrows nothing, so there is nothing for a card to miss.
  const active = drawnOf(bound, 'filter').filter(([, { value }]) => value !== null)
  const ignored = active.filter(([key]) => !followsFilter(spec, pointer, key))
  if (ignored.length === 0) return null
  // A single active filter needs no name. With Channel and Device active and only Channel
  // followed, the reader has to be told that it is Device that doesn't apply.
  if (active.length === 1) return A2UI_FILTER_NOT_APPLIED_NOTE
  const labels = ignored.map(([key]) => {
    const declared = ownEntry(spec.controls, key)
    // A drawn filter that isn't declared as one is named by its key.
    return declared?.kind === 'filter' ? controlName(declared) : key
  })
  return ignored.length === 1
    ? `The ${labels[0]} filter does not apply here.`
    : `The ${joinNamesForReader(labels)} filters do not apply here.`
}

function a2uiStoreNoteFor(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): string | null {
  const picked = drawnOf(bound, 'store').filter(([, { store }]) => store !== null)
  // `every` holds for an empty list, so a board without a picked store gives no note.
  return picked.every(([key]) => followsStore(spec, pointer, key)) ? null : A2UI_STORE_NOT_APPLIED_NOTE
}

function a2uiAccountNoteFor(spec: A2uiSurfaceSpec, bound: A2uiBound, pointer: string): string | null {
  const notes = drawnOf(bound, 'account').flatMap(([key, { connectorType, account, choices }]) => {
    const [first] = choices
    // A picked account needs no explanation, and without choices there is no account to name.
    if (account !== null || !first) return []
    const following = followingLeaves(spec, pointer, key, connectorType)
    // One leaf that can't combine accounts is enough for the note. A card with no following leaves
    // gets none, as `every` then holds.
    const combinesAll = following.every(({ source }) => combinesAccounts(source))
    return combinesAll ? [] : [a2uiAccountShowsFirstNote(connectorType, first.label)]
  })
  return notes.join(' ') || null
}

function followingLeaves(spec: A2uiSurfaceSpec, pointer: string, key: string, connectorType: string) {
  // Naming the control isn't enough: the leaf's source must also take an account of this
  // connector.
  return leavesOf(spec, pointer).filter(
    (leaf) => follows(leaf, key) && leafAccountParam(leaf.source, connectorType) !== undefined,
  )
}

function drawnOf<Kind extends ResolvedControl['kind']>({ controls = {} }: A2uiBound, kind: Kind) {
  // The type guard lets callers destructure the fields of the kind they asked for. Missing
  // controls count as none.
  return Object.entries(controls).filter((entry): entry is [string, ResolvedControlOf<Kind>] => entry[1].kind === kind)
}
