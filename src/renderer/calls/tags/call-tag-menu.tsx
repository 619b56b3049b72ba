/*
 * Shows a call's tag as a pill-shaped button that opens a popup with the workspace's tags, a
 * choice for no tag and, where `onManageTags` is given, an entry for managing them. `useCallTag`
 * supplies both the state to show and `choose`, so the pill, its label, the heading and the ticked
 * item all follow the same `shown` value. The popup is rendered only while `menu.open` holds.
 */
import { CallIcon } from '../../shared/icons/call-icon'
import { stopPropagationProps } from '../../shared/overlays/overlay-layer'
import { MenuItem, PopupMenu } from '../../shared/overlays/popup-menu'
import { usePopupMenu } from '../../shared/overlays/use-popup-menu'
import { CALL_TAG_COPY, callTagPillClass, TaggedByVemraMark } from './call-tag'
import { type CallTagState, isTaggedByVemra } from './call-tag-state'
import { type CallTagOptions, useCallTag } from './use-call-tag'

/** A call's tag as a chip, which opens the workspace's tags. */
export function CallTagMenu({ onManageTags, ...options }: CallTagOptions & { readonly onManageTags?: () => void }) {
  const { shown, choose } = useCallTag(options)
  // The null at the end is the "No tag" choice. An untagged call ticks it, because both sides of
  // the `checked` comparison are then undefined.
  const choices = [...options.tags, null]
  // Has to agree with the items rendered below: three tags give four choices at indexes 0 to 3,
  // and the manage item takes index 4, so the count is 5.
  const menu = usePopupMenu({ itemCount: choices.length + (onManageTags ? 1 : 0), align: 'left' })
  const headingId = `${menu.menuId}-heading`
  return (
    <div {...menu.rootProps} {...stopPropagationProps} className="flex min-w-0">
      <button
        type="button"
        aria-label={callTagChipLabel(shown)}
        {...menu.triggerProps}
        className={callTagPillClass(shown.tag)}
      >
        {isTaggedByVemra(shown) && <TaggedByVemraMark />}
        <span dir="auto" data-tip-cut className="truncate">
          {tagChipText(shown)}
        </span>
        <CallIcon name="chevronDown" className="size-3 shrink-0" />
      </button>
      {menu.open && (
        <PopupMenu menu={menu} label={CALL_TAG_COPY.menuLabel}>
          <p id={headingId} aria-hidden className="px-3.5 py-1.5 text-secondary type-label">
            {callTagMenuHeading(shown)}
          </p>
          <fieldset aria-labelledby={headingId} className="min-w-0">
            {choices.map((tag, index) => (
              <MenuItem
                key={tag?.id ?? 'none'}
                {...{ menu, index }}
                label={tag?.name ?? CALL_TAG_COPY.none}
                checked={tag?.id === shown.tag?.id}
                onSelect={() => choose(tag)}
              />
            ))}
          </fieldset>
          {onManageTags && (
            <MenuItem
              menu={menu}
              index={choices.length}
              ruleAbove
              label={CALL_TAG_COPY.manage}
              onSelect={onManageTags}
            />
          )}
        </PopupMenu>
      )}
    </div>
  )
}

const tagChipText = ({ tag }: CallTagState) => tag?.name ?? CALL_TAG_COPY.none

/**
 * Replaces the button's content as its accessible name, so it repeats the visible tag and adds the
 * source, which the icon leaves unnamed: "Change tag: Sales, set by Vemra".
 */
const callTagChipLabel = (state: CallTagState) =>
  `Change tag: ${tagChipText(state)}${isTaggedByVemra(state) ? ', set by Vemra' : ''}`

const callTagMenuHeading = (state: CallTagState) =>
  isTaggedByVemra(state) ? CALL_TAG_COPY.taggedByVemra : 'Tag this call'
