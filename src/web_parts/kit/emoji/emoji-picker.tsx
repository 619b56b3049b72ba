import {
  type KeyboardEvent as ReactKeyboardEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useRef,
  useState,
} from 'react'
import { cx } from '../../../renderer/shared/cx'
import { SearchField } from '../../../renderer/shared/fields/search-field'
import { ErrorBoundary } from '../../../renderer/shared/layout/error-boundary'
import { type LazyComponent, lazyComponent } from '../../../renderer/shared/layout/lazy-component'
import { FLOATING_LOOK } from '../../../renderer/shared/overlays/overlay-look'
import { useLatest } from '../../../renderer/shared/use-latest'
import { captureException } from '../../runtime/failures/create-logger'
import { FoundationButton } from '../controls/foundation-button'
import { AnchoredPopover, type PopoverCloseReason } from '../overlays/anchored-popover'
import type { ElementRef } from '../overlays/place-anchored-panel'
import { EMOJI_PICKER_COPY } from './emoji-picker-copy'
import type { EmojiPickerPanelProps } from './emoji-picker-panel'
import { EMOJI_POSITION_ATTRIBUTE, PICKER_ITEM_ATTRIBUTE } from './emoji-positions'

const STATUS_FRAME = 'flex h-80 min-h-0 flex-col items-center justify-center gap-3 text-muted'

/** It is a function: keep it in state with `useState(createEmojiPickerPanel)` and `setPanel(() => panel)`. */
export type EmojiPanel = LazyComponent<EmojiPickerPanelProps>

/** The grid and its table, fetched when first rendered. Make one and hold on to it. */
export function createEmojiPickerPanel(): EmojiPanel {
  return lazyComponent(async () => (await import('./emoji-picker-panel')).EmojiPickerPanel)
}

interface EmojiPickerProps {
  readonly anchorRef: ElementRef
  /** Taken once, when the picker mounts. */
  readonly panel: EmojiPanel
  /** "Try again" made a new panel. Give that one to the next picker. */
  readonly onPanelReplaced?: (panel: EmojiPanel) => void
  readonly onPick: (char: string) => void
  /** Escape, unless it cleared the search. */
  readonly onCancel: () => void
  /** A press outside the picker. */
  readonly onDismiss: (reason: PopoverCloseReason) => void
  readonly ariaLabel?: string
  readonly header?: ReactNode
  /** Without a search box, the grid takes the focus. */
  readonly searchable?: boolean
  readonly searchLabel?: string
  readonly searchRef?: RefObject<HTMLInputElement | null>
  /** Renders something around the grid, or in its place. */
  readonly renderGrid?: (query: string, emojiGrid: ReactNode) => ReactNode
  /** A change places the popover again. */
  readonly gridKey?: string
}

/** A popover of emoji. Render it only while open. */
export function EmojiPicker(props: EmojiPickerProps) {
  const { searchable = false, renderGrid, gridKey = '' } = props
  const [query, setQuery] = useState('')
  const [Panel, setPanel] = useState(() => props.panel)
  const gridAreaRef = useRef<HTMLDivElement>(null)
  const ownSearchRef = useRef<HTMLInputElement>(null)
  const searchRef = props.searchRef ?? ownSearchRef
  /** Enter was pressed before the emoji were there. */
  const isPickWaiting = useRef(false)
  const firstItem = () =>
    gridAreaRef.current?.querySelector<HTMLElement>(`[${EMOJI_POSITION_ATTRIBUTE}], [${PICKER_ITEM_ATTRIBUTE}]`)

  function onEscape({ target }: KeyboardEvent) {
    if (query && target === searchRef.current) setQuery('')
    else props.onCancel()
  }

  function onSearchKeyDown(event: ReactKeyboardEvent) {
    isPickWaiting.current = false
    if (event.nativeEvent.isComposing || (event.key !== 'Enter' && event.key !== 'ArrowDown')) return
    const first = firstItem()
    isPickWaiting.current = !first && event.key === 'Enter'
    if (!first) return
    event.preventDefault()
    if (event.key === 'Enter') first.click()
    else first.focus()
  }

  function loadAgain(forgetFailure: () => void) {
    const fresh = createEmojiPickerPanel()
    setPanel(() => fresh)
    props.onPanelReplaced?.(fresh)
    forgetFailure()
    searchRef.current?.focus()
  }

  const loading = (
    <Loading
      onEnd={() => {
        // It also ends when the person goes to another grid, whose items weren't meant.
        const emoji = gridAreaRef.current?.querySelector<HTMLElement>(`[${EMOJI_POSITION_ATTRIBUTE}]`)
        if (isPickWaiting.current) emoji?.click()
        isPickWaiting.current = false
      }}
    />
  )
  const emojiGrid = (
    <ErrorBoundary
      onError={(error) => captureException(error, { tags: { surface: 'editor.emoji-picker' } })}
      fallback={(retry) => <LoadFailed onRetry={() => loadAgain(retry)} />}
    >
      <Panel query={query} onPick={props.onPick} focusOnMount={!searchable} fallback={loading} />
    </ErrorBoundary>
  )
  return (
    <AnchoredPopover
      open
      anchorRef={props.anchorRef}
      ariaLabel={props.ariaLabel ?? EMOJI_PICKER_COPY.label}
      placementNonce={`${gridKey}|${query.trim()}`}
      onReady={() => searchRef.current?.focus()}
      onEscape={onEscape}
      onClose={props.onDismiss}
      className={cx(FLOATING_LOOK, 'flex w-80 flex-col any-pointer-coarse:w-84')}
    >
      {props.header}
      {searchable && (
        <SearchField
          ref={searchRef}
          type="text"
          name="emoji-search"
          label={props.searchLabel ?? EMOJI_PICKER_COPY.searchLabel}
          placeholder={EMOJI_PICKER_COPY.searchPlaceholder}
          autoCapitalize="off"
          spellCheck={false}
          value={query}
          onChange={setQuery}
          onKeyDown={onSearchKeyDown}
          className="mx-2 mt-2 mb-0.5"
        />
      )}
      <div ref={gridAreaRef} className="flex min-h-0 flex-col">
        {renderGrid ? renderGrid(query, emojiGrid) : emojiGrid}
      </div>
    </AnchoredPopover>
  )
}

function Loading({ onEnd }: { readonly onEnd: () => void }) {
  const latest = useLatest(onEnd)
  useEffect(() => () => latest.current(), [latest])
  return (
    <p role="status" className={STATUS_FRAME}>
      {EMOJI_PICKER_COPY.loading}
    </p>
  )
}

function LoadFailed({ onRetry }: { readonly onRetry: () => void }) {
  return (
    <div role="status" className={STATUS_FRAME}>
      {EMOJI_PICKER_COPY.loadFailed}
      <FoundationButton autoFocus size="sm" onClick={onRetry}>
        {EMOJI_PICKER_COPY.retry}
      </FoundationButton>
    </div>
  )
}
