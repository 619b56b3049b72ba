/*
 * Supplies a chip that opens a small panel, and two menus built on it: one picks files, the other
 * toggles followers. The chip holds the open state and hands its content a `close` function. The
 * file menu uses it before the file dialog opens; the followers menu ignores it, so several people
 * can be toggled in one go. Neither menu keeps the choice: files and user ids go to the caller
 * through callbacks, and the followers come back as a prop.
 */
import { Bell, Check, Paperclip, Plus } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { FilterChip } from '../../../../renderer/shared/controls/chips'
import { cx } from '../../../../renderer/shared/cx'
import { FileInput } from '../../../../renderer/shared/fields/file-input'
import { SearchField } from '../../../../renderer/shared/fields/search-field'
import { StripIcon } from '../../../../renderer/shared/icons/strip-icon'
import { MENU_ROW_LOOK } from '../../../../renderer/shared/overlays/overlay-look'
import { matches, searchKey } from '../../../../renderer/shared/search-text'
import { PickerPopover } from './picker-popover'

const ROW_CLASS = cx(MENU_ROW_LOOK, 'min-h-9 items-center gap-2')
const INITIAL_CLASS =
  'grid size-6 shrink-0 place-items-center rounded-full bg-subtle font-semibold text-secondary type-caption'

type PickerChipProps = {
  /**
   * The visible text. Where it differs from `name`, the button is announced with both: 3 followers
   * read as "Followers: 3".
   */
  readonly label: string
  /** The name of the button and its panel. */
  readonly name: string
  readonly icon: ReactNode
  /** It has a value. */
  readonly isSet?: boolean
  readonly width: string
  /**
   * Called while the panel is open, with the function that closes it and returns the focus.
   */
  readonly children: (close: () => void) => ReactNode
}

/** A button that opens a panel. */
export function PickerChip({ label, name, icon, isSet = false, width, children }: PickerChipProps) {
  const buttonRef = useRef<HTMLButtonElement>(null)
  const [isOpen, setOpen] = useState(false)
  // For content that closes its own panel. The focus moves to the chip first, since unmounting the
  // focused element would drop the focus to the page body. The popover's `onClose` below just
  // clears the state.
  function close() {
    buttonRef.current?.focus()
    setOpen(false)
  }
  return (
    <>
      <FilterChip
        ref={buttonRef}
        aria-label={label === name ? undefined : `${name}: ${label}`}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className={cx(isSet && 'text-primary')}
      >
        {icon}
        {label}
      </FilterChip>
      {isOpen && (
        <PickerPopover anchorRef={buttonRef} label={name} onClose={() => setOpen(false)} width={width}>
          {children(close)}
        </PickerPopover>
      )}
    </>
  )
}

/** Hands over the files of one choice together. */
export function PaperclipMenu({ onPickFile }: { readonly onPickFile: (files: readonly File[]) => void }) {
  const inputRef = useRef<HTMLInputElement>(null)
  return (
    <>
      <PickerChip label="Attach" name="Attach" icon={<StripIcon icon={Paperclip} />} width="w-65">
        {(close) => (
          <button
            type="button"
            onClick={() => {
              // The file input is clicked in the same handler, because browsers open a file dialog
              // in answer to a user's action. An empty choice is dropped further down, so
              // `onPickFile` gets at least one file.
              close()
              inputRef.current?.click()
            }}
            className={ROW_CLASS}
          >
            Upload file
          </button>
        )}
      </PickerChip>
      {/* Outside the panel, which closes before the files come. */}
      <FileInput ref={inputRef} hidden multiple onFiles={(files) => files.length > 0 && onPickFile(files)} />
    </>
  )
}

type FollowersMenuProps = {
  readonly followers: readonly string[]
  readonly members: readonly { readonly userId: string; readonly displayName: string }[]
  readonly currentUserId: string
  /**
   * Gets the id of the pressed row, followed or not. The caller works out whether that adds or
   * removes it.
   */
  readonly onToggleFollower: (userId: string) => void
}

/**
 * Shows the current user first, whatever the search says, then the members whose names match. The
 * pressed state and the icon derive from `followers`, so a press shows once the caller passes a
 * changed list.
 */
export function FollowersMenu({ followers, members, currentUserId, onToggleFollower }: FollowersMenuProps) {
  const [search, setSearch] = useState('')
  const wanted = searchKey(search)
  // The current user has a row of their own and would otherwise be listed twice. The text for an
  // empty Space tests this list before the search narrows it, so a search without a match doesn't
  // bring it up.
  const others = members.filter(({ userId }) => userId !== currentUserId)
  // Builds one row for either kind of person. The initial is worked out by the caller: " ana"
  // gives "A", and a blank name falls back to "·".
  const row = (userId: string, name: string, initial: string) => {
    const follows = followers.includes(userId)
    return (
      <button
        key={userId}
        type="button"
        aria-pressed={follows}
        onClick={() => onToggleFollower(userId)}
        className={ROW_CLASS}
      >
        <span aria-hidden className={INITIAL_CLASS}>
          {initial}
        </span>
        <span dir="auto" data-tip-cut className="min-w-0 grow truncate text-left">
          {name}
        </span>
        <StripIcon icon={follows ? Check : Plus} size={14} className={cx('shrink-0', follows && 'text-accent')} />
      </button>
    )
  }
  return (
    <PickerChip
      label={String(followers.length)}
      name="Followers"
      icon={<StripIcon icon={Bell} />}
      isSet={followers.length > 0}
      width="w-75"
    >
      {() => (
        <div className="grid gap-1">
          <SearchField label="Search members" placeholder="Search members" value={search} onChange={setSearch} />
          <div className="max-h-65 overflow-y-auto overscroll-contain">
            {row(currentUserId, 'You', '·')}
            {others
              .filter(({ displayName }) => matches(wanted, displayName))
              .map(({ userId, displayName }) => row(userId, displayName, displayName.trim()[0]?.toUpperCase() ?? '·'))}
            {others.length === 0 && <p className="px-3 py-2 text-muted">No other members in this Space yet.</p>}
          </div>
        </div>
      )}
    </PickerChip>
  )
}
