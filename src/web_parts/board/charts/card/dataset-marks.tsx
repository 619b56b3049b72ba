/*
 * Draws two marks for data in a board: a button whose tooltip lists the notices of a dataset, and
 * a cell that shows a short text and opens the full one in a popover. The two share no state. The
 * cell's open state drives its tooltip, its button and its popover together.
 */
import { Info, Maximize2 } from 'lucide-react'
import { type KeyboardEvent, useRef, useState } from 'react'
import { cx } from '../../../../renderer/shared/cx'
import { Popover } from '../../../kit/overlays/anchored-popover'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { type DatasetNotice, datasetNoticesText } from '../../data/datasets/tabular-dataset'

const DATASET_NOTICES_LABEL = 'About this data'
const OPEN_FULL_TEXT_LABEL = 'Open full text'

/** Lists what a dataset says about itself, such as the rows that it leaves out. */
export function DatasetNoticesMark({ notices }: { readonly notices: readonly DatasetNotice[] }) {
  // Without notices there is no button, and no margin is left behind.
  if (notices.length === 0) return null
  return (
    <div className="mt-1.5 flex">
      <Tooltip label={datasetNoticesText(notices)} tapToOpen>
        <button
          type="button"
          aria-label={DATASET_NOTICES_LABEL}
          className="grid size-6 place-items-center rounded-tick text-secondary hover:bg-hover pointer-coarse:size-11"
          onPointerUp={({ pointerType, currentTarget }) => {
            // Not every browser focuses a button when it is tapped, so a touch sets the focus
            // here. Other pointers keep the browser's own behaviour.
            if (pointerType === 'touch') currentTarget.focus()
          }}
        >
          <Info aria-hidden size={16} strokeWidth={1.5} />
        </button>
      </Tooltip>
    </div>
  )
}

interface DatasetFullNoteCellProps {
  /** Names the popover. */
  readonly label: string
  readonly shortText: string
  readonly fullText: string
  /** Limits the lines of the short text. */
  readonly clampClassName?: string
}

/** A table's cell that opens its long text. */
export function DatasetFullNoteCell({
  label,
  shortText,
  fullText,
  clampClassName = 'line-clamp-1',
}: DatasetFullNoteCellProps) {
  // The popover is anchored to this button.
  const buttonRef = useRef<HTMLButtonElement>(null)
  // Takes the focus once the popover is ready, so that the arrow keys scroll a long text at once.
  const textRef = useRef<HTMLDivElement>(null)
  const [isOpen, setOpen] = useState(false)
  const toggle = () => setOpen((wasOpen) => !wasOpen)

  /** The table takes the click that a browser sends when the key is released, so the key itself opens. */
  function onKey(event: KeyboardEvent) {
    // Other keys, such as Tab, keep their usual effect.
    if (event.key !== 'Enter' && event.key !== ' ') return
    // Browsers turn Enter into a click on keydown and Space into one on keyup, so both events are
    // cancelled. Otherwise one press could toggle twice and close what it had just opened.
    event.preventDefault()
    // Toggles on the first keydown alone. A key that is held down repeats, and would make the
    // popover flicker.
    if (event.type === 'keydown' && !event.repeat) toggle()
  }

  return (
    <>
      <Tooltip label={OPEN_FULL_TEXT_LABEL} disabled={isOpen} describesTrigger={false}>
        <button
          ref={buttonRef}
          type="button"
          aria-label={`${OPEN_FULL_TEXT_LABEL}: ${shortText}`}
          aria-haspopup="dialog"
          aria-expanded={isOpen}
          className="flex w-full min-w-0 items-center gap-1.5 rounded-tick text-left pointer-coarse:min-h-11 pointer-coarse:min-w-11"
          onClick={toggle}
          onKeyDown={onKey}
          onKeyUp={onKey}
        >
          <span className={cx('min-w-0 grow wrap-anywhere', clampClassName)}>{shortText}</span>
          <Maximize2 aria-hidden size={14} strokeWidth={1.5} className="shrink-0 text-secondary" />
        </button>
      </Tooltip>
      <Popover
        anchorRef={buttonRef}
        open={isOpen}
        ariaLabel={label}
        className="w-80 max-w-[calc(100vw-1rem)]"
        onClose={() => setOpen(false)}
        onReady={() => textRef.current?.focus()}
      >
        <div
          ref={textRef}
          // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys scroll it.
          tabIndex={0}
          className="max-h-80 overflow-y-auto wrap-anywhere whitespace-pre-wrap rounded-tick p-1 type-body"
        >
          {fullText}
        </div>
      </Popover>
    </>
  )
}
