/*
 * Draws the switch between the board's views and, for screen readers, a live sentence naming the
 * clients in the list it is given. The list is flattened into one string of names, and that string
 * decides whether the sentence exists at all. A picked view goes straight to `onChange`, as the
 * component keeps no state of its own.
 */
import { useId } from 'react'
import { SegmentedChoice } from '../../blocks/segmented-choice'
import { A2UI_VIEWS, type A2uiViewName } from '../../contract/control-values'
import { A2UI_VIEW_LABELS, BOARD_CONTROLS_COPY } from '../board-controls-copy'

const OPTIONS = A2UI_VIEWS.map((view) => ({ value: view, label: A2UI_VIEW_LABELS[view] }))

type ViewSwitchProps = {
  readonly value: A2uiViewName
  /** `null` when they couldn't be read. */
  readonly clients: readonly { readonly name: string }[] | null
  readonly disabledReason: string
  readonly onChange: (view: A2uiViewName) => void
}

export function A2uiViewSwitch({ value, clients, disabledReason, onChange }: ViewSwitchProps) {
  const rosterId = useId()
  // A `null` list and an empty one both give `''`, which drops the paragraph and `describedBy`
  // together, so the control can't point at an id that isn't on the page.
  const names = (clients ?? []).map(({ name }) => name).join(', ')
  return (
    <div className="py-0.5">
      <SegmentedChoice
        label={BOARD_CONTROLS_COPY.viewLabel}
        options={OPTIONS}
        value={value}
        onChange={onChange}
        disabledReason={disabledReason}
        {...(names && { describedBy: rosterId })}
      />
      {names && (
        <p id={rosterId} aria-live="polite" className="sr-only">
          {BOARD_CONTROLS_COPY.viewClients(names)}
        </p>
      )}
    </div>
  )
}
