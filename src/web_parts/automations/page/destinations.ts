// The places that a rule can live in, and how rules are grouped by them.
import type { AutomationDestination } from '../recipe/automation-requests'
import type { AutomationLocation, AutomationRule } from '../recipe/recipe'

export type PlaceKind = AutomationDestination['kind']
type Destinations = readonly AutomationDestination[]

/** The order in which a record that names several places is read. */
const KINDS = ['listId', 'folderId', 'spaceId'] as const

/**
 * The kind is part of the key because ids of different kinds may be equal: a folder 7 is
 * `folderId:7` and a list 7 is `listId:7`.
 */
export const nodeKey = (kind: PlaceKind, id: string) => `${kind}:${id}`

export function destinationOf(location: AutomationLocation, destinations: Destinations) {
  // Takes the narrowest place named. A record with list 5 and folder 2 means list 5.
  const kind = KINDS.find((name) => location[name])
  // A record that names nothing leaves `kind` undefined, which no place has, so the result is
  // undefined.
  return destinations.find((place) => place.kind === kind && place.id === location[place.kind])
}

export function locationLabel(location: AutomationLocation, destinations: Destinations, fallback: string): string {
  return destinationOf(location, destinations)?.label ?? fallback
}

/**
 * Copies the three ids and nothing else, so the rest of the rule does not travel along as part of
 * a location.
 */
export function ruleLocation({ listId, folderId, spaceId }: AutomationRule): AutomationLocation {
  return { listId, folderId, spaceId }
}

export function ruleDestination(rule: AutomationRule, destinations: Destinations) {
  return destinationOf(ruleLocation(rule), destinations)
}

/** The place that owns the rule, under one key alone. */
export function automationHomeLocation({ listId, folderId, spaceId }: AutomationRule): AutomationLocation {
  if (listId) return { listId }
  // A rule with neither list nor folder gets its space, even if that is missing too. `locationKey`
  // then finds no place in it.
  return folderId ? { folderId } : { spaceId }
}

/** Identifies a place, whatever else the record names. */
export function locationKey(location: AutomationLocation): string {
  // Reads in the same order as `destinationOf`, so both mean the same place. List 5 in space 1
  // gives `listId:5`.
  const kind = KINDS.find((name) => location[name])
  return kind ? nodeKey(kind, location[kind] ?? '') : ''
}

type ShownPlace = { readonly location: AutomationLocation; readonly name: string }

/** The folder or space under whose heading a rule stands. Null without a name for it. */
export function ruleGroup(
  rule: AutomationRule,
  destinations: Destinations,
  shown: ShownPlace,
): { readonly key: string; readonly heading: string | null } {
  const own = ruleDestination(rule, destinations)
  // The parents known from the destination come first. The rule's own ids serve when its place is
  // not among the destinations or names no parent.
  const folderId = own?.folderId ?? rule.folderId
  const spaceId = own?.spaceId ?? rule.spaceId
  const headed = (title: string, kind: PlaceKind, id: string) => {
    const name = destinations.find((place) => place.kind === kind && place.id === id)?.label
    // The place being shown can be named even when it is not among the destinations.
    const fallback = locationKey(shown.location) === nodeKey(kind, id) ? shown.name : null
    const label = name ?? fallback
    return { key: nodeKey(kind, id), heading: label && `${title}: ${label}` }
  }
  const folder = destinations.find(({ kind, id }) => kind === 'folderId' && id === folderId)
  // A synthetic folder gets no heading of its own. Its rules fall through to the space, whether
  // the mark is on the rule's place or on the folder.
  if (folderId && !own?.syntheticFolderless && !folder?.syntheticFolderless)
    return headed('Client', 'folderId', folderId)
  if (spaceId) return headed('Space', 'spaceId', spaceId)
  // With no folder or space, rules of one list still stand together. A rule without a list gets a
  // group to itself.
  return { key: rule.listId ? nodeKey('listId', rule.listId) : rule.id, heading: null }
}

export type PlaceTree = readonly {
  readonly space: AutomationDestination
  readonly folders: readonly { readonly folder: AutomationDestination; readonly lists: Destinations }[]
  readonly looseLists: Destinations
}[]

/**
 * Nests the flat list and keeps its order at each level. A list that names a folder is placed
 * under that folder and not among the loose ones, so it can't appear twice in a space.
 */
export function buildTree(destinations: Destinations): PlaceTree {
  const ofKind = (kind: PlaceKind) => destinations.filter((place) => place.kind === kind)
  const [folders, lists] = [ofKind('folderId'), ofKind('listId')]
  return ofKind('spaceId').map((space) => ({
    space,
    folders: folders
      .filter(({ spaceId }) => spaceId === space.id)
      .map((folder) => ({ folder, lists: lists.filter(({ folderId }) => folderId === folder.id) })),
    looseLists: lists.filter(({ spaceId, folderId }) => spaceId === space.id && !folderId),
  }))
}
