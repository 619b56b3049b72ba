/*
 * Cuts a page's specification down to the cards that draw the board bound to `source`, and hands
 * back the given text unchanged when it can't be parsed, projected or usefully cut.
 */
import { a2uiPointerKey, dataPointerOf } from '../../contract/surface-spec'
import { subtreeOf } from '../../spec/edits/delete-node'
import { a2uiCardIds, projectA2uiSpecForViewer } from '../../spec/edits/project-for-viewer'
import { parseA2uiSpec } from '../../spec/parsing/parse-a2ui-spec'

/** The specification with the board's own cards alone, so that a read of another month doesn't read the whole page. */
export function leadershipMonthSpecBody(specBody: string, source: string): string {
  const parsed = parseA2uiSpec(jsonOf(specBody))
  if (!parsed.ok) return specBody
  const { spec } = parsed
  // The whole subtree is searched, so a card also counts when the board sits deeper inside it.
  const drawsBoard = (cardId: string) =>
    subtreeOf(spec, cardId)?.some(
      (node) => node.component === 'LeadershipBoard' && a2uiPointerKey(dataPointerOf(node) ?? '') === source,
    ) === true
  const cards = a2uiCardIds(spec)
  const others = new Set(cards.filter((id) => !drawsBoard(id)))
  // The cut needs both kinds of card: without others there is nothing to leave out.
  if (others.size === 0 || others.size === cards.length) return specBody
  const projected = projectA2uiSpecForViewer(spec, others)
  return projected ? JSON.stringify(projected) : specBody
}

function jsonOf(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}
