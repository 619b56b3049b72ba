/*
 * Shows sections of rows as one popover menu that is worked by the editor's keys. All rows are
 * flattened into `options`, and a single index into that list marks the active row for keys and
 * mouse alike. The ids made here let the editor's element point at the list boxes and the active
 * row. Once no section has rows or a note, the menu draws nothing and reports that from an effect.
 */
import { Fragment, type Ref, useEffect, useEffectEvent, useId, useMemo, useReducer } from 'react'
import { SlashMenuRedesignSurface } from './slash-menu-redesign-surface'
import { SuggestionMenuOption, SuggestionMenuSectionHeader } from './suggestion-menu-option'
import type { SuggestionKeyHandle, SuggestionRow } from './suggestion-row'
import { useMenuOwnerAria } from './use-menu-owner-aria'
import { useSuggestionMenuSelection } from './use-suggestion-menu-selection'

export type SuggestionSection = {
  readonly id: string
  readonly label: string
  readonly items: readonly SuggestionRow[]
  /** Shown under the title, such as that the rows are still loading. */
  readonly note?: string
}

type Props = {
  /**
   * Keep the array the same while nothing changes: a new one makes the selection be carried over
   * or reset.
   */
  sections: readonly SuggestionSection[]
  ariaLabel: string
  testId?: string
  handleRef: Ref<SuggestionKeyHandle>
  /** The editor's element. */
  owner?: HTMLElement
  maxHeight?: number
  selectKeys?: readonly string[]
  /** While it stays the same, rows that arrive don't move the selection off the row that the writer chose. */
  listKey?: string
  onPick: (row: SuggestionRow) => void
  onClose: () => void
  /** Called instead of `onClose` when nothing is left to show. */
  onEmpty?: () => void
}

/** A menu of titled sections, whose rows the keys move through as one list. */
export function SuggestionSectionMenu(props: Props) {
  const { sections, ariaLabel, testId, handleRef, owner, maxHeight, selectKeys, listKey, onPick, onClose } = props
  const baseId = useId()
  // Only the change of the number matters: it makes `useMenuOwnerAria` look up the ids again once
  // the panel is ready.
  const [panelMounts, countMount] = useReducer((count: number) => count + 1, 0)
  const shown = sections.filter(({ items, note }) => items.length > 0 || note)
  // The memo is needed: with a new list at each render the selection hook would set its state each
  // time, and rendering would never settle.
  const options = useMemo(
    () =>
      sections.flatMap(({ id, items }) => items.map((row) => ({ row, section: id, id: `${baseId}-${id}-${row.key}` }))),
    [sections, baseId],
  )
  const listIdOf = (section: SuggestionSection) => `${baseId}-list-${section.id}`

  const { selectedIndex, highlight } = useSuggestionMenuSelection({
    items: options,
    handleRef,
    selectKeys,
    listKey,
    arrowsWhenEmpty: 'editor',
    // The key alone, without the section, so a chosen row is found again even if it has moved to
    // another section.
    keyOf: ({ row }) => row.key,
    needsChoice: ({ row }) => row.pickOnlyWhenChosen === true,
    onSelect: (index) => options[index] && onPick(options[index].row),
  })

  const isEmpty = shown.length === 0
  // An effect event calls the newest callback without being a dependency, so a new `onClose`
  // doesn't run the effect again. Two empty renders in a row report once.
  const onEmpty = useEffectEvent(props.onEmpty ?? onClose)
  useEffect(() => {
    if (isEmpty) onEmpty()
  }, [isEmpty])

  // A section with only a note has no list box, but its id is listed too; `useMenuOwnerAria`
  // leaves out ids that aren't on the page.
  const controls = shown.map(listIdOf).join(' ')
  useMenuOwnerAria(owner, { open: !isEmpty, controls, activeDescendant: options[selectedIndex]?.id, panelMounts })

  if (isEmpty) return null
  // A loading `People` section followed by two dates gives `People:Loading…|Date:today,tomorrow`.
  // New rows or another note place the menu again, a changed title alone doesn't.
  const remeasureKey = shown.map(({ id, note, items }) => `${id}:${note ?? ''}${items.map(({ key }) => key)}`).join('|')
  return (
    <SlashMenuRedesignSurface
      {...{ ariaLabel, testId, maxHeight, remeasureKey, onClose }}
      closeRow={false}
      onReady={countMount}
    >
      {shown.map((section, at) => (
        <Fragment key={section.id}>
          <SuggestionMenuSectionHeader label={section.label} divider={at > 0} />
          {section.note && (
            <p role="status" className="px-2.5 py-1.5 text-muted">
              {section.note}
            </p>
          )}
          {section.items.length > 0 && (
            <div role="listbox" id={listIdOf(section)} aria-label={section.label}>
              {options.map(
                (option, index) =>
                  option.section === section.id && (
                    <SuggestionMenuOption
                      key={option.id}
                      id={option.id}
                      item={option.row}
                      position={index}
                      isActive={index === selectedIndex}
                      redesign
                      onPick={() => onPick(option.row)}
                      onHover={() => highlight(index)}
                    />
                  ),
              )}
            </div>
          )}
        </Fragment>
      ))}
    </SlashMenuRedesignSurface>
  )
}
