/*
 * Draws the frame of the redesigned menu: a popover with a scrolling body and, if wanted, a close
 * row that stays below it. The popover hangs from an invisible span, so whoever moves the
 * surrounding container moves the menu's anchor. Height limit, placement key and callbacks are
 * only passed through; the rows come in as children.
 */
import { type ReactNode, useRef } from 'react'
import { cx } from '../../../renderer/shared/cx'
import { Popover } from '../../kit/overlays/anchored-popover'
import { SLASH_MENU_REDESIGN_MAX_HEIGHT_PX } from './menu-position'
import { rowClassName } from './suggestion-menu-option'

export const SLASH_COMMANDS_LABEL = 'Commands'
const SLASH_COMMAND_MENU_TEST_ID = 'slash-command-menu'
const CLOSE_ROW_COPY = { label: 'Close menu', hint: 'esc' }

type Props = {
  /** The menu is placed again whenever it changes. */
  remeasureKey: string
  /**
   * In pixels. Without it the limit is `SLASH_MENU_REDESIGN_MAX_HEIGHT_PX`, 400.
   */
  maxHeight?: number
  ariaLabel?: string
  testId?: string
  /**
   * On unless set to false, but the row is also left out when there is no `onClose`.
   */
  closeRow?: boolean
  onClose?: () => void
  onReady?: () => void
  children: ReactNode
}

/** A popover that hangs from the container which the menu's renderer puts at the caret. */
export function SlashMenuRedesignSurface(props: Props) {
  const { remeasureKey, maxHeight = SLASH_MENU_REDESIGN_MAX_HEIGHT_PX, closeRow = true, onClose, children } = props
  // The span is as tall as its container, which `placeAnchor` makes as tall as the caret, so the
  // popover is anchored to the whole line and not to a point.
  const anchorRef = useRef<HTMLSpanElement>(null)
  return (
    <>
      <span ref={anchorRef} aria-hidden className="pointer-events-none block h-full w-px" />
      <Popover
        open
        anchorRef={anchorRef}
        ariaLabel={props.ariaLabel ?? SLASH_COMMANDS_LABEL}
        testId={props.testId ?? SLASH_COMMAND_MENU_TEST_ID}
        maxHeight={maxHeight}
        placementNonce={remeasureKey}
        onClose={() => onClose?.()}
        onReady={props.onReady}
        className="flex w-80 flex-col p-0!"
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: a press between the rows must not take the focus. */}
        <div className="flex min-h-0 flex-col" onMouseDown={(event) => event.preventDefault()}>
          <div className="min-h-0 overflow-y-auto overscroll-contain p-1">{children}</div>
          {onClose && closeRow && <CloseMenuRow redesign onClose={onClose} />}
        </div>
      </Popover>
    </>
  )
}

/**
 * Closes on the press, with whichever mouse button, and stays out of the Tab order. The key in the
 * hint is text only: nothing here listens for it.
 */
export function CloseMenuRow({ redesign, onClose }: { redesign: boolean; onClose: () => void }) {
  return (
    <div className={cx('border-border border-t', redesign && 'p-1')}>
      <button
        type="button"
        tabIndex={-1}
        onMouseDown={(event) => {
          event.preventDefault() // The editor keeps the focus.
          onClose()
        }}
        className={cx(rowClassName({ redesign, isPath: false, isActive: false }), 'text-secondary hover:bg-hover')}
      >
        <span className="grow">{CLOSE_ROW_COPY.label}</span>
        <span aria-hidden className="font-mono text-xs">
          {CLOSE_ROW_COPY.hint}
        </span>
      </button>
    </div>
  )
}
