/*
 * Shows one picker with tabs for emoji, glyphs of the icon set and, if the owner passes `upload`,
 * a picture of one's own. The emoji picker supplies the frame, the search field and the emoji
 * grid; this code adds the tab header and decides what fills the active panel. Emoji, glyphs and
 * "no icon" leave through `onChoose`, while an uploaded picture's address goes to `upload.choose`.
 * The upload panel reports when it is busy, and that state locks the header until the upload ends.
 */
import { Ban } from 'lucide-react'
import { type ReactNode, useId, useRef, useState } from 'react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { SegmentedTabs } from '../../../renderer/shared/controls/segmented-tabs'
import { createEmojiPickerPanel, EmojiPicker } from '../emoji/emoji-picker'
import { PICKER_ITEM_ATTRIBUTE } from '../emoji/emoji-positions'
import { recordRecentEmoji } from '../emoji/recent-emoji'
import type { ElementRef } from '../overlays/place-anchored-panel'
import { ICON_PICKER_COPY } from './icon-picker-copy'
import { LeadingIconGlyph, searchIcons } from './icon-set'
import { type IconOwnerKind, IconUploadPanel } from './icon-upload-panel'
import { formatIconValue } from './icon-value'
import { makeIcon } from './make-icon'

/**
 * Made at module level, because a component created during a render would be a new type each time
 * and React would remount it.
 */
const BanIcon = makeIcon(Ban)

const TABS = [
  { id: 'emoji', label: ICON_PICKER_COPY.emojiTab },
  { id: 'icons', label: ICON_PICKER_COPY.iconsTab },
  { id: 'upload', label: ICON_PICKER_COPY.uploadTab },
]

/**
 * `kind` may be left out, and then counts as `task`. `ownerId` and `kind` go along with the
 * upload, while `choose` is called only once the upload has succeeded.
 */
export interface IconUploadTarget {
  readonly kind?: IconOwnerKind
  readonly ownerId: string
  /** Gets the stored picture's address, and answers whether it was saved as the icon. It must not fail. */
  readonly choose: (src: string) => boolean | Promise<boolean>
}

/**
 * The picker doesn't keep the chosen value. `hasIcon` only decides whether the "no icon" button
 * looks pressed, and closing after a choice is left to the owner.
 */
interface IconPickerProps {
  readonly anchorRef: ElementRef
  readonly hasIcon: boolean
  /** An emoji, a value of `formatIconValue`, or null for no icon. */
  readonly onChoose: (value: string | null) => void
  /** True after Escape, false after a press outside. */
  readonly onClose: (byKey: boolean) => void
  /** Adds the upload tab. */
  readonly upload?: IconUploadTarget
}

