import { useId } from 'react'
import { PANE_DIVIDER_WIDTH_PX } from './pane-divider'
import { usePaneSplit } from './use-pane-split'

const PANE_SPLIT_LABEL = 'Resize the panes'
const CALL_PANE_SPLIT = {
  storageKey: 'vemra.call.panes.v1',
  defaultRatio: 0.5,
  minLeftPx: 360,
  minRightPx: 320,
  keyboardStepPx: 24,
}

/**
 * The row of the two panes, which stack vertically on a narrow page. A scroll margin keeps the focused element clear
 * of the sticky top bar.
 */
export const PANE_ROW_CLASS =
  '@max-3xl/call-page:**:scroll-mt-[calc(var(--call-top-bar)+2.75rem)] mx-4 mb-4 flex min-h-0 flex-col gap-6 sm:mx-8 @3xl/call-page:flex-1 @3xl/call-page:flex-row @3xl/call-page:gap-0'

/** The two panes of a call's page, as wide as the person last made them. */
export function useCallPanes() {
  const leftPaneId = useId()
  const split = usePaneSplit({
    ...CALL_PANE_SPLIT,
    dividerPx: PANE_DIVIDER_WIDTH_PX,
    label: PANE_SPLIT_LABEL,
    leftPaneId,
  })
  return { leftPaneId, ...split }
}
