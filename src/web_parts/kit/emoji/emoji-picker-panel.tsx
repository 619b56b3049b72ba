/*
 * Shows emoji as sections of buttons: the recent ones and the categories, or a single section of
 * search results. The panel chooses the sections; the grid draws them and handles the events that
 * bubble up from the buttons. The tab stop lives in a ref and in the DOM, while the index of the
 * section scrolled to is state, since the category bar shows it. An arrow key only moves the
 * focus, and the focus event that follows moves the tab stop, whatever caused it.
 */
import { Apple, Car, Clock, Flag, Heart, Leaf, Lightbulb, type LucideIcon, Smile, Trophy } from 'lucide-react'
import {
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  memo,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import { IconButton } from '../../../renderer/shared/controls/icon-button'
import { cx } from '../../../renderer/shared/cx'
import { ICON_SIZE, ICON_STROKE_WIDTH } from '../icons/make-icon'
import { EMOJI_PICKER_COPY } from './emoji-picker-copy'
import {
  EMOJI_GRID_COARSE_COLUMNS,
  EMOJI_GRID_COLUMNS,
  EMOJI_POSITION_ATTRIBUTE,
  EMOJI_SECTION_ATTRIBUTE,
  emojiPositionKey,
  emojiPositionOf,
  focusActiveEmoji,
  focusEmojiAt,
  nextEmojiPosition,
} from './emoji-positions'
import { buildEmojiSearchSections, buildEmojiSections, type EmojiSection } from './emoji-sections'
import { readRecentEmoji } from './recent-emoji'

/**
 * Keyed by section id. The search results need no icon, because the category bar is hidden during
 * a search.
 */
const SECTION_ICONS: Readonly<Record<string, LucideIcon>> = {
  recent: Clock,
  people: Smile,
  nature: Leaf,
  food: Apple,
  activity: Trophy,
  travel: Car,
  objects: Lightbulb,
  symbols: Heart,
  flags: Flag,
}

export interface EmojiPickerPanelProps {
  readonly onPick: (char: string) => void
  readonly query?: string
  readonly focusOnMount?: boolean
}

/** The grid of all emoji, or of those found. Load it with `createEmojiPickerPanel`: it brings the whole table. */
export function EmojiPickerPanel({ onPick, query = '', focusOnMount = true }: EmojiPickerPanelProps) {
  // Read once, on mount, so that the recent section doesn't shift under the pointer when a pick is
  // recorded while the panel is open.
  const [recent] = useState(readRecentEmoji)
  const term = query.trim()
  // Spaces alone count as no search. The memo keeps the section objects the same between renders,
  // which the memoised section views depend on.
  const sections = useMemo(() => (term ? buildEmojiSearchSections(term) : buildEmojiSections(recent)), [term, recent])
  if (sections.every(({ emoji }) => emoji.length === 0)) {
    return (
      <p role="status" className="px-3 py-6 text-center text-muted">
        {EMOJI_PICKER_COPY.noResults}
      </p>
    )
  }
  // The key mounts a new grid for each term, so that the scroll position, the current index and
  // the tab stop start afresh. A grid that was kept could hold a tab stop on a button that is
  // gone.
  return <EmojiGrid key={term} isSearch={term !== ''} {...{ sections, onPick, focusOnMount }} />
}

interface EmojiGridProps {
  readonly sections: readonly EmojiSection[]
  readonly isSearch: boolean
  readonly focusOnMount: boolean
  readonly onPick: (char: string) => void
}

/** Handles the events of its nearly 2,000 buttons, and moves the tab stop in the DOM, so that a key renders nothing. */
function EmojiGrid({ sections, isSearch, focusOnMount, onPick }: EmojiGridProps) {
  const scrollerRef = useRef<HTMLDivElement>(null)
  const tabStopRef = useRef<HTMLElement | null>(null)
  const [currentIndex, setCurrentIndex] = useState(0)
  // The scroller's children are the sections in order, empty ones included, so an index here is
  // also an index into `sections`.
  const sectionElements = () =>
    [...(scrollerRef.current?.children ?? [])].filter((child) => child instanceof HTMLElement)

  useLayoutEffect(() => {
    // React renders each button with tabindex -1, and the first one found gets 0 here. With no
    // recent emoji that is the first of the next section. A tab stop that is already set stays
    // when the effect runs again.
    tabStopRef.current ??= scrollerRef.current?.querySelector('button') ?? null
    tabStopRef.current?.setAttribute('tabindex', '0')
    // Must come after the tabindex is set, because `focusActiveEmoji` looks for the button with
    // tabindex 0.
    if (focusOnMount) focusActiveEmoji(scrollerRef.current)
  }, [focusOnMount])

  function moveTabStop(button: HTMLElement) {
    if (!emojiPositionOf(button)) return
    // The old stop is cleared before the new one is set. When both are the same button it ends at
    // 0; in the other order the grid would be left without a tab stop.
    tabStopRef.current?.setAttribute('tabindex', '-1')
    button.setAttribute('tabindex', '0')
    tabStopRef.current = button
  }

  function onKeyDown(event: KeyboardEvent) {
    const at = tabStopRef.current && emojiPositionOf(tabStopRef.current)
    if (!at || !event.key.startsWith('Arrow')) return
    // Also done at either end of the grid, where no emoji follows, so that an arrow key never
    // scrolls the grid by itself.
    event.preventDefault()
    // Has to agree with the columns that `GRID` draws, or up and down would land in the wrong
    // column. It is asked at each key press, so a change of pointer counts at once.
    const columns = window.matchMedia?.('(any-pointer: coarse)').matches
      ? EMOJI_GRID_COARSE_COLUMNS
      : EMOJI_GRID_COLUMNS
    const lengths = sections.map(({ emoji }) => emoji.length)
    const next = nextEmojiPosition(lengths, at, event.key, columns)
    // Focusing is enough: the scroller's `onFocus` then calls `moveTabStop`. At either end `next`
    // is null and the focus stays where it is.
    if (next) focusEmojiAt(sectionElements()[next.section] ?? null, emojiPositionKey(next.section, next.index))
  }

  function onClick({ target }: MouseEvent) {
    // The button's value is the emoji. A press in the gap between buttons finds no button and
    // picks nothing. A click made by code, as for Enter in the search box, arrives here too.
    const char = target instanceof Element && target.closest('button')?.value
    if (char) onPick(char)
  }

  function onScroll() {
    const scrollTop = scrollerRef.current?.scrollTop ?? 0
    // The scroller is positioned, so `offsetTop` counts from its content's top. The extra pixel
    // allows for fractional scrolling: with sections at 0, 300 and 900 and a scroll position of
    // 299.5, 300 is within 300.5 and the second section is current.
    setCurrentIndex(sectionElements().findLastIndex(({ offsetTop }) => offsetTop <= scrollTop + 1))
  }

  function showSection(index: number) {
    const section = sectionElements()[index]
    if (!section || !scrollerRef.current) return
    // The focus goes first, because the browser may scroll to reveal the button. Setting
    // `scrollTop` afterwards decides the final place, with the heading at the top. An empty
    // section has nothing to focus but is still scrolled to.
    focusEmojiAt(section, emojiPositionKey(index, 0))
    scrollerRef.current.scrollTop = section.offsetTop
    setCurrentIndex(index)
  }

  return (
    <div className={cx('flex min-h-0 flex-col', isSearch ? 'max-h-80' : 'h-80')}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it handles the events of its buttons. */}
      <div
        ref={scrollerRef}
        onFocus={({ target }) => moveTabStop(target)}
        {...{ onKeyDown, onClick, onScroll }}
        className="relative min-h-0 grow overflow-y-auto overscroll-contain px-2 pb-2"
      >
        {sections.map((section, index) => (
          <EmojiPickerSectionView key={section.id} section={section} sectionIndex={index} hidesHeading={isSearch} />
        ))}
      </div>
      {!isSearch && <EmojiPickerCategoryBar sections={sections} currentIndex={currentIndex} onChoose={showSection} />}
    </div>
  )
}

