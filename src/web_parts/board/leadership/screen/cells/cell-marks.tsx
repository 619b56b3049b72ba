/*
 * Draws the small marks beside a board cell that tell where its value comes from and let it be
 * settled. CellMarks picks one case in a fixed order: a conflict, an untouched value, a stale
 * change, then an ordinary change. Without an editor the marks only inform, and with one they
 * carry buttons that call its keep or reset for the cell's target. The stale prompt holds just its
 * open state, while the marks and conflicts come from outside.
 */
import { History, Pencil, RotateCcw, TriangleAlert } from 'lucide-react'
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import { cx } from '../../../../../renderer/shared/cx'
import { makeIcon } from '../../../../kit/icons/make-icon'
import { Popover } from '../../../../kit/overlays/anchored-popover'
import { Tooltip } from '../../../../kit/overlays/tooltip'
import type { BoardEditor } from '../../editing/board-editor'
import type { OverrideTarget } from '../../overrides/leadership-override'
import type { BoardCellMark } from '../../view/leadership-board-view'
import { ChoiceButtons } from './choice-buttons'
import { promptFor } from './find-cells'
import { CHANGED_LABEL, changedTip, STALE_CHIP_LABEL, staleChangeLine, staleSourceLine } from './mark-texts'
import { CellSourceMark, type SourceKind } from './source-marks'

export const CONFLICT_CHIP_LABEL = 'Changed by somebody else'
const RESET_LABEL = 'Reset to the source’s value'
const STALE_PROMPT_TITLE = 'Which value should stand?'
const KEEP_LABEL = 'Keep the change'
const USE_SOURCE_LABEL = 'Use the source’s value'

const ChangedIcon = makeIcon(Pencil)
const ResetIcon = makeIcon(RotateCcw)
const StaleIcon = makeIcon(History)
export const ConflictIcon = makeIcon(TriangleAlert)

/**
 * Shared by the marks that only inform and the chips that are buttons, so both take the same room
 * in a cell. Only the buttons get the hover and chosen looks.
 */
const CHIP_CLASS = 'touch-target grid size-5 shrink-0 place-items-center rounded-tick'
const CHIP_BUTTON_CLASS = cx(CHIP_CLASS, 'hover:bg-hover chosen:bg-selected')

type CellMarksProps = {
  readonly source: SourceKind
  readonly mark: BoardCellMark | undefined
  readonly target: OverrideTarget
  readonly editor: BoardEditor | null
  /**
   * Runs after a reset or a choice in the stale prompt. The conflict chip doesn't call it, as it
   * only moves the focus.
   */
  readonly afterChoice?: () => void
}

/** Says where a cell's value comes from, or who changed it. */
export function CellMarks({ source, mark, target, editor, afterChoice }: CellMarksProps) {
  // Comes before the mark is looked at, so a cell in conflict shows neither its reset button nor
  // its stale prompt until the conflict is gone.
  if (editor?.conflictAt(target)) return <ConflictChip target={target} />
  if (!mark) return <CellSourceMark source={source} />
  if (mark.state === 'stale') {
    // Keeping or resetting needs the editor, so a reader gets both values as a tooltip instead of
    // the prompt.
    if (!editor) return <StaleNote mark={mark} />
    return (
      <StalePrompt
        mark={mark}
        onKeep={() => editor.keep(target)}
        onUseSource={() => editor.reset(target)}
        afterChoice={afterChoice}
      />
    )
  }
  if (!editor) return <ChangedMark mark={mark} />
  const reset = () => {
    editor.reset(target)
    afterChoice?.()
  }
  return (
    <>
      <ChangedMark mark={mark} />
      <ResetButton onReset={reset} />
    </>
  )
}

/** Leads to the prompt that asks whose value should stand. */
export function ConflictChip({ target }: { readonly target: OverrideTarget }) {
  // The prompt is drawn elsewhere and is looked up at the click, starting from the clicked button.
  // If there is no prompt, or it holds no button, the click does nothing.
  return (
    <button
      type="button"
      aria-label={CONFLICT_CHIP_LABEL}
      data-tip={CONFLICT_CHIP_LABEL}
      onClick={({ currentTarget }) => promptFor(target, currentTarget)?.querySelector('button')?.focus()}
      className={cx(CHIP_BUTTON_CLASS, 'text-warning')}
    >
      <ConflictIcon size={14} />
    </button>
  )
}

function ResetButton({ onReset }: { readonly onReset: () => void }) {
  return (
    <button
      type="button"
      aria-label={RESET_LABEL}
      data-tip={RESET_LABEL}
      onClick={onReset}
      className={cx(CHIP_BUTTON_CLASS, 'text-secondary')}
    >
      <ResetIcon size={12} />
    </button>
  )
}

