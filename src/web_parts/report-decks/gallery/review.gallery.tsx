/*
 * Lets a sample report deck be reviewed slide by slide, with boxes over the figures and layers for
 * editing texts and marking missed figures. The review hook holds the decisions and the changes to
 * the deck, while this component holds just what is being looked at: slide, open box, layer, zoom
 * and switches. Pictures and boxes both derive from the same changes, which keeps them aligned
 * after an edit. Moves to a slide go through showSlide, so that nothing from the slide before
 * stays open.
 */
import { useId, useMemo, useState } from 'react'
import { SegmentedRadio } from '../../../renderer/shared/controls/segmented-radio'
import { Switch } from '../../../renderer/shared/fields/switch'
import { FoundationButton } from '../../kit/controls/foundation-button'
import { SlideFilmstrip } from '../../slides/slide-filmstrip'
import { SlideStage, type SlideZoom } from '../../slides/slide-stage'
import type { HighlightTarget } from '../layers/highlight/highlight-target'
import { isAttentionState } from '../review/session/overlay-states'
import { slidePicture } from './review/deck-layout'
import { REVIEW_SWITCHES, ReviewBoxes, type ReviewSwitches } from './review/review-boxes'
import { figureIdOf, type RegionAnswer, RegionAnswerNote, type ReviewLayer, ReviewLayers } from './review/review-layers'
import { SAMPLE_DECK } from './review/sample-deck'
import { useSampleReview } from './review/use-sample-review'

const LAYERS: readonly { readonly value: ReviewLayer; readonly label: string }[] = [
  { value: 'decide', label: 'Decide' },
  { value: 'edit', label: 'Edit texts' },
  { value: 'mark', label: 'Mark missed figures' },
]
/**
 * 'fit' has no entry on purpose of the type: the lookup then gives undefined, and the stage gets
 * no zoom.
 */
const ZOOMS: Readonly<Record<string, SlideZoom | undefined>> = {
  left: { factor: 1.6, x: 0.25, y: 0.35 },
  right: { factor: 1.6, x: 0.75, y: 0.35 },
}
const ZOOM_OPTIONS = [
  { value: 'fit', label: 'Whole slide' },
  { value: 'left', label: 'Left, larger' },
  { value: 'right', label: 'Right, larger' },
]
/**
 * The switches appear in the order in which REVIEW_SWITCHES lists them.
 */
const SWITCH_NAMES = Object.keys(REVIEW_SWITCHES) as (keyof ReviewSwitches)[] // The keys of a constant.
const ALL_OFF: ReviewSwitches = {
  friction: false,
  unavailable: false,
  withoutDismiss: false,
  editor: false,
  busy: false,
}

export const TITLE = 'A report deck’s review'