interface SectionViewProps {
  readonly section: EmojiSection
  readonly sectionIndex: number
  readonly hidesHeading: boolean
}

// A section out of sight isn't laid out. Its height is given, so that the scroll positions are exact all the same.
const GRID =
  'grid h-[calc(var(--rows)*2.25rem)] grid-cols-8 justify-items-center [content-visibility:auto] any-pointer-coarse:h-[calc(var(--coarse-rows)*2.75rem)] any-pointer-coarse:grid-cols-7'

/**
 * Memoised because each change of the current index renders the grid again, while the props of its
 * sections stay the same.
 */
const EmojiPickerSectionView = memo(function EmojiPickerSectionView({
  section,
  sectionIndex,
  hidesHeading,
}: SectionViewProps) {
  const headingId = `emoji-picker-section-${section.id}`
  // Both counts are given, and CSS uses the one for the pointer at hand. For 15 emoji that is 2
  // rows of 8 or 3 rows of 7. The row heights in `GRID` have to go with the buttons' sizes, or the
  // reserved height is wrong.
  const rows: CSSProperties & Record<`--${string}`, number> = {
    '--rows': Math.ceil(section.emoji.length / EMOJI_GRID_COLUMNS),
    '--coarse-rows': Math.ceil(section.emoji.length / EMOJI_GRID_COARSE_COLUMNS),
  }
  return (
    <section aria-labelledby={headingId} {...{ [EMOJI_SECTION_ATTRIBUTE]: section.id }} className="pt-2">
      <h2 id={headingId} className={hidesHeading ? 'sr-only' : 'px-1.5 pb-1 text-muted type-label'}>
        {section.label}
      </h2>
      {section.emoji.length === 0 && (
        <p className="px-1.5 py-1 text-muted type-caption">{EMOJI_PICKER_COPY.recentEmpty}</p>
      )}
      <div style={rows} className={GRID}>
        {section.emoji.map(({ char, name }, index) => (
          <button
            key={char}
            type="button"
            value={char}
            tabIndex={-1}
            aria-label={name}
            data-tip={name}
            {...{ [EMOJI_POSITION_ATTRIBUTE]: emojiPositionKey(sectionIndex, index) }}
            className="size-9 overflow-clip rounded-control text-xl leading-none hover:bg-hover focus-visible:-outline-offset-2 any-pointer-coarse:size-11"
          >
            {char}
          </button>
        ))}
      </div>
    </section>
  )
})

interface CategoryBarProps {
  readonly sections: readonly EmojiSection[]
  readonly currentIndex: number
  readonly onChoose: (index: number) => void
}

function EmojiPickerCategoryBar({ sections, currentIndex, onChoose }: CategoryBarProps) {
  return (
    <fieldset
      aria-label={EMOJI_PICKER_COPY.categoriesLabel}
      className="flex min-w-0 shrink-0 justify-between overflow-x-auto border-border border-t px-2 py-1"
    >
      {sections.map(({ id, label }, index) => {
        // A section id without an icon still gets its labelled button, only with nothing drawn in
        // it.
        const Glyph = SECTION_ICONS[id]
        return (
          <IconButton
            key={id}
            label={label}
            aria-current={index === currentIndex || undefined}
            onClick={() => onChoose(index)}
            className="aria-[current]:bg-selected aria-[current]:text-primary"
          >
            {Glyph && <Glyph size={ICON_SIZE.toolbar} strokeWidth={ICON_STROKE_WIDTH} />}
          </IconButton>
        )
      })}
    </fieldset>
  )
}
