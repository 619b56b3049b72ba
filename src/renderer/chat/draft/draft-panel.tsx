/*
 * Shows a chat's current proposal in a panel next to the conversation, and lets the person close
 * and reopen it. `DraftLayout` takes the state from `draft` and mounts the panel only while it is
 * open and there is a proposal. The panel reports through `setInUse` whether the pointer or the
 * focus is inside it. Closing and reopening each change the state first and then move the focus to
 * the button that appears in place of the pressed one.
 */
import { memo, type ReactNode, useEffect, useRef } from 'react'
import type { StagedCard } from '../../../bridge/chat/chat-tool-card'
import { CloseButton } from '../../shared/controls/close-button'
import { IconButton } from '../../shared/controls/icon-button'
import { useJustReplaced } from '../../shared/controls/use-just-replaced'
import { AgentFace } from '../../shared/faces/agent-face'
import type { Face } from '../../shared/faces/face-of'
import { CardLookProvider } from '../cards/proposals/proposal-frame'
import { ProposalLive } from '../cards/proposals/proposal-live'
import { CHAT_COPY } from '../chat-copy'
import { ChatIcon } from '../faces/chat-icon'
import { type Draft, DraftPanelProvider } from './use-draft'

type LayoutProps = {
  /** Null for a conversation without a panel. */
  readonly draft: Draft | null
  readonly face: Face
  readonly children: ReactNode
}

/** Puts the panel beside the log and the composer. Where the page is too narrow for that, it stands above them. */
export function DraftLayout({ draft, face, children }: LayoutProps) {
  // Without a draft the children get no wrapper and no panel context.
  if (!draft) return children
  const { panel, proposal, isPicked, setInUse, close } = draft
  return (
    <DraftPanelProvider value={panel}>
      <div className="@container min-h-0 flex-1">
        <div className="flex h-full @max-xl:flex-col-reverse">
          <div className="@container/log flex min-h-0 min-w-0 flex-1 flex-col">{children}</div>
          {panel.open && proposal && <DraftPanel {...{ proposal, isPicked, face, setInUse }} onClose={close} />}
        </div>
      </div>
    </DraftPanelProvider>
  )
}

type Props = {
  readonly proposal: StagedCard
  /** Whoever opens a proposal can work on it at once. */
  readonly isPicked: boolean
  readonly face: Face
  readonly setInUse: (inUse: boolean) => void
  readonly onClose: () => void
}

/**
 * The conversation renders again with each change of its chat. `memo` spares the panel that work
 * as long as its props keep their identity, so an inline callback passed here would undo it.
 */
const DraftPanel = memo(function DraftPanel({ proposal, isPicked, face, setInUse, onClose }: Props) {
  const ref = useUse(setInUse)
  // While this is true, the body below is inert unless the person picked the proposal, so clicks
  // and keys don't reach a proposal that has just taken another's place.
  const isNew = useJustReplaced(proposal.actionId)
  function close() {
    // Has to come before the focus moves: the button that reopens the panel is rendered only once
    // the panel is closed.
    onClose()
    focusOnceShown('[data-show-draft]')
  }
  return (
    <section
      ref={ref}
      aria-label={CHAT_COPY.draft}
      className="flex shrink-0 flex-col border-border @max-xl:h-1/2 @max-xl:border-b @xl:w-2/5 @xl:min-w-80 @xl:max-w-120 @xl:border-s"
    >
      <div data-draft-head className="flex h-11 shrink-0 items-center gap-2 ps-4 pe-3">
        <AgentFace face={face} size={16} />
        <p data-tip-cut className="grow truncate text-secondary type-caption">
          {CHAT_COPY.draft} · {proposal.label}
        </p>
        <CloseButton label={CHAT_COPY.closeDraft} onClose={close} />
      </div>
      <div
        key={proposal.actionId}
        inert={isNew && !isPicked}
        // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard scrolls it, also once the buttons are gone.
        tabIndex={0}
        className="relative min-h-0 flex-1 overflow-y-auto overscroll-contain px-4 pt-1 pb-4 -outline-offset-2 [scrollbar-gutter:stable]"
      >
        <CardLookProvider value="panel">
          <ProposalLive card={proposal} />
        </CardLookProvider>
      </div>
    </section>
  )
})

/** Follows the pointer and the focus into the panel. */
function useUse(setInUse: (inUse: boolean) => void) {
  const ref = useRef<HTMLElement>(null)
  useEffect(() => {
    const panel = ref.current
    if (!panel) return
    // Either one is enough. When the pointer leaves while a button inside has the focus, the panel
    // is still in use.
    const tell = () => setInUse(panel.matches(':hover') || panel.contains(document.activeElement))
    const events = ['pointerenter', 'pointerleave', 'focusin', 'focusout'] as const
    // Waits for the event to finish. During `focusout` the next element doesn't have the focus
    // yet, so moving between two buttons in the panel would look like leaving it.
    const listener = () => setTimeout(tell)
    for (const event of events) panel.addEventListener(event, listener)
    // Removes the same `listener` that was added. A new function here would leave the old one
    // attached.
    return () => {
      for (const event of events) panel.removeEventListener(event, listener)
    }
  }, [setInUse])
  return ref
}

/** For the chat's header, while the panel is closed. */
export function ShowDraftButton({ draft }: { readonly draft: Draft }) {
  function reopen() {
    draft.reopen()
    focusOnceShown('[data-draft-head] button')
  }
  // The button exists only while the panel is closed. Without a proposal it stays visible, but is
  // disabled with a reason.
  if (draft.panel.open) return null
  return (
    <IconButton
      data-show-draft
      label={CHAT_COPY.showDraft}
      disabledReason={draft.proposal ? null : CHAT_COPY.noDraft}
      onClick={reopen}
    >
      <ChatIcon name="panel" />
    </IconButton>
  )
}

/** The buttons that close and reopen the panel replace each other. */
function focusOnceShown(selector: string) {
  // The target isn't in the page yet when the click is handled, so the search waits for the next
  // frame. If nothing matches by then, the focus isn't moved.
  requestAnimationFrame(() => document.querySelector<HTMLElement>(selector)?.focus())
}