function ChangedMark({ mark }: { readonly mark: BoardCellMark }) {
  // The tooltip holds the tip alone, as the icon already shows that there is a change. The
  // accessible name has to say both.
  const tip = changedTip(mark)
  return (
    <InfoMark name={`${CHANGED_LABEL}. ${tip}`} tip={tip} className="text-accent">
      <ChangedIcon size={12} />
    </InfoMark>
  )
}

function StaleNote({ mark }: { readonly mark: BoardCellMark }) {
  const tip = `${STALE_CHIP_LABEL}. ${staleSourceLine(mark)} ${staleChangeLine(mark)}`
  return (
    <InfoMark name={tip} tip={tip} className="text-warning">
      <StaleIcon size={12} />
    </InfoMark>
  )
}

type InfoMarkProps = {
  readonly name: string
  readonly tip: string
  readonly className: string
  readonly children: ReactNode
}

/**
 * The name already contains the tip in both uses, so the tooltip doesn't describe its trigger as
 * well, or a screen reader could read the same words twice. A new use has to put the tip into its
 * name too.
 */
function InfoMark({ name, tip, className, children }: InfoMarkProps) {
  return (
    <Tooltip label={tip} tapToOpen describesTrigger={false}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: its tooltip must be reachable by keyboard. */}
      <span role="img" aria-label={name} tabIndex={0} className={cx(CHIP_CLASS, className)}>
        {children}
      </span>
    </Tooltip>
  )
}

type StalePromptProps = {
  readonly mark: BoardCellMark
  readonly onKeep: () => void
  readonly onUseSource: () => void
  readonly afterChoice: (() => void) | undefined
}

/** The source moved after the change was made, so somebody has to choose. */
function StalePrompt({ mark, onKeep, onUseSource, afterChoice }: StalePromptProps) {
  const [isOpen, setOpen] = useState(false)
  const chipRef = useRef<HTMLButtonElement>(null)
  // Used to put the focus on the first choice, "Keep the change", once the popover is ready.
  const choicesRef = useRef<HTMLDivElement>(null)
  // Makes a button's handler. The popover closes first, because the choice can change the mark and
  // so take this prompt off the page. The follow-up comes last, when the editor has been told.
  const choose = (run: () => void) => () => {
    setOpen(false)
    run()
    afterChoice?.()
  }
  return (
    <>
      <button
        ref={chipRef}
        type="button"
        aria-label={STALE_CHIP_LABEL}
        data-tip={STALE_CHIP_LABEL}
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className={cx(CHIP_BUTTON_CLASS, 'text-warning')}
      >
        <StaleIcon size={12} />
      </button>
      <Popover
        anchorRef={chipRef}
        open={isOpen}
        onClose={() => setOpen(false)}
        onReady={() => choicesRef.current?.querySelector('button')?.focus()}
        ariaLabel={STALE_CHIP_LABEL}
        className="w-72"
      >
        {/* biome-ignore lint/a11y/noStaticElementInteractions: it keeps the focus among its buttons. */}
        <div ref={choicesRef} onKeyDown={keepTabInside} className="grid gap-2 p-1">
          <p className="type-strong">{STALE_PROMPT_TITLE}</p>
          <p className="wrap-anywhere text-secondary">{staleSourceLine(mark)}</p>
          <p className="wrap-anywhere text-secondary">{staleChangeLine(mark)}</p>
          <ChoiceButtons
            actions={[
              { label: KEEP_LABEL, primary: true, onChoose: choose(onKeep) },
              { label: USE_SOURCE_LABEL, primary: false, onChoose: choose(onUseSource) },
            ]}
          />
        </div>
      </Popover>
    </>
  )
}

/**
 * Takes Tab over completely: the browser's own move is prevented and the handlers further up don't
 * get the key. Other keys pass through untouched.
 */
function keepTabInside(event: KeyboardEvent<HTMLElement>) {
  if (event.key !== 'Tab') return
  event.preventDefault()
  event.stopPropagation()
  const buttons = [...event.currentTarget.querySelectorAll('button')]
  // Is -1 when none of the buttons has the focus. Tab then goes to the first one, as -1 + 1 is 0.
  const at = buttons.findIndex((button) => button.matches(':focus'))
  // Wraps at both ends. With two buttons, Tab on the second gives 2 % 2 = 0, the first. Shift+Tab
  // on the first gives -1 % 2 = -1, which `at` reads as the last, where plain indexing would find
  // nothing.
  buttons.at((at + (event.shiftKey ? -1 : 1)) % buttons.length)?.focus()
}
