/*
 * Lays a tick box over a figure and tints the figure while its chart is on screen. The ticks live
 * outside, in the toggles read from context: state comes down by tile id, and a press goes back up
 * through toggle. What is kept here is the refusal that a press ran into, so that its reason can
 * be read out.
 */
import { type ReactNode, useId, useState } from 'react'
import { TickBox } from '../../../../renderer/shared/fields/tick-box'
import { Tooltip } from '../../../kit/overlays/tooltip'
import { A2UI_TILE_TOGGLE_COPY, type TileToggleRefusal } from './linked-tiles'
import { type TileToggleState, useA2uiTileToggles } from './tile-toggles'

type A2uiLinkedTileProps = { readonly tileId: string; readonly title: string; readonly children: ReactNode }

/** A figure with the tick box that shows its chart. */
export function A2uiLinkedTile({ tileId, title, children }: A2uiLinkedTileProps) {
  const toggles = useA2uiTileToggles()
  const state = toggles?.stateOf(tileId)
  // Without a provider, or for a figure that has no tick box, the children are returned bare, with
  // no wrapper around them.
  if (!toggles || !state) return children
  return (
    <div
      data-a2ui-tile-link={state.checked ? 'shown' : 'hidden'}
      className="relative grid h-full min-w-0 grid-cols-[minmax(0,1fr)]"
    >
      {children}
      {state.checked && (
        <span
          aria-hidden
          className="pointer-events-none absolute inset-0 rounded-card border border-primary bg-primary/5"
        />
      )}
      <div className="absolute right-1 bottom-1 z-10">
        <A2uiTileTickBox tileId={tileId} title={title} state={state} onToggle={toggles.toggle} />
      </div>
    </div>
  )
}

type A2uiTileTickBoxProps = {
  readonly tileId: string
  readonly title: string
  readonly state: TileToggleState
  readonly onToggle: (tileId: string) => void
}

/** It is never disabled: a press that is refused is answered aloud. */
function A2uiTileTickBox({ tileId, title, state: { checked, refusal }, onToggle }: A2uiTileTickBoxProps) {
  const reasonId = useId()
  const [announced, setAnnounced] = useState<TileToggleRefusal | null>(null)
  // Forgets the answer as soon as the refusal changes. If 'max' goes away and later comes back, it
  // isn't read out again until the next press.
  if (announced !== null && announced !== refusal) setAnnounced(null)
  const reason = refusal ? A2UI_TILE_TOGGLE_COPY[refusal] : ''
  // The reason has three places: the tooltip, the hidden span that describes the tick box, and the
  // status, which stays empty until a press is refused. The box gets aria-disabled instead of
  // disabled, so onChange still runs and can give that answer.
  return (
    <>
      <Tooltip label={reason} tapToOpen describesTrigger={false}>
        {/* biome-ignore lint/a11y/noLabelWithoutControl: the tick box is inside. */}
        <label className="grid size-6 cursor-pointer place-items-center has-unusable:cursor-not-allowed pointer-coarse:size-11">
          <span className="sr-only">{title}</span>
          <TickBox
            name={`show-chart-${tileId}`}
            checked={checked}
            aria-disabled={refusal !== null || undefined}
            aria-describedby={refusal ? reasonId : undefined}
            // The last ticked box isn't faded: its chart is on screen.
            style={refusal === 'last' ? { opacity: 1 } : undefined}
            onChange={() => (refusal ? setAnnounced(refusal) : onToggle(tileId))}
          />
        </label>
      </Tooltip>
      <span id={reasonId} hidden>
        {reason}
      </span>
      <span role="status" className="sr-only">
        {announced === refusal && announced ? reason : ''}
      </span>
    </>
  )
}