export function Section() {
  const review = useSampleReview()
  const [slideIndex, setSlideIndex] = useState(0)
  // Holds the id of a figure, which is also the id of its spot. Null means that no box is open.
  const [openSpotId, setOpenSpotId] = useState<string | null>(null)
  const [layer, setLayer] = useState<ReviewLayer>('decide')
  const [regionAnswer, setRegionAnswer] = useState<RegionAnswer | null>(null)
  const [zoom, setZoom] = useState('fit')
  const [switches, setSwitches] = useState(ALL_OFF)

  const { spots, changes } = review
  // Every slide is drawn anew as a long data URL, so this is done only when the changes differ,
  // not when a box opens or the zoom moves.
  const pictures = useMemo(() => SAMPLE_DECK.map((slide) => slidePicture(slide, changes)), [changes])
  // The previews and the pictures both follow the order of SAMPLE_DECK, so one index fits both. A
  // spot whose proposal has no token adds nothing to the list.
  const slidePreviews = SAMPLE_DECK.map(({ id: slideId }, index) => ({
    slideId,
    tokens: spots.flatMap((spot) => (spot.slideIndex === index ? (spot.proposal.token ?? []) : [])),
    status: 'resolved' as const,
    thumbnailUrl: pictures[index],
  }))
  // Counts the spots per slide that still need attention. A slide with none has no entry at all,
  // rather than a zero.
  const attentionBySlide = new Map<number, number>()
  for (const { slideIndex: at, state } of spots) {
    if (isAttentionState(state)) attentionBySlide.set(at, (attentionBySlide.get(at) ?? 0) + 1)
  }
  const preview = slidePreviews[slideIndex]
  // This return has to stay below the hooks, since React needs them to run in the same order on
  // every render.
  if (!preview) return null

  // The open box and the region answer belong to the slide that was showing, so both are reset
  // here. Passing a spot id opens that box along with the slide.
  function showSlide(index: number, spotId: string | null = null) {
    setSlideIndex(index)
    setOpenSpotId(spotId)
    setRegionAnswer(null)
  }
  // A target for which no figure is found changes nothing. Otherwise the figure's id becomes the
  // spot's id, so the box can be opened in the same step that adds it.
  function addSpot(target: HighlightTarget) {
    const id = figureIdOf(review, target)
    if (id === undefined) return
    review.addSpot(target, id)
    showSlide(target.slideIndex, id)
  }

  return (
    <div className="grid min-w-0 grid-cols-1 gap-4">
      <div className="flex flex-wrap items-center gap-3">
        <SegmentedRadio
          label="Layer"
          options={LAYERS}
          value={layer}
          onChange={(chosen) => {
            setLayer(chosen)
            // Showing the same slide again closes the open box and drops the region answer, which
            // would otherwise outlast their layer.
            showSlide(slideIndex)
          }}
        />
        <SegmentedRadio label="Zoom" options={ZOOM_OPTIONS} value={zoom} onChange={setZoom} />
        <FoundationButton
          size="sm"
          disabledReason={review.canUndo ? null : 'Nothing has been decided yet.'}
          onClick={review.undo}
        >
          Undo the last decision
        </FoundationButton>
      </div>
      <div className="flex flex-wrap gap-x-6 gap-y-2">
        {SWITCH_NAMES.map((name) => (
          <NamedSwitch
            key={name}
            label={REVIEW_SWITCHES[name]}
            checked={switches[name]}
            onChange={(checked) => setSwitches({ ...switches, [name]: checked })}
          />
        ))}
      </div>
      <div data-artifact-review-panel-body className="grid min-w-0 grid-cols-1 gap-4">
        <SlideFilmstrip
          {...{ slidePreviews, attentionBySlide }}
          orientation="horizontal"
          selectedIndex={slideIndex}
          onSelect={showSlide}
        />
        <div className="aspect-video w-full">
          <SlideStage preview={preview} fitBox zoom={ZOOMS[zoom]}>
            {layer !== 'edit' && (
              <ReviewBoxes
                {...{ review, slideIndex, switches, openSpotId }}
                onOpen={setOpenSpotId}
                onShow={(spot) => showSlide(spot.slideIndex, spot.id)}
              />
            )}
            <ReviewLayers {...{ review, slideIndex, layer }} onAdd={addSpot} onRegionAnswer={setRegionAnswer} />
          </SlideStage>
        </div>
        {regionAnswer && (
          <RegionAnswerNote answer={regionAnswer} onPick={addSpot} onCancel={() => setRegionAnswer(null)} />
        )}
        {review.refusal && <p role="alert">{review.refusal}</p>}
      </div>
    </div>
  )
}

type NamedSwitchProps = {
  readonly label: string
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
}

/**
 * The generated id ties the label to its own switch, so that a click on the text works too and
 * several switches on a page don't clash.
 */
function NamedSwitch({ label, ...rest }: NamedSwitchProps) {
  const id = useId()
  return (
    <label htmlFor={id} className="flex items-center gap-2">
      <Switch id={id} {...rest} />
      {label}
    </label>
  )
}
