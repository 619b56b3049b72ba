/*
 * Small pieces that several parts of the panel share. They keep no state and leave it to the
 * caller what a press does.
 */
import { X } from 'lucide-react'
import { CLIP_PANEL_COPY } from '../../../bridge/clips/clip-panel-copy'
import { cx } from '../../shared/cx'
import { NOTCH_DISMISS_BUTTON } from '../../shared/notch/notch-buttons'
import { NotchError } from '../../shared/notch/notch-pieces'

/** A source's button or a window's tile. */
export function choiceClass(isChosen: boolean): string {
  // The border is there in both cases, only transparent when not chosen, so a choice doesn't shift
  // the text by the border's width.
  return cx(
    'rounded-menu border text-left transition-colors duration-150',
    isChosen ? 'border-notch-text bg-notch-button' : 'border-transparent bg-notch-button/45 hover:bg-notch-button/75',
  )
}

/**
 * The icon is hidden from screen readers, so the label is the button's only name.
 */
export function CloseButton({ onClick }: { onClick: () => void }) {
  return (
    <button
      type="button"
      aria-label={CLIP_PANEL_COPY.close}
      onClick={onClick}
      className={cx(NOTCH_DISMISS_BUTTON, '-m-1 self-start')}
    >
      <X aria-hidden size={16} />
    </button>
  )
}

/**
 * The message stays until the caller stops rendering it; a press on the button only calls
 * `onRetry`.
 */
export function ListFailed({ message, onRetry }: { message: string; onRetry: () => void }) {
  return (
    <div className="flex items-center justify-between gap-3">
      <NotchError>{message}</NotchError>
      <button type="button" onClick={onRetry} className="min-h-6 shrink-0 rounded-tick underline type-caption">
        {CLIP_PANEL_COPY.tryAgain}
      </button>
    </div>
  )
}
