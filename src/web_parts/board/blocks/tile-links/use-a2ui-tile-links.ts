/*
 * Works out the groups of linked figures that this viewer gets, keeps the reader's ticks for them,
 * and derives the hidden nodes and the tick box states from both. Ticks are stored beside the
 * groups they were made for, so a change of groups shows up by identity and the ticks are
 * reconciled during that same render.
 */
import { useMemo, useState } from 'react'
import { type A2uiBound, isA2uiSourceDenied, resolveA2uiBoundSource } from '../../contract/bound-answer'
import { dataPointerOf } from '../../contract/surface-spec'
import type { A2uiSurface } from '../../spec/catalogue/component-schema'
import { a2uiLinkedChartIds, a2uiTileLinkGroups } from '../../spec/profile/tile-links'
import {
  a2uiDefaultTicked,
  a2uiDrawnTileLinkGroups,
  a2uiHiddenNodes,
  a2uiReconcileTicked,
  a2uiSwitchableGroups,
  a2uiTileToggleRefusal,
} from './linked-tiles'
import type { A2uiTileToggles } from './tile-toggles'

/**
 * Which charts the tick boxes of a board's figures hide, and the tick boxes themselves. `offScreen` are the components
 * that the board's view leaves out: a tick box for one of them would do nothing.
 */
export function useA2uiTileLinks(spec: A2uiSurface, bound: A2uiBound, offScreen?: ReadonlySet<string>) {
  const { components, pages } = spec
  const { groups, isWithheld } = useMemo(() => {
    // A copy, so that adding the denied components leaves the caller's offScreen set as it was.
    const denied = new Set(offScreen)
    for (const node of components) {
      const pointer = dataPointerOf(node)
      if (pointer && isA2uiSourceDenied(resolveA2uiBoundSource(bound, pointer))) denied.add(node.id)
    }
    const withheld = (id: string) => denied.has(id)
    return { groups: a2uiDrawnTileLinkGroups(a2uiTileLinkGroups(components, pages), withheld), isWithheld: withheld }
  }, [components, pages, bound, offScreen])

  const [kept, setKept] = useState(() => ({ groups, ticked: a2uiDefaultTicked(groups) }))
  // The board was read again: its ticks are settled before anything is drawn from them.
  const state =
    kept.groups === groups ? kept : { groups, ticked: a2uiReconcileTicked(kept.groups, kept.ticked, groups) }
  // Setting state while rendering makes React render again at once. It ends there, because the
  // stored groups are then the current ones.
  if (state !== kept) setKept(state)
  const { ticked } = state

  const view = useMemo(
    () => ({ hidden: a2uiHiddenNodes(components, groups, ticked, isWithheld) }),
    [components, groups, ticked, isWithheld],
  )
  const toggles = useMemo((): A2uiTileToggles => {
    // Groups with a single link are left out, so their figure gets no state and no tick box.
    const groupOf = (tileId: string, of = groups) =>
      a2uiSwitchableGroups(of).find(({ links }) => links.some((link) => link.tileId === tileId))
    return {
      linkedCharts: a2uiLinkedChartIds(components),
      stateOf(tileId) {
        const group = groupOf(tileId)
        return group && { checked: ticked.has(tileId), refusal: a2uiTileToggleRefusal(group, ticked, tileId) }
      },
      toggle(tileId) {
        // The refusal is checked again on the latest state. With a and b ticked, two quick presses
        // that untick both end with one ticked: the second finds a count of 1 and changes nothing.
        setKept((last) => {
          const group = groupOf(tileId, last.groups)
          if (!group || a2uiTileToggleRefusal(group, last.ticked, tileId)) return last
          const next = new Set(last.ticked)
          // Set.delete returns false when the id wasn't ticked, and then it is added.
          if (!next.delete(tileId)) next.add(tileId)
          return { groups: last.groups, ticked: next }
        })
      },
    }
  }, [components, groups, ticked])
  return { view, toggles }
}
