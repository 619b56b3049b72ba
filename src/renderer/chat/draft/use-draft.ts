import { createContext, useCallback, useContext, useMemo, useState } from 'react'
import type { AnswerTool } from '../../../bridge/answers/ask-row'
import type { StagedCard } from '../../../bridge/chat/chat-tool-card'
import type { ProposalStatus } from '../../../bridge/chat/proposal-action'
import { foldPieces } from '../../shared/conversation/fold-pieces'
import { withEntry } from '../../shared/reads/create-snapshot'
import type { OpenChat } from '../store/open-chat'

/** How the proposals in the log reach the draft panel. */
export type DraftPanelRecord = {
  /** The action id of the proposal in the panel. */
  readonly shown: string | null
  readonly open: boolean
  /** What the panel last read of each action. */
  readonly statuses: ReadonlyMap<string, ProposalStatus>
  readonly show: (actionId: string) => void
  readonly report: (actionId: string, status: ProposalStatus) => void
}

export type Draft = ReturnType<typeof useDraft>

/** Null in a floating window, where every proposal is a whole card. */
export const DraftPanelProvider = createContext<DraftPanelRecord | null>(null)
export const useDraftPanel = () => useContext(DraftPanelProvider)

/**
 * The panel shows the proposal that the person picked, or else the newest. That waits while the pointer or the focus is
 * in the panel: a press must not hit what nobody has read. Once closed, the panel stays closed.
 */
export function useDraft({ saved, turns }: Pick<OpenChat, 'saved' | 'turns'>) {
  const [picked, setPicked] = useState<string | null>(null)
  const [held, setHeld] = useState<string | null>(null)
  const [isOpen, setOpen] = useState(true)
  const [statuses, setStatuses] = useState<DraftPanelRecord['statuses']>(new Map())
  const [actions] = useState(() => ({
    show(actionId: string) {
      setPicked(actionId)
      setOpen(true)
    },
    report: (actionId: string, status: ProposalStatus) => setStatuses((known) => withEntry(known, actionId, status)),
    close: () => setOpen(false),
  }))

  // Apart, so that neither a keystroke nor a streamed piece walks the saved rows.
  const savedCards = useMemo(
    () =>
      saved?.status === 'ready'
        ? saved.rows.flatMap((row) => (row.kind === 'answer' ? stagedCards(row.tools) : []))
        : [],
    [saved],
  )
  const liveCards = useMemo(() => turns.flatMap(({ pieces }) => stagedCards(foldPieces(pieces).tools)), [turns])
  const cards = [...savedCards, ...liveCards]
  const cardOf = (id: string | null) => cards.findLast(({ actionId }) => actionId === id)
  const proposal = cardOf(picked) ?? cardOf(held) ?? cards.at(-1) ?? null

  const shown = proposal?.actionId ?? null
  const open = isOpen && shown !== null
  const panel = useMemo(
    (): DraftPanelRecord => ({ shown, open, statuses, show: actions.show, report: actions.report }),
    [shown, open, statuses, actions],
  )
  const setInUse = useCallback((inUse: boolean) => setHeld(inUse ? shown : null), [shown])
  function reopen() {
    setHeld(null) // Nobody was in the panel while it was closed.
    setOpen(true)
  }
  return { panel, proposal, isPicked: shown === picked, setInUse, close: actions.close, reopen }
}

function stagedCards(tools: readonly AnswerTool[]): StagedCard[] {
  return tools.flatMap(({ card }) => (card?.type === 'proposal' && card.state === 'staged' ? card : []))
}
