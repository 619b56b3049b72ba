import { type KeyboardEvent, type ReactNode, useEffect, useId, useLayoutEffect, useRef, useState } from 'react'
import { cx } from '../../shared/cx'
import { nextRovingIndex } from '../../shared/focus/next-roving-index'
import { scrollToOption } from '../../shared/layout/scroll-to-option'
import { matches, searchKey } from '../../shared/search-text'
import { TaskIcon } from '../common/task-icon'
import { PickerNote } from './picker-card'

export type PickerOption = {
  /** Unique in the whole list. */
  readonly key: string
  /** What is searched and spoken. */
  readonly text: string
  /** What is shown. The text, when left out. */
  readonly content?: ReactNode
  /** It is the current value. */
  readonly selected?: boolean
}
export type PickerGroup = { readonly label: string | null; readonly options: readonly PickerOption[] }

type PickerListProps = {
  readonly label: string
  readonly groups: readonly PickerGroup[]
  readonly onPick: (key: string) => void
  /** The name of the search box. Without it there is none. */
  readonly searchLabel?: string
  readonly noMatch?: string
  /** Several options can be selected. */
  readonly multiple?: boolean
}

/** An option of a list whose focus stays in a box above it. `data-active` marks the one that Enter picks. */
export const OPTION_CLASS =
  'mx-1 flex min-h-8 scroll-mt-16 scroll-mb-1 items-center gap-2 rounded-control px-2.5 py-1 any-pointer-coarse:min-h-11 data-[active=true]:bg-selected data-[active=true]:[--muted:var(--secondary)] data-[active=true]:[--pill-ground:var(--surface)] unusable:cursor-not-allowed unusable:text-muted'

/** A search box at the top of a card, which stays there while the card scrolls. */
export const SEARCH_ROW_CLASS = 'sticky top-0 z-10 flex items-center gap-2 border-border border-b bg-elevated px-3.5'
export const SEARCH_INPUT_CLASS = 'min-h-10 min-w-0 grow outline-hidden placeholder:text-muted'

const LIST_KEYS = new Set(['ArrowDown', 'ArrowUp', 'Home', 'End'])

/** The options of a picker card. It reports a pick, and leaves the closing to its caller. */
export function PickerList({ label, groups, onPick, searchLabel, noMatch, multiple }: PickerListProps) {
  const listId = useId()
  const searchRef = useRef<HTMLInputElement>(null)
  const listRef = useRef<HTMLDivElement>(null)
  const [search, setSearch] = useState('')
  const shown = shownGroups(groups, search)
  const options = shown.flatMap((group) => group.options)
  // By key, so that options which arrive later, such as the agents, can't slip under the person's Enter.
  const [activeKey, setActiveKey] = useState<string | null>(null)
  const startOption = search === '' ? options.find(({ selected }) => selected) : undefined
  const active = options.find(({ key }) => key === activeKey) ?? startOption ?? options[0]
  const optionId = ({ key }: PickerOption) => `${listId}-${encodeURIComponent(key)}`
  const activeId = active && optionId(active)

  useLayoutEffect(() => {
    const first = searchRef.current ?? listRef.current
    first?.focus({ preventScroll: true })
  }, [])
  useScrollToActive(activeId)

  function pick({ key }: PickerOption) {
    setActiveKey(key)
    onPick(key)
  }
  function onKeyDown(event: KeyboardEvent) {
    if (event.defaultPrevented || event.nativeEvent.isComposing) return
    if (event.key !== 'Enter' && !LIST_KEYS.has(event.key)) return
    event.preventDefault()
    if (!active) return
    if (event.key === 'Enter') return pick(active)
    const next = options[nextRovingIndex(event.key, options.indexOf(active), options.length) ?? 0]
    setActiveKey(next?.key ?? null)
  }
  const keyboard = { 'aria-activedescendant': activeId, onKeyDown }

  const row = (option: PickerOption) => (
    // biome-ignore lint/a11y/useFocusableInteractive lint/a11y/useKeyWithClickEvents: the box or the list has the keys.
    <div
      key={option.key}
      id={optionId(option)}
      role="option"
      aria-label={option.text}
      aria-selected={option.selected ?? false}
      data-active={option === active}
      onPointerMove={() => setActiveKey(option.key)}
      onMouseDown={(event) => event.preventDefault()} // The focus stays where the keys work.
      onClick={() => pick(option)}
      className={OPTION_CLASS}
    >
      <span className="flex min-w-0 grow items-center gap-2">{option.content ?? <CutText>{option.text}</CutText>}</span>
      {option.selected && <TaskIcon name="check" className="size-4 text-accent" />}
    </div>
  )

  return (
    <>
      {searchLabel && (
        <label className={SEARCH_ROW_CLASS}>
          <TaskIcon name="search" className="size-4 text-secondary" />
          <input
            ref={searchRef}
            role="combobox"
            aria-expanded
            aria-controls={listId}
            aria-label={searchLabel}
            placeholder={searchLabel}
            autoComplete="off"
            spellCheck={false}
            value={search}
            onChange={({ target }) => {
              setSearch(target.value)
              setActiveKey(null)
            }}
            {...keyboard}
            className={SEARCH_INPUT_CLASS}
          />
        </label>
      )}
      <div
        ref={listRef}
        id={listId}
        role="listbox"
        aria-label={label}
        aria-multiselectable={multiple}
        {...(!searchLabel && { tabIndex: 0, ...keyboard })}
        className="divide-y divide-border outline-hidden"
      >
        {shown.map((group) => (
          <Group key={group.options[0]?.key} label={group.label}>
            {group.options.map(row)}
          </Group>
        ))}
      </div>
      {options.length === 0 && noMatch && <PickerNote role="status">{noMatch}</PickerNote>}
    </>
  )
}

/** One line that ends in an ellipsis, with the whole text as its tooltip. */
export function CutText({ className, children }: { className?: string; children: ReactNode }) {
  return (
    <span dir="auto" data-tip-cut className={cx('truncate text-left', className)}>
      {children}
    </span>
  )
}

export function useScrollToActive(activeId: string | undefined) {
  useEffect(() => {
    if (activeId) scrollToOption(document.getElementById(activeId))
  }, [activeId])
}

function Group({ label, children }: { label: string | null; children: ReactNode }) {
  const headingId = useId()
  if (label === null) return <div className="py-1">{children}</div>
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a list box.
    <div role="group" aria-labelledby={headingId} className="py-1">
      <div id={headingId} dir="auto" className="truncate px-3.5 pt-1.5 pb-1 text-left text-muted type-label">
        {label}
      </div>
      {children}
    </div>
  )
}

/** A group's label counts as part of each option, so typing a folder's name finds its lists. */
function shownGroups(groups: readonly PickerGroup[], search: string): PickerGroup[] {
  const wanted = searchKey(search)
  return groups
    .map(({ label, options }) => ({
      label,
      options: options.filter(({ text }) => matches(wanted, `${label ?? ''} ${text}`)),
    }))
    .filter(({ options }) => options.length > 0)
}
