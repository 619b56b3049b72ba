/*
 * Gallery section that shows the emoji picker and the icon picker in use, and the emoji picker in
 * the two states that are hard to catch: still loading and failed to load. The working pickers
 * share one picked value and one open state, so at most one of them is shown. The other two get
 * panels whose loaders never succeed.
 */
import { useRef, useState } from 'react'
import { Specimen } from '../../../renderer/shared/gallery/specimen'
import { lazyComponent } from '../../../renderer/shared/layout/lazy-component'
import { FoundationButton } from '../controls/foundation-button'
import { createEmojiPickerPanel, type EmojiPanel, EmojiPicker } from '../emoji/emoji-picker'
import { recordRecentEmoji } from '../emoji/recent-emoji'
import { IconPicker } from './icon-picker'

const LIST_ID = '00000000-0000-4000-8000-000000000001'
/**
 * A promise that never settles holds the picker in its loading state for as long as it is open.
 */
const NEVER_LOADS: EmojiPanel = lazyComponent(() => new Promise(() => {}))
/**
 * The rejected promise is made inside the loader, so it doesn't exist before the loader is called.
 */
const FAILS_TO_LOAD: EmojiPanel = lazyComponent(() => Promise.reject(new Error('The gallery shows a failed load')))

export const TITLE = 'Kit pickers'

export function Section() {
  return (
    <>
      <Pickers />
      <Specimen title="The emoji grid while it loads, and when it fails to">
        <UnloadedPicker label="Still loading" panel={NEVER_LOADS} />
        <UnloadedPicker label="Failed to load" panel={FAILS_TO_LOAD} />
      </Specimen>
    </>
  )
}

function Pickers() {
  // Kept here rather than in the popover, so the emoji picker gets the same panel each time it
  // opens. The icon picker makes its own at each mount.
  const [panel] = useState(createEmojiPickerPanel)
  // A button's click sets this to null if either picker is open, so it closes the other one
  // instead of switching to its own.
  const [open, setOpen] = useState<'emoji' | 'icon' | null>(null)
  const [value, setValue] = useState<string | null>(null)
  const emojiRef = useRef<HTMLButtonElement>(null)
  const iconRef = useRef<HTMLButtonElement>(null)
  const close = () => setOpen(null)
  // Serves both as `onChoose`, where the answer is ignored, and as the upload's `choose`, where
  // `true` says that the picture was saved. A `false` there would bring up the failure message.
  const choose = (chosen: string | null) => {
    setValue(chosen)
    close()
    return true
  }
  return (
    <Specimen title="The emoji picker alone, and the icon picker with its upload tab">
      <FoundationButton ref={emojiRef} aria-expanded={open === 'emoji'} onClick={() => setOpen(open ? null : 'emoji')}>
        Pick an emoji
      </FoundationButton>
      <FoundationButton ref={iconRef} aria-expanded={open === 'icon'} onClick={() => setOpen(open ? null : 'icon')}>
        Pick an icon
      </FoundationButton>
      <output aria-label="Picked">{value}</output>
      {open === 'emoji' && (
        <EmojiPicker
          anchorRef={emojiRef}
          panel={panel}
          onPick={(char) => {
            // The emoji picker leaves recording to its owner. `IconPicker` does this itself, so
            // its handler below only has to choose.
            recordRecentEmoji(char)
            choose(char)
          }}
          onCancel={close}
          onDismiss={close}
        />
      )}
      {open === 'icon' && (
        <IconPicker
          anchorRef={iconRef}
          hasIcon={value !== null}
          onChoose={choose}
          onClose={close}
          upload={{ kind: 'list', ownerId: LIST_ID, choose }}
        />
      )}
    </Specimen>
  )
}

/**
 * Each one has its own open state, so both can be compared side by side. `close` also serves as
 * `onPick` and ignores the emoji.
 */
function UnloadedPicker({ label, panel }: { label: string; panel: EmojiPanel }) {
  const anchorRef = useRef<HTMLButtonElement>(null)
  const [open, setOpen] = useState(false)
  const close = () => setOpen(false)
  return (
    <>
      <FoundationButton ref={anchorRef} aria-expanded={open} onClick={() => setOpen(!open)}>
        {label}
      </FoundationButton>
      {open && <EmojiPicker searchable {...{ anchorRef, panel }} onPick={close} onCancel={close} onDismiss={close} />}
    </>
  )
}