/** Picks the icon of a list or a task. Render it only while open, and load it with `import()`. */
export function IconPicker({ anchorRef, hasIcon, onChoose, onClose, upload }: IconPickerProps) {
  // The function itself is passed, so React calls it for the first render only. One panel then
  // serves this picker until it unmounts.
  const [panel] = useState(createEmojiPickerPanel)
  const [tab, setTab] = useState('emoji')
  const [isUploading, setIsUploading] = useState(false)
  const searchRef = useRef<HTMLInputElement>(null)
  // Tabs and panels refer to each other by DOM id. The prefix keeps those ids apart when two
  // pickers are on the page.
  const prefix = useId()
  const tabDomId = (id: string) => `${prefix}-tab-${id}`
  const panelDomId = (id: string) => `${prefix}-panel-${id}`
  // Without `upload` the tab is gone from the header and from the panels alike, since both are
  // built from this list.
  const tabs = TABS.filter(({ id }) => upload || id !== 'upload')

  function changeTab(id: string) {
    // Leaving the upload tab would unmount its panel, and that cancels the running upload.
    if (isUploading) return
    setTab(id)
    // Typing can go on at once after a change between emoji and icons. The upload tab is not
    // searchable, so the focus isn't sent to the field there.
    if (id !== 'upload') searchRef.current?.focus()
  }

  // Called for the active tab only. The emoji grid arrives ready-made from the emoji picker, while
  // the icon grid does its own search with the same query.
  function renderPanel(query: string, emojiGrid: ReactNode) {
    if (tab === 'emoji') return emojiGrid
    // The prefixed form lets a stored glyph name be told from an emoji or a picture's address:
    // `star` would be passed on as `icon:star`.
    if (tab === 'icons') return <IconGrid query={query} onPick={(name) => onChoose(formatIconValue(name))} />
    if (!upload) return null
    const { kind = 'task', ownerId, choose } = upload
    return <IconUploadPanel kind={kind} ownerId={ownerId} onUploaded={choose} onBusyChange={setIsUploading} />
  }

  // A disabled fieldset disables the buttons inside it, so "no icon" can't be chosen during an
  // upload either.
  const header = (
    <fieldset
      disabled={isUploading}
      className="flex shrink-0 items-center justify-between pt-2 pr-2 pl-3.5 inset-shadow-[0_-1px_var(--border)]"
    >
      <SegmentedTabs
        {...{ tabs, tabDomId, panelDomId }}
        activeId={tab}
        onChange={changeTab}
        ariaLabel={ICON_PICKER_COPY.tabsLabel}
        appearance="underline"
        size="compact"
        className="self-stretch"
      />
      <NoIconButton isPressed={!hasIcon} onPress={() => onChoose(null)} />
    </fieldset>
  )
  // Each tab keeps its panel element, hidden or not, so the ids have something to point to. Only
  // the active one gets content, which means that changing tabs unmounts what the former tab
  // showed.
  return (
    <EmojiPicker
      {...{ anchorRef, panel, header, searchRef }}
      ariaLabel={ICON_PICKER_COPY.label}
      searchable={tab !== 'upload'}
      searchLabel={tab === 'icons' ? ICON_PICKER_COPY.searchIcons : undefined}
      gridKey={tab}
      onPick={(char) => {
        // Only emoji are recorded as recent; glyphs, pictures and "no icon" take other paths. It
        // comes before `onChoose`, which may close the picker.
        recordRecentEmoji(char)
        onChoose(char)
      }}
      onCancel={() => onClose(true)}
      onDismiss={() => onClose(false)}
      renderGrid={(query, emojiGrid) =>
        tabs.map(({ id }) => (
          <div
            key={id}
            role="tabpanel"
            id={panelDomId(id)}
            aria-labelledby={tabDomId(id)}
            hidden={id !== tab}
            className="flex min-h-0 flex-col"
          >
            {id === tab && renderPanel(query, emojiGrid)}
          </div>
        ))
      }
    />
  )
}

/**
 * Pressed means that there is no icon now. Pressing it again still reports null.
 */
function NoIconButton({ isPressed, onPress }: { readonly isPressed: boolean; readonly onPress: () => void }) {
  return (
    <button
      type="button"
      aria-pressed={isPressed}
      onClick={onPress}
      className="mb-1.5 flex min-h-6 items-center gap-1 rounded-control px-2 text-secondary type-caption transition-colors duration-80 usable:hover:bg-hover unusable:opacity-50 chosen:bg-selected chosen:text-primary any-pointer-coarse:min-h-11"
    >
      <BanIcon size={12} />
      {ICON_PICKER_COPY.noIcon}
    </button>
  )
}

function IconGrid({ query, onPick }: { readonly query: string; readonly onPick: (name: string) => void }) {
  const names = searchIcons(query)
  // A status instead of an empty grid, so that screen readers hear that the search found nothing.
  if (names.length === 0) {
    return (
      <p role="status" className="px-3 py-6 text-center text-muted">
        {ICON_PICKER_COPY.noIconFound}
      </p>
    )
  }
  // The marker attribute on each button comes from the emoji picker's code for positions, so these
  // buttons carry the same mark as its items.
  return (
    <div className="grid max-h-80 grid-cols-8 justify-items-center gap-y-1 overflow-y-auto overscroll-contain p-2 any-pointer-coarse:grid-cols-6">
      {names.map((name) => (
        <IconButton
          key={name}
          label={ICON_PICKER_COPY.iconName(name)}
          {...{ [PICKER_ITEM_ATTRIBUTE]: '' }}
          onClick={() => onPick(name)}
        >
          <LeadingIconGlyph name={name} />
        </IconButton>
      ))}
    </div>
  )
}
