import { useMemo, useRef } from 'react'
import { tabStopsIn } from '../../../../renderer/shared/focus/restore-focus'
import { Popover, type PopoverCloseReason } from '../../../kit/overlays/anchored-popover'
import type { ElementRef } from '../../../kit/overlays/place-anchored-panel'
import { CANVAS_COPY } from '../../../slides/slide-preview'
import { useFocusOnOpen } from '../../use-focus-on-open'
import { BindingActions } from '../decisions/binding-actions'
import type { BindingActionsProps } from '../decisions/use-binding-decision'
import { type HeadingIndex, resolveTokenHeading } from '../field-labels'
import { STATUS_COPY } from '../session/review-proposal'
import { type EditorActions, RemapBindingButton, RemoveBindingButton } from './editor-buttons'

const PANEL_BODY = '[data-artifact-review-panel-body]'

type PopoverBodyProps = Omit<BindingActionsProps, 'pickerMode'> & {
  readonly headingIndex: HeadingIndex
  /** For a binding that stands in the deck already. They replace the decisions. */
  readonly editorActions?: EditorActions
}

type OverlayActionPopoverProps = PopoverBodyProps & {
  readonly open: boolean
  readonly onClose: (reason: PopoverCloseReason) => void
  /** The box on the slide. */
  readonly anchorRef: ElementRef
  /** What it stays inside. By default, the body of the review's panel, or else the window. */
  readonly safeBoundsRef?: ElementRef
  readonly avoidRefs?: readonly ElementRef[]
}

/** What can be done with one box on a slide. A decision leaves it open: its owner closes it. */
export function OverlayActionPopover(props: OverlayActionPopoverProps) {
  const { open, onClose, anchorRef, safeBoundsRef, avoidRefs, ...body } = props
  // Looked up at each placing, so the first one already knows a panel that was mounted just now.
  const boundsRef = useMemo(
    () => ({
      get current() {
        return safeBoundsRef?.current ?? document.querySelector<HTMLElement>(PANEL_BODY)
      },
    }),
    [safeBoundsRef],
  )
  return (
    <Popover
      {...{ open, onClose, anchorRef, avoidRefs }}
      ariaLabel={CANVAS_COPY.bindingActionsLabel}
      safeBoundsRef={boundsRef}
      // It grows as the picker opens, and would otherwise jump to the other side of the box.
      fitToAnchorSide
      maxHeight={448}
      className="w-80 p-3"
    >
      <PopoverBody {...body} />
    </Popover>
  )
}

function PopoverBody({ headingIndex, editorActions, ...decision }: PopoverBodyProps) {
  const { proposal, availability } = decision
  const { find, token, status } = proposal
  const ref = useRef<HTMLDivElement>(null)
  useFocusOnOpen(() => {
    const stops = ref.current ? tabStopsIn(ref.current) : []
    return stops.find((stop) => stop.matches('button:not([aria-disabled="true"])'))
  })
  const tokenName = token ?? find
  return (
    <div ref={ref} className="grid gap-2">
      <div className="grid">
        <p dir="auto" data-tip-cut className="truncate type-strong">
          {find}
        </p>
        <p data-tip-cut className="truncate text-secondary type-caption">
          {resolveTokenHeading(token, headingIndex) || STATUS_COPY[status]}
        </p>
      </div>
      {editorActions ? (
        <div className="flex flex-wrap gap-1">
          <RemapBindingButton {...editorActions} {...{ tokenName, availability }} />
          <RemoveBindingButton {...editorActions} tokenName={tokenName} />
        </div>
      ) : (
        <BindingActions {...decision} pickerMode="inline" />
      )}
    </div>
  )
}
