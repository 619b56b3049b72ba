/*
 * Shows an emoji picker beside a space's row and hands the outcome to the caller: a character from
 * the grid, or null from the header button. Choosing doesn't call `onClose`, which is wired to
 * cancel and dismiss alone, so a caller that wants the picker gone after a choice has to unmount
 * it from `onChoose`.
 */
import { useState } from 'react'
import { createEmojiPickerPanel, EmojiPicker } from '../../kit/emoji/emoji-picker'
import { recordRecentEmoji } from '../../kit/emoji/recent-emoji'
import { ICON_PICKER_COPY } from '../../kit/icons/icon-picker-copy'
import type { ElementRef } from '../../kit/overlays/place-anchored-panel'
import { WebPartRoot } from '../../kit/web-part-root'

type SpaceIconPickerProps = {
  /** The space's row. */
  readonly anchorRef: ElementRef
  readonly hasEmoji: boolean
  /** Null for the first letter of its name. */
  readonly onChoose: (emoji: string | null) => void
  readonly onClose: () => void
}

/** Picks the emoji of a space. Render it only while open. */
export function WebSpaceIcon(props: SpaceIconPickerProps) {
  return (
    <WebPartRoot className="contents">
      <SpaceIconPicker {...props} />
    </WebPartRoot>
  )
}

function SpaceIconPicker({ anchorRef, hasEmoji, onChoose, onClose }: SpaceIconPickerProps) {
  // The creator is passed uncalled, so React runs it for the mount and not on later renders.
  // `onPanelReplaced` wraps the new panel in a function because a setter would call a panel that
  // is itself a function.
  const [panel, setPanel] = useState(createEmojiPickerPanel)
  const header = (
    <div className="flex justify-end px-2 pt-2">
      <button
        type="button"
        aria-pressed={!hasEmoji}
        data-tip={ICON_PICKER_COPY.firstLetter}
        onClick={() => onChoose(null)}
        className="min-h-6 rounded-control px-2 text-secondary type-caption hover:bg-hover chosen:bg-selected chosen:text-primary any-pointer-coarse:min-h-11"
      >
        {ICON_PICKER_COPY.noIcon}
      </button>
    </div>
  )
  return (
    <EmojiPicker
      anchorRef={anchorRef}
      ariaLabel={ICON_PICKER_COPY.label}
      panel={panel}
      onPanelReplaced={(fresh) => setPanel(() => fresh)}
      header={header}
      searchable
      onPick={(char) => {
        // Recorded here and not in `onChoose`, so going back to the letter leaves the recent emoji
        // as they were.
        recordRecentEmoji(char)
        onChoose(char)
      }}
      onCancel={onClose}
      onDismiss={onClose}
    />
  )
}
