/*
 * Draws the slash commands as a listbox, in a classic card or in the redesigned surface, while the
 * editor stays the element that owns the menu. The selection hook supplies the selected index and
 * gets the pick keys together with the same `onSelect` that the rows call. Hovering a row moves
 * that same selection, so mouse and keyboard share one active row. Its id is passed on to the
 * owner's ARIA attributes.
 */
import { Fragment, type Ref, useId, useReducer } from 'react'
import { cx } from '../../../renderer/shared/cx'
import {
  CloseMenuRow,
  SLASH_COMMANDS_LABEL,
  SlashMenuRedesignSurface,
} from '../suggestions/slash-menu-redesign-surface'
import { SuggestionMenuOption, SuggestionMenuSectionHeader } from '../suggestions/suggestion-menu-option'
import type { SuggestionKeyHandle, SuggestionRow } from '../suggestions/suggestion-row'
import { useMenuOwnerAria } from '../suggestions/use-menu-owner-aria'
import { useSuggestionMenuSelection } from '../suggestions/use-suggestion-menu-selection'

const SLASH_MENU_COPY = { noMatch: 'No matching commands.', basicBlocks: 'Basic blocks' }
const PICK_KEYS = ['Enter', 'Tab']
const CLASSIC_CARD = 'overflow-y-auto overscroll-contain rounded-menu border border-border bg-elevated shadow-float'

type Props = {
  ref?: Ref<SuggestionKeyHandle>
  items: readonly SuggestionRow[]
  redesign?: boolean
  maxHeight?: number
  /** The editor's element. */
  owner?: HTMLElement
  /**
   * The index counts in `items` as given. The list below never reorders or drops rows, so a row's
   * own position can be passed straight back.
   */
  onSelect: (index: number) => void
  onClose?: () => void
}

export function SlashMenuPopoverImpl({ ref, items, redesign = false, maxHeight, owner, onSelect, onClose }: Props) {
  const baseId = useId()
  // Goes up each time the redesigned surface reports that it is ready, which renders again and
  // hands the ARIA hook a changed value. The classic card leaves it at 0.
  const [panelMounts, countMount] = useReducer((count: number) => count + 1, 0)
  const { selectedIndex, highlight } = useSuggestionMenuSelection({
    items,
    onSelect,
    handleRef: ref,
    selectKeys: PICK_KEYS,
  })

  const listboxId = `${baseId}-list`
  // Both the rows and `activeDescendant` take their ids from here, so they agree as long as each
  // key is unique among the items.
  const optionId = ({ key }: SuggestionRow) => `${baseId}-${key}`
  const active = items[selectedIndex]
  const isEmpty = items.length === 0
  // With no rows there is no listbox in the page, so the menu counts as closed here even though
  // the "no match" text is showing.
  useMenuOwnerAria(owner, {
    open: !isEmpty,
    controls: listboxId,
    activeDescendant: active && optionId(active),
    panelMounts,
  })

  // In the redesign, "Basic blocks" comes before the spread, so a row with a section of its own
  // keeps it. The classic list leaves such rows without a header.
  const list = isEmpty ? (
    <p role="status" className="px-2.5 py-2 text-muted">
      {SLASH_MENU_COPY.noMatch}
    </p>
  ) : (
    <SlashMenuCommandList
      {...{ selectedIndex, redesign, listboxId, optionId, onSelect }}
      items={redesign ? items.map((item) => ({ section: SLASH_MENU_COPY.basicBlocks, ...item })) : items}
      onHover={highlight}
    />
  )

  if (redesign) {
    // Changes when rows come, go or change places, but not when only the selection moves.
    const remeasureKey = items.map(({ key }) => key).join('|')
    return (
      <SlashMenuRedesignSurface {...{ remeasureKey, maxHeight, onClose }} onReady={countMount}>
        {list}
      </SlashMenuRedesignSurface>
    )
  }
  return (
    <div className={cx(CLASSIC_CARD, isEmpty ? 'min-w-55' : 'min-w-65')}>
      {list}
      {onClose && !isEmpty && <CloseMenuRow redesign={false} onClose={onClose} />}
    </div>
  )
}

type ListProps = {
  items: readonly SuggestionRow[]
  selectedIndex: number
  redesign: boolean
  listboxId: string
  optionId: (item: SuggestionRow) => string
  onSelect: (index: number) => void
  onHover: (index: number) => void
}

/**
 * A header appears where the section differs from the row before, so rows of one section must be
 * adjacent or the header repeats. The first row has no predecessor: it gets its header without a
 * divider.
 */
function SlashMenuCommandList({ items, selectedIndex, redesign, listboxId, optionId, onSelect, onHover }: ListProps) {
  return (
    <div role="listbox" id={listboxId} aria-label={SLASH_COMMANDS_LABEL}>
      {items.map((item, index) => (
        <Fragment key={item.key}>
          {item.section && item.section !== items[index - 1]?.section && (
            <SuggestionMenuSectionHeader label={item.section} divider={index > 0} />
          )}
          <SuggestionMenuOption
            id={optionId(item)}
            item={item}
            position={index}
            isActive={index === selectedIndex}
            redesign={redesign}
            onPick={() => onSelect(index)}
            onHover={() => onHover(index)}
          />
        </Fragment>
      ))}
    </div>
  )
}
