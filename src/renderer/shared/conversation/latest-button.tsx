import { ArrowDown } from 'lucide-react'
import { StripIcon } from '../icons/strip-icon'
import { CONVERSATION_COPY } from './conversation-copy'

/** Floats at the bottom centre of the nearest positioned ancestor: the frame around a conversation's scroller. */
export function LatestButton({ onClick }: { readonly onClick: () => void }) {
  return (
    <button
      type="button"
      aria-label={CONVERSATION_COPY.latestLabel}
      onClick={({ currentTarget }) => {
        // The button is about to unmount, so the focus moves to the conversation.
        currentTarget.parentElement?.querySelector<HTMLElement>('[role="log"]')?.focus({ preventScroll: true })
        onClick()
      }}
      className="absolute bottom-3 left-1/2 flex min-h-7 -translate-x-1/2 select-none items-center gap-1 rounded-full border border-border bg-elevated ps-2 pe-3 type-caption text-secondary shadow-float hover:text-primary any-pointer-coarse:min-h-11"
    >
      <StripIcon icon={ArrowDown} size={14} />
      {CONVERSATION_COPY.latest}
    </button>
  )
}
