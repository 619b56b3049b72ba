/*
 * Renders the closed form of the ask box: a full-width button dressed as a composer, which calls
 * `onOpen` wherever it is clicked. The arrow at its end is decoration and hidden from assistive
 * technology, so there is one control to reach, not two.
 */
import { ArrowUpIcon, ChatIcon } from '../../shared/conversation/conversation-icons'
import { ASK_BAR_COPY } from './ask-copy'

/** One button that looks like the composer it opens. */
export function AskBar({ hidden, onOpen }: { readonly hidden: boolean; readonly onOpen: () => void }) {
  return (
    <button
      type="button"
      hidden={hidden}
      onClick={onOpen}
      className="mt-2 flex min-h-11 w-full shrink-0 select-none items-center gap-2 rounded-menu border border-border bg-surface ps-3 pe-2 text-start text-secondary transition-colors duration-80 hover:border-edge hover:text-primary"
    >
      <ChatIcon />
      <span className="flex-1">{ASK_BAR_COPY.label}</span>
      <span aria-hidden className="grid size-7 shrink-0 place-items-center rounded-control bg-selected">
        <ArrowUpIcon />
      </span>
    </button>
  )
}
